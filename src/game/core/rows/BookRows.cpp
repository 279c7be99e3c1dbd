/*
 * Filters one table of picture book rows by category, type, dress or item, and cuts the result
 * into pages for display. The plain lookups each go over s_book anew and keep the table's order.
 * The season and dress lists are built on those lookups, and their result can go to
 * GetTuJianTypeList, which needs rows of one type to stand next to each other.
 */
#include <algorithm>

#include "engine/core/Lists.h"
#include "game/core/ItemIds.h"
#include "game/core/PlayerView.h"
#include "game/core/rows/BookRows.h"
#include "game/core/rows/ItemRows.h"

constexpr int kSeasonAndDresses = 7;

static Table<TuJianInfo> s_book("tuJianList");

BookRows::List<TuJianInfo>& BookRows::listTuJian() { return s_book.Rows(); }

Rec<TuJianInfo> BookRows::GetTuJIanInfoByItemId(const std::string& itemId) {
    return s_book.First([&](const TuJianInfo& row) { return row.itemId == itemId; });
}

BookRows::List<TuJianInfo> BookRows::GetTuJianBuyBigType(int bigType) {
    return s_book.All([=](const TuJianInfo& row) { return row.bigType == bigType; });
}

BookRows::List<TuJianInfo> BookRows::GetTuJianListByDressId(int bigType,
                                                                            const std::vector<int>& dressIdList) {
    return s_book.All([&](const TuJianInfo& row) { return row.bigType == bigType && Holds(dressIdList, row.dressId); });
}

BookRows::List<TuJianInfo> BookRows::GetTuJianListByList(int bigType, const std::vector<int>& ids) {
    return s_book.All([&](const TuJianInfo& row) { return row.bigType == bigType && Holds(ids, row.type); });
}

BookRows::List<TuJianInfo> BookRows::GetTuJianListByFireworks(int bigType, int type) {
    return s_book.All([=](const TuJianInfo& row) { return row.bigType == bigType && row.type == type; });
}

BookRows::List<TuJianInfo> BookRows::GetSeasonTuJianList(const std::vector<int>& openStates) {
    List<TuJianInfo> pages;
    // State 3 asks for types 1003 and 1010. Pages come in the order of openStates, and a state
    // given twice brings its rows twice.
    for (int state : openStates)
        for (const auto& row : GetTuJianListByList(kSeasonAndDresses, {state + 1000, state + 1007}))
            pages.push_back(row);
    return pages;
}

// Dresses of the fairy town show only once they are earned.
BookRows::List<TuJianInfo> BookRows::GetTypeSeavenBigType() {
    List<TuJianInfo> pages = GetTuJianBuyBigType(kSeasonAndDresses);
    // A row whose item is unknown stays in the list.
    std::erase_if(pages, [](const Rec<TuJianInfo>& row) {
        Rec<ItemInfo> item = ItemRows::GetItemInfoById(row->itemId);
        return item && item->itemType == FamilyIds::fairyTown && !PlayerView::Now().townDressEarned(row->dressId);
    });
    return pages;
}

BookRows::Groups<TuJianInfo> BookRows::GetTuJianTypeList(const List<TuJianInfo>& tuJianList) {
    Groups<TuJianInfo> runs;
    for (const auto& row : tuJianList) {
        // Only neighbours are joined: types 1, 1, 2, 1 make three runs. A new run gets its first
        // row at once, so back().front() has something to read.
        if (runs.empty() || runs.back().front()->type != row->type)
            runs.emplace_back();
        runs.back().push_back(row);
    }
    // Stable, so rows with equal paixu keep the order in which they came.
    for (auto& run : runs)
        std::stable_sort(run.begin(), run.end(), [](const auto& a, const auto& b) { return a->paixu < b->paixu; });
    return runs;
}
