#include "game/maps/island/IsolaMove.h"

#include "engine/core/Lists.h"
#include "engine/sound/Sounds.h"
#include "game/core/SoundManager.h"
#include "game/maps/island/IslandCells.h"

COMPONENT(IsolaMove, BaseMoveCtl);

static const bool s_asks = [] {
    BaseMoveCtl::CheckIsOpenExtraTips.Add(
        60, [](const std::string& composeId) { return IslandCells::CheckIsOpenExtraTips(composeId); });
    return true;
}();

// The statue, those who stand on the map, what can be repaired, and blockers
bool IsolaMove::MayDrag() const {
    static const std::string kStay[] = {"2006", "2010", "2011", "2012"};
    return BaseMoveCtl::MayDrag() && !m_itemInfo->IsObstacle() && !Holds(kStay, m_itemInfo->itemType);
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
