/*
 * Keeps obstacles and four families of items from being moved, and adds a sound to carrying a
 * wildcard.
 */
#include "game/maps/island/IsolaMove.h"

#include <set>

#include "engine/sound/Sounds.h"
#include "game/core/ItemIds.h"
#include "game/core/SoundManager.h"
#include "game/maps/island/IslandCells.h"

COMPONENT(IsolaMove, BaseMoveCtl);

static const bool s_asks = BaseMoveCtl::CheckIsOpenExtraTips.Add(IslandCells::CheckIsOpenExtraTips);

bool IsolaMove::MayDrag() const { return BaseMoveCtl::MayDrag() && !m_itemInfo->IsObstacle(); }

bool IsolaMove::StandsFirm(const ItemInfo& info) const {
    static const std::set<std::string> kFamilies{FamilyIds::idols, FamilyIds::islanders, FamilyIds::ruins, FamilyIds::cliffs};
    return kFamilies.contains(info.itemType);
}

// The tip needs two equal items of this type that have nothing further to become, which an empty
// composeId tells.
void IsolaMove::Pushed(const ItemInfo& occupant) {
    constexpr int kFullyGrown = 65;
    if (occupant.itemId == m_itemInfo->itemId && m_itemInfo->composeId.empty() && m_itemInfo->itemType == "2002")
        Hooks::showTip(kFullyGrown);
}

// Ends the sound that DragEventFun has begun; both ask IsWildcard(), so that each start has its
// stop.
void IsolaMove::OnRelease(const Touch& touch) {
    BaseMoveCtl::OnRelease(touch);
    if (IsWildcard())
        Sounds::Stop("crystal_drag");
}

void IsolaMove::DragEventFun() {
    if (IsWildcard())
        SoundManager::PlaySoundEffect("crystal_drag", true);
}
