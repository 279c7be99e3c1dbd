#pragma once

#include <string>
#include <vector>

#include "game/core/Tables.h"
#include "game/core/rows/ItemChangeInfo.h"
#include "game/core/rows/ItemInfo.h"

// What the tables say of an item, and what it merges into.
class ItemRows : public Lookups {
public:
    static const Dict<std::string, Rec<ItemInfo>>& itemDic();
    static Rec<ItemInfo> GetItemInfoById(const std::string& itemId);
    static std::string GetPicByItemId(const std::string& itemId);  // the id itself when it is no item's
    // The same as widgets want it: "itemIcon/60".
    static std::string IconOf(const std::string& itemId) { return "itemIcon/" + GetPicByItemId(itemId); }
    static List<ItemInfo> GetItemInfoListByType(const std::string& itemType);
    static Rec<ItemChangeInfo> GetChangeInfo(const std::string& itemId);
    static List<ItemChangeInfo>& changeList();
    // What merges into an item and what it merges into, from the smallest on; empty when it does neither.
    static std::vector<std::string> GetComposeChain(const std::string& itemId);
};
