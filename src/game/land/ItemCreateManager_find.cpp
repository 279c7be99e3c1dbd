/*
 * Answers questions about the items on the main map by walking listobj, the list that
 * AddItemToItemList and RemoveInList keep. Nearly all lookups are a condition on tile and item
 * row, passed to First for one match or to All for a list. Results come in the order of the list,
 * and no match gives null or an empty list. The removing methods at the end gather their targets
 * in the same way, then send each a message.
 */
#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "game/board/BaseMoveCtl.h"
#include "game/core/BuildModel.h"
#include "game/core/PlayerView.h"
#include "game/land/ItemCreateManager.h"

static bool IsSite(const MapTileInfo& tile) { return bool(BuildModel::Instance().GetBuildinfoByLocalPos(tile.localPos)); }

template <class Fits>
Object* ItemCreateManager::First(Fits fits) const {
    // An entry may have become null or still lack its row; both are passed over, so conditions can
    // rely on the row. The tile is not checked and has to be there.
    for (BaseMoveCtl* item : listobj)
        if (item && item->Info() && fits(*item->Tile(), *item->Info()))
            return &item->Owner();
    return nullptr;
}

// The result is a list of its own, so callers can change or remove items while walking it without
// disturbing a loop over listobj.
template <class Fits>
ItemCreateManager::Items ItemCreateManager::All(Fits fits) const {
    Items items;
    for (BaseMoveCtl* item : listobj)
        if (item && item->Info() && fits(*item->Tile(), *item->Info()))
            items.push_back(&item->Owner());
    return items;
}

void ItemCreateManager::AddItemToItemList(Object* item) { listobj.emplace_back(item->Get<BaseMoveCtl>()); }

// Entries that have become null are cleared out on the same occasion.
void ItemCreateManager::RemoveInList(Object* item) {
    std::erase_if(listobj, [=](BaseMoveCtl* other) { return !other || &other->Owner() == item; });
}

// One

Object* ItemCreateManager::GetItemByLocal(const std::string& localPos) const {
    return First([&](const MapTileInfo& tile, const ItemInfo&) { return tile.localPos == localPos; });
}

Object* ItemCreateManager::GetItemByItemId(const std::string& itemId) const {
    return First([&](const MapTileInfo& tile, const ItemInfo&) { return tile.itemId == itemId; });
}

Object* ItemCreateManager::GetItemByItemType(const std::string& itemType) const {
    return First([&](const MapTileInfo&, const ItemInfo& info) { return info.itemType == itemType; });
}

Object* ItemCreateManager::GetItemByKindType(int kindType) const {
    return First([&](const MapTileInfo&, const ItemInfo& info) { return info.kindType == kindType; });
}

// A mapType of 0 lifts the limit, so an item in any place will do; otherwise its cell must lie in
// that event area.
Object* ItemCreateManager::GetItemByItemIdAndMapType(const std::string& itemId, int mapType) const {
    return First([&](const MapTileInfo& tile, const ItemInfo&) {
        return tile.itemId == itemId && (mapType == 0 || PlayerView::Now().inEventArea(mapType, tile.localPos));
    });
}

// An item whose cell still has a building record is not complete and does not match.
Object* ItemCreateManager::GetBuildCompleteObj(const std::string& itemId) const {
    return First([&](const MapTileInfo& tile, const ItemInfo&) { return tile.itemId == itemId && !IsSite(tile); });
}

Object* ItemCreateManager::GetNoBuildItem() const {
    return First([](const MapTileInfo& tile, const ItemInfo&) {
        auto site = BuildModel::Instance().GetBuildinfoByLocalPos(tile.localPos);
        // A building record alone is not enough: at 0 left the work is over and the item is passed
        // over.
        return site && site->leftTime >= 1;
    });
}

// The items with a composeId are gathered first, then CheckCanCompose is asked one by one until
// the first yes, so later ones are not asked.
Object* ItemCreateManager::GetCanComposeItem() const {
    for (Object* item : All([](const MapTileInfo&, const ItemInfo& info) { return !info.composeId.empty(); }))
        if (item->Get<BaseMoveCtl>()->CheckCanCompose())
            return item;
    return nullptr;
}

// This reads the IscanCompos flag that the items hold at the moment and does not call
// CheckCanCompose. Locked items are left out.
ItemCreateManager::Items ItemCreateManager::GetMergeable() const {
    Items items = All([](const MapTileInfo& tile, const ItemInfo& info) { return !tile.limit && !info.composeId.empty(); });
    std::erase_if(items, [](Object* item) { return !item->Get<BaseMoveCtl>()->IscanCompos; });
    return items;
}

