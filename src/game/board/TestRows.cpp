// On every map with a board, testers place and remove items by their numbers.

#include <algorithm>

#include "engine/core/Strings.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/TestCtl.h"

// What belongs on top of something that stands there already joins it.
static bool CreateTestItem(const std::string& typed) {
    auto board = ItemCreateFactory::Shown();
    if (!board || !ItemRows::GetItemInfoById(typed) || !board->Map().hasIdleTile())
        return false;
    board->CreateItemByPosition(typed, {});
    return true;
}

static bool RemoveItemByItemId(const std::string& typed) {
    auto board = ItemCreateFactory::Shown();
    if (!board || board->GetItemListById(typed).empty())
        return false;
    board->RemoveAllItemById(typed);
    return true;
}

// "60,3;70,2": onto free cells anywhere, as many as there is room for.
static bool CreateItemByDic(const std::string& typed) {
    auto board = ItemCreateFactory::Shown();
    bool any = false;
    for (const std::string& entry : Split(typed, ';')) {
        auto parts = Split(entry, ',');
        if (!board || !ItemRows::GetItemInfoById(parts[0]))
            continue;
        int count = parts.size() > 1 ? TestCtl::Amount(parts[1], 1) : 1;
        for (const auto& tile : board->Map().ChooseTiles(std::min(count, board->Map().ManyCellsLeft())))
            any |= board->CreateItemByItemId(parts[0], tile->localPos, {}) != nullptr;
    }
    return any;
}

static const bool s_rows = TestCtl::Add(21, {"prop/spark", "1705", CreateTestItem, TestCtl::kAnyBoard}) &&
                           TestCtl::Add(22, {"prop/broom", "1411", RemoveItemByItemId, TestCtl::kAnyBoard}) &&
                           TestCtl::Add(24, {"prop/spark", "150665", CreateItemByDic, TestCtl::kAnyBoard});
