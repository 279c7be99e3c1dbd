/*
 * Answers questions about items from two tables, one keyed by item id and one searched row by row.
 * Lookups by id go through itemDic, and the merge chain uses them to go forward and a search over
 * composeId to go back.
 */
#include "game/core/rows/ItemRows.h"

#include "engine/core/Lists.h"

static KeyedTable s_items("itemList", &ItemInfo::itemId);
static Table<ItemChangeInfo> s_changes("changeList");

const Dict<std::string, Rec<ItemInfo>>& ItemRows::itemDic() { return s_items.ByKey(); }
Rec<ItemInfo> ItemRows::GetItemInfoById(const std::string& itemId) { return itemDic().Get(itemId); }

std::string ItemRows::GetPicByItemId(const std::string& itemId) {
    Rec<ItemInfo> item = GetItemInfoById(itemId);
    return item ? item->pic : itemId;
}

std::vector<std::string> ItemRows::GetComposeChain(const std::string& itemId) {
    std::vector<std::string> chain;
    auto isNew = [&](const Rec<ItemInfo>& item) { return item && !Holds(chain, item->itemId); };
    // isNew ends the walk at an unknown id or at one already in the chain, so rows that merge in a
    // circle can't keep it going.
    for (Rec<ItemInfo> item = GetItemInfoById(itemId); isNew(item); item = GetItemInfoById(item->composeId))
        chain.push_back(item->itemId);
    auto before = [&] { return s_items.First([&](const ItemInfo& row) { return row.composeId == chain.front(); }); };
    // Each find becomes the new front, which before() then searches for: with A into B into C and
    // a start at B, the first loop gives B, C and this one adds A.
    for (Rec<ItemInfo> item = chain.empty() ? nullptr : before(); isNew(item); item = before())
        chain.insert(chain.begin(), item->itemId);
    return chain.size() > 1 ? chain : std::vector<std::string>();
}

ItemRows::List<ItemInfo> ItemRows::GetItemInfoListByType(const std::string& itemType) {
    return s_items.All([&](const ItemInfo& row) { return row.itemType == itemType; });
}

ItemRows::List<ItemChangeInfo>& ItemRows::changeList() { return s_changes.Rows(); }

Rec<ItemChangeInfo> ItemRows::GetChangeInfo(const std::string& itemId) {
    return s_changes.First([&](const ItemChangeInfo& row) { return row.oItemId == itemId; });
}
