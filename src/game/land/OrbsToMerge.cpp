/*
 * Both methods search the main map afresh, with orbs ranked by their numeric id and everything
 * else given -1.
 */
#include "game/land/OrbsToMerge.h"

#include "engine/core/Strings.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ThreeAlike.h"
#include "game/core/ItemIds.h"
#include "game/land/PointAt.h"

static ThreeAlike Smallest() {
    return ThreeAlike(GlobalManager::mainMapCtl(), [](const ItemInfo& orb) { return orb.itemType == FamilyIds::orbs ? ToInt(orb.itemId) : -1; });
}

bool OrbsToMerge::Exist() { return Smallest().Exist(); }

void OrbsToMerge::Show() { PointAt(Smallest()); }