// Among equally near ones the one that came first.
Object* ItemCreateManager::GetItemByIdAndDistance(const std::string& itemId, const std::string& localPos) const {
    Items items = All([&](const MapTileInfo& tile, const ItemInfo& info) {
        // Something that needs no building time counts even on a cell with a building record; the
        // rest must have none there.
        return tile.itemId == itemId && (info.needTime == 0 || !IsSite(tile));
    });
    // Distance is counted in steps along the axes. From 0,0 a cell at 2,2 is 4 away and one at 0,3
    // is 3, so the latter wins, though it is further in a straight line.
    auto away = [from = Cell::Of(localPos)](Object* item) {
        Cell cell = Cell::Of(item->Get<BaseMoveCtl>()->Tile()->localPos);
        return std::abs(cell.x - from.x) + std::abs(cell.y - from.y);
    };
    auto nearest = std::min_element(items.begin(), items.end(), [&](Object* a, Object* b) { return away(a) < away(b); });
    return nearest == items.end() ? nullptr : *nearest;
}

// Several

ItemCreateManager::Items ItemCreateManager::GetItemListById(const std::string& itemId) const {
    return All([&](const MapTileInfo& tile, const ItemInfo&) { return tile.itemId == itemId; });
}

ItemCreateManager::Items ItemCreateManager::GetItemListByItemId(const std::string& itemId) const {
    return All([&](const MapTileInfo& tile, const ItemInfo&) { return tile.itemId == itemId && !IsSite(tile); });
}

ItemCreateManager::Items ItemCreateManager::GetItemListByItemType(const std::string& itemType) const {
    return All([&](const MapTileInfo&, const ItemInfo& info) { return info.itemType == itemType; });
}

ItemCreateManager::Items ItemCreateManager::GetItemListByKindType(int kindType) const {
    return All([&](const MapTileInfo&, const ItemInfo& info) { return info.kindType == kindType; });
}

// Locked twins are left out, and so is the item that asks, which would otherwise match its own id.
ItemCreateManager::Items ItemCreateManager::GetObjsWithOutSelf(const std::string& itemId, Object* self) const {
    Items items = All([&](const MapTileInfo& tile, const ItemInfo&) { return tile.itemId == itemId && !tile.limit; });
    std::erase(items, self);
    return items;
}

// Just the four cells that share an edge count: for 3,4 these are 2,4 and 4,4, then 3,5 and 3,3.
// Diagonal neighbours do not, locked items do, and the result follows the list, not the direction.
ItemCreateManager::Items ItemCreateManager::GetItemAroundItem(Cell local) {
    const std::string edges[] = {(local + Cell{-1, 0}).Key(), (local + Cell{1, 0}).Key(), (local + Cell{0, 1}).Key(),
                                 (local + Cell{0, -1}).Key()};
    return All([&](const MapTileInfo& tile, const ItemInfo&) {
        return Holds(edges, tile.localPos);
    });
}

// Farms and statues grow in place: the picture book knows whether the player has this one.
int ItemCreateManager::GetItemNumById(const std::string& id) const {
    return int(All([&](const MapTileInfo& tile, const ItemInfo& info) {
                   if (info.itemId != id)
                       return false;
                   // For these the lock and openType do not matter: while the book state is 0 the
                   // count is 0, and after that each one on the map counts.
                   if (id == "1120" || id == "1230" || info.kindType == 8)
                       return PlayerView::Now().bookState(id) != 0;
                   // Other items count when their cell is unlocked and its openType is 0 or 4.
                   return !tile.limit && (tile.openType == 0 || tile.openType == 4);
               }).size());
}

// Removing

static void Destroy(const ItemCreateManager::Items& items) {
    for (Object* item : items)
        item->Send("DestroyItem");
}

// Takes the first match in the list and leaves further ones standing; with no match nothing
// happens.
void ItemCreateManager::RemoveItemById(const std::string& itemId) {
    if (Object* item = GetItemByItemId(itemId))
        Destroy({item});
}

// Includes items on locked cells and on building sites, since GetItemListById compares nothing but
// the id.
void ItemCreateManager::RemoveAllItemById(const std::string& itemId) { Destroy(GetItemListById(itemId)); }

void ItemCreateManager::removeItemByType(const std::string& itemType) { Destroy(GetItemListByItemType(itemType)); }

void ItemCreateManager::RemoveItemByKindType(int kindType) { Destroy(GetItemListByKindType(kindType)); }
