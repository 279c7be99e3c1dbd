#include "game/maps/island/IsolaMove.h"

#include "engine/sound/Sounds.h"
#include "game/core/SoundManager.h"
#include "game/maps/island/IslandCells.h"

COMPONENT(IsolaMove, BaseMoveCtl);

static const bool s_asks = [] {
    BaseMoveCtl::CheckIsOpenExtraTips.Add(IslandCells::CheckIsOpenExtraTips);
    return true;
}();

bool IsolaMove::MayDrag() const { return BaseMoveCtl::MayDrag() && !m_itemInfo->IsObstacle(); }

void IsolaMove::Pushed(const ItemInfo& occupant) {
    constexpr int kFullyGrown = 65;
    if (occupant.itemId == m_itemInfo->itemId && m_itemInfo->composeId.empty() && m_itemInfo->itemType == "2002")
        Hooks::showTip(kFullyGrown);
}

void IsolaMove::OnRelease(const Touch& touch) {
    BaseMoveCtl::OnRelease(touch);
    if (IsWildcard())
        Sounds::Stop("crystal_drag");
}

void IsolaMove::DragEventFun() {
    if (IsWildcard())
        SoundManager::PlaySoundEffect("crystal_drag", true);
}
