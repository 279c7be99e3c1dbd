/*
 * Holds the methods of several row types whose headers only declare them. They test an item's
 * type, take packed strings apart, turn a cell's texts into positions, draw what a box contains
 * and look through the store's products. They work on the row's own fields, except that the daily
 * rewards also depend on the season's stage from PlayerView.
 */
#include <set>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/core/PlayerView.h"
#include "game/core/Tables.h"
#include "game/core/Weighted.h"
#include "game/core/rows/BoxInfo.h"
#include "game/core/rows/DropInfo.h"
#include "game/core/rows/HourLimiInfo.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/MapTileInfo.h"
#include "game/core/rows/ProductInfo.h"

bool ItemInfo::IsOverLayKuang() const {
    static const std::set<std::string> kTypes{"243", "249", "251", "267", "270", "274"};
    return kTypes.contains(itemType);
}

bool ItemInfo::IsLimitKuang() const {
    // Contains all the types of IsOverLayKuang, so an item that passes that test passes this one
    // too. A type added only there would end this.
    static const std::set<std::string> kTypes{"219", "220", "221", "229", "230", "231", "232", "236",
                                              "300", "243", "249", "251", "267", "270", "274", "299"};
    return kTypes.contains(itemType);
}

std::string DropInfo::GetSeasonDrops(int stage) const {
    // Stages count from 1 and entries from 0: stage 2 asks for entry 1.
    return EntryAt(Split(seasondropstr, '|'), stage - 1);
}

void MapTileInfo::ResetToEmpty() {
    // Both ids must go, or Empty() would still be false. Position, land area and lock stay as they
    // were.
    itemId.clear();
    flagItemId.clear();
    exchangtime = 0;
}

Cell MapTileInfo::GetLocalVector3Int() const {
    Cell cell = Cell::Of(localPos);
    return {cell.x, cell.y};
}

Vec3 MapTileInfo::GetWorldVec3() const {
    Vec3 point = Grid::Read(wordpPos);
    return {point.x, point.y};
}

Rec<MapTileInfo> MapTileInfo::Clone() const {
    // Boards share records, so a change to the copy doesn't reach those who hold the original.
    auto copy = std::make_shared<MapTileInfo>(*this);
    copy->exchangtime = 0;
    return copy;
}

std::vector<std::string> BoxInfo::GetDropList() const {
    std::vector<std::string> contents;
    // Each group gives at most one item, in the order of the lists. A draw that comes out empty is
    // left out, so the result may have fewer than four entries and its positions don't tell the
    // group.
    for (const auto* group : {&list1, &list2, &list3, &list4})
        if (std::string id = Weighted::PickInOrder(*group); !id.empty())
            contents.push_back(id);
    return contents;
}

std::vector<std::string> HourLimiInfo::GetNoramlRewardList() const { return Split(rewardstr, ';'); }

std::vector<std::string> HourLimiInfo::GetSeasonRewardList() const {
    return srewardstr.empty() ? std::vector<std::string>() : Split(srewardstr, ';');
}

std::vector<std::string> HourLimiInfo::GetRewardList() const {
    auto rewards = GetNoramlRewardList(), season = GetSeasonRewardList();
    // Only the current stage's entry is added, and it goes first: normal rewards a;b with season
    // entry s give s, a, b.
    if (!season.empty())
        rewards.insert(rewards.begin(), EntryAt(season, PlayerView::Now().seasonStage()));
    return rewards;
}

Rec<ProductInfo> RechargeProductArray::GetProductInfo(const std::string& d, const std::string& p) const {
    return First(products, [&](const auto& product) { return product->drivers == d && product->product_id == p; });
}
