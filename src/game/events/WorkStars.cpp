/*
 * Rates work in stars: a building by its stamina or its time, a merged chest by a table. Two more
 * checks tell whether an item on the map waits to be built or asks for stamina.
 */
#include "game/events/WorkStars.h"

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/board/OrdinaryItem.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/StarRows.h"
#include "game/land/KanFaItem.h"
#include "game/life/producers/ProducerItem.h"

// All buildings take time. Some count by their stamina instead.
int WorkStars::OfSite(const ItemInfo& info, int seconds) {
    static const std::vector<std::string> kIds{"10429", "10228", "10315", "10325"},
        kFamilies{"67", "83", "212", "213", "214", "222", "223", "224"};
    // Either list is enough. A listed building that needs 3 stamina gives 3 * 20 = 60 stars,
    // however many seconds it took.
    return Holds(kIds, info.itemId) || Holds(kFamilies, info.itemType) ? info.needTiLi * 20
                                                                      : StarRows::GetBuildActStarByTime(seconds);
}

int WorkStars::OfChest(const ItemInfo& info) {
    static const std::vector<std::string> kChests{"101", FamilyIds::statueChests};
    bool chest = info.kindType == ItemInfo::Chest || Holds(kChests, info.itemType);
    return chest ? StarRows::GetBoxActStarById(ToInt(info.itemId), 2) : 0;
}

bool WorkStars::IsToBuild(const BaseItem& item) {
    // A cast to the wrong class gives null, so an item that is neither of the two simply isn't to
    // build.
    const auto* ordinary = dynamic_cast<const OrdinaryItem*>(&item);
    const auto* producer = dynamic_cast<const ProducerItem*>(&item);
    return (ordinary && ordinary->Site()) || (producer && producer->IsToBuild());
}

// What is free earns nothing.
bool WorkStars::AsksForStamina(const BaseItem& item) {
    // A tree or rock without a row answers false here and isn't tried as a producer.
    if (const auto* tree = dynamic_cast<const KanFaItem*>(&item))
        return tree->Row() && tree->Row()->needTiLi > 0;
    const auto* producer = dynamic_cast<const ProducerItem*>(&item);
    return producer && producer->AsksForStamina();
}
