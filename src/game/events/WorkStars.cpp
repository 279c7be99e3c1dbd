#include "game/events/WorkStars.h"

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/StarRows.h"

// Some buildings are paid for with stamina instead of time.
int WorkStars::OfSite(const ItemInfo& info, int seconds) {
    static const std::vector<std::string> kIds{"10429", "10228", "10315", "10325"},
        kFamilies{"67", "83", "212", "213", "214", "222", "223", "224"};
    return Holds(kIds, info.itemId) || Holds(kFamilies, info.itemType) ? info.needTiLi * 20
                                                                      : StarRows::GetBuildActStarByTime(seconds);
}

int WorkStars::OfChest(const ItemInfo& info) {
    static const std::vector<std::string> kChests{"101", "102"};
    bool chest = info.kindType == ItemInfo::Chest || Holds(kChests, info.itemType);
    return chest ? StarRows::GetBoxActStarById(ToInt(info.itemId), 2) : 0;
}
