#include "game/land/SavedLand.h"

#include <algorithm>

#include "game/board/GameMapInfoManager.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/MapSigns.h"
#include "game/ui/Moment.h"

Rec<ItemInfo> ItemOn(const MapTileInfo& tile) {
    return tile.IsOpen() && !tile.limit && !tile.Empty() ? ItemRows::GetItemInfoById(tile.itemId) : nullptr;
}

bool IsHidden(const std::string& cell) {
    const auto* land = ItemCreateManager::Instance();  // none on other maps
    if (const Object* thing = land ? land->GetItemByLocal(cell) : nullptr; thing && MapSign::Covers(*thing))
        return true;
    return std::ranges::any_of(std::initializer_list<Cell>{{-1, -1}, {-1, 0}, {0, -1}}, [&](Cell before) {
        auto tile = GlobalManager::mainMapCtl().m_openDic.Get((Cell::Of(cell) + before).Key());
        Rec<ItemInfo> item = tile && !tile->Empty() ? ItemRows::GetItemInfoById(tile->itemId) : nullptr;
        return item && (item->IsObstacle() || item->IsFriend());
    });
}

std::string SeenFirst(const std::vector<std::string>& cells) {
    auto seen = std::ranges::find_if_not(cells, IsHidden);
    return seen != cells.end() ? *seen : cells.empty() ? "" : cells.front();
}

std::string FirstCell(const std::function<std::optional<CellRank>(const MapTileInfo& tile, const ItemInfo& item)>& rankOf) {
    CellRank least;
    std::vector<std::string> first;  // equal ones
    for (const auto& [cell, tile] : GlobalManager::mainMapCtl().m_openDic) {
        const Rec<ItemInfo> item = ItemOn(*tile);
        const std::optional<CellRank> rank = item ? rankOf(*tile, *item) : std::nullopt;
        if (!rank)
            continue;
        if (first.empty() || *rank < least) {
            first.clear();
            least = *rank;
        }
        if (*rank == least)
            first.push_back(cell);
    }
    return SeenFirst(first);
}

void ShowCell(const std::string& cell) {
    constexpr float kPointed = 3;
    if (auto* board = ItemCreateManager::Instance())
        board->ShowJianTou(cell);
    LookOn(kPointed);
}
