/*
 * Searches the open tiles of the saved main map for the best cell by a rank the caller gives, and
 * points at a cell on the board. The search reads saved tiles, so it works without a board; the
 * board just helps to choose between equals.
 */
#include "game/land/SavedLand.h"

#include <algorithm>
#include <ranges>

#include "game/board/BaseItem.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/PointAt.h"

Rec<ItemInfo> ItemOn(const MapTileInfo& tile) {
    return tile.IsOpen() && !tile.limit && !tile.Empty() ? ItemRows::GetItemInfoById(tile.itemId) : nullptr;
}

// One that a finger gets, or any, or "". Only a few are asked: it takes long to find out.
static std::string WithinReach(const std::vector<std::string>& cells) {
    constexpr size_t kFew = 10;
    const auto* land = ItemCreateManager::Instance();  // none on other maps
    const auto isReached = [=](const std::string& cell) {
        const Object* thing = land ? land->GetItemByLocal(cell) : nullptr;
        return thing && thing->Get<BaseItem>()->IsWithinReach();
    };
    const auto few = cells | std::views::take(kFew);
    const auto first = std::ranges::find_if(few, isReached);
    // With none reached among the first ten, the first cell still stands for them; no cells give
    // "".
    return first != few.end() ? *first : cells.empty() ? "" : cells.front();
}

std::string FirstCell(const std::function<std::optional<CellRank>(const MapTileInfo& tile, const ItemInfo& item)>& rankOf) {
    CellRank least;
    std::vector<std::string> first;  // equal ones
    for (const auto& [cell, tile] : GlobalManager::mainMapCtl().m_openDic) {
        const Rec<ItemInfo> item = ItemOn(*tile);
        const std::optional<CellRank> rank = item ? rankOf(*tile, *item) : std::nullopt;
        if (!rank)
            continue;
        // Ranks (2,0), (1,5), (1,5) leave the last two cells in the list. The test for empty is
        // needed because least starts as (0,0), which few ranks would beat.
        if (first.empty() || *rank < least) {
            first.clear();
            least = *rank;
        }
        if (*rank == least)
            first.push_back(cell);
    }
    return WithinReach(first);
}

void ShowCell(const std::string& cell) {
    auto* board = ItemCreateManager::Instance();
    if (board && !MustWait(board->GetItemByLocal(cell)))
        board->ShowJianTou(cell);
}
