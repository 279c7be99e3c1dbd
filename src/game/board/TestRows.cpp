// On every map with a board, testers place and remove items by their numbers.

#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/TestCtl.h"

// What belongs on top of something that stands there already joins it.
static bool CreateTestItem(const std::string& typed) {
    ItemCreateFactory* board = ItemCreateFactory::Shown();
    if (!board || !ItemRows::GetItemInfoById(typed) || !board->Map().hasIdleTile())
        return false;
    board->CreateItemByPosition(typed, {});
    return true;
}

static bool RemoveItemByItemId(const std::string& typed) {
    ItemCreateFactory* board = ItemCreateFactory::Shown();
    if (!board || board->GetItemListById(typed).empty())
        return false;
    board->RemoveAllItemById(typed);
    return true;
}

static const bool s_rows = TestCtl::Add(21, {"prop/spark", "1705", CreateTestItem, TestCtl::kAnyBoard}) &&
                           TestCtl::Add(22, {"prop/broom", "1411", RemoveItemByItemId, TestCtl::kAnyBoard});
