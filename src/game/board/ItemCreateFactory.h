#pragma once

#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/MapTileInfo.h"

// What every board's registry can do for the items in its care. The main map, the zoo, the islands and the exploration
// map each have one of their own, on the scene object "itemParent".
class ItemCreateFactory {
public:
    virtual ~ItemCreateFactory() = default;
    virtual Object* GetItemByLoacl(Cell local) = 0;
    virtual std::vector<Object*> GetItemAroundItem(Cell local) = 0;
    virtual void RemoveInList(Object* item) = 0;
    // The outcome of a merge: `composeNum` of the new kind on the first cells, then `leftNum` of the old one.
    virtual void CreateComposeEvent(const Rec<ItemInfo>& oldInfo, const Rec<ItemInfo>& newInfo,
                                    const std::vector<std::string>& positions, int composeNum, int leftNum) = 0;
    virtual void ShowFiveToTwo(Vec3 place) = 0;
    // Drops items from the front of a list, each onto a free cell, as long as there is room. With none at all it tells the
    // player and answers false.
    virtual bool CreateItemByList(std::vector<std::string>& itemList, const std::string& localPos, Vec3 from) = 0;
    // Puts an item on a cell that is free, at once.
    virtual Object* CreateItemByIdLocal(const std::string& itemId, const std::string& localPos) = 0;
    // Pays what making an item brings, when it stands.
    virtual void Pay(const ItemInfo& info, Vec3 from) = 0;
    // How many of a kind the player can use: not those on locked or waiting cells.
    virtual int GetItemNumById(const std::string& id) const = 0;
};
