/*
 * Looks up, by item id, the row that gives an item its special look.
 */
#include "game/core/rows/ItemLookInfo.h"

#include "game/core/Tables.h"

static KeyedTable s_looks("itemLookList", &ItemLookInfo::itemId);

Rec<ItemLookInfo> ItemLookInfo::Of(const std::string& itemId) { return s_looks.Find(itemId); }
