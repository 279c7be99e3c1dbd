/*
 * Answers questions about merging from the item rows and the board's tiles, and keeps no state of
 * its own. Group asks Matches only about the start cell; from there it spreads over neighbours
 * with exactly the same item, so the wildcard is weighed once. BestOf and MayMake look at what
 * would be made instead.
 */
#include "game/board/MergeRule.h"

#include <set>

#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemRows.h"

bool MergeRule::MayMake(const std::string& itemId) {
    Rec<ItemInfo> made = ItemRows::GetItemInfoById(itemId);
    // A friend passes only if it belongs to the role level after the present one; an id without a
    // row never does.
    return made && (!made->IsFriend() || itemId == CommonUtils::GetRoleItemIdByRoleLv(GameData::Instance().playInfo->roleLevel + 1));
}

int MergeRule::BestOf(const ItemInfo& thing, int there) {
    constexpr int kLeast = 3, kMakeTwo = 5;
    Rec<ItemInfo> made = ItemRows::GetItemInfoById(thing.composeId);
    // Seven of a kind give 5, four give 3, two give 0. If the result comes alone or has no row,
    // seven give 3 as well.
    const bool isDouble = there >= kMakeTwo && made && !ComesAlone(*made);
    return isDouble ? kMakeTwo : there >= kLeast ? kLeast : 0;
}

bool MergeRule::Matches(const std::string& inHand, const std::string& onCell) {
    constexpr int kNeverWild = 6;
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(onCell);
    // What composes into nothing can't be merged, not even with its own kind.
    if (!item || item->composeId.empty())
        return false;
    return onCell == inHand || (inHand == ItemIds::wildcard && item->kindType != kNeverWild);
}

std::vector<std::string> MergeRule::Group(const GameMapInfoManager& board, const std::string& start, const std::string& inHand,
                                          const std::string& leftCell,
                                          const std::function<bool(const std::string& cell)>& joins) {
    auto may = [&](const std::string& key) { return !joins || joins(key); };
    auto tile = board.GetMapTileInfoByLocal(start);
    if (!tile || tile->limit || start == leftCell || !Matches(inHand, tile->itemId) || !may(start))
        return {};
    // The wildcard takes on the nature of what it is laid upon.
    std::string wanted = tile->itemId;
    std::vector<std::string> group{start};
    // The left cell counts as seen from the start, so the search can neither add it nor pass
    // through it.
    std::set<std::string> seen{start, leftCell};
    // The group is result and queue in one: it grows while it is walked, hence the index instead
    // of iterators.
    for (size_t i = 0; i < group.size(); ++i) {
        Cell cell = Cell::Of(group[i]);
        for (Cell edge : {Cell{1, 0}, Cell{-1, 0}, Cell{0, 1}, Cell{0, -1}}) {
            std::string key = (cell + edge).Key();
            auto next = board.GetMapTileInfoByLocal(key);
            // The order matters: a cell is marked as seen only if its item fits, and `joins` is
            // asked last, once for each such cell.
            if (next && !next->limit && next->itemId == wanted && seen.insert(key).second && may(key))
                group.push_back(key);
        }
    }
    return group;
}
