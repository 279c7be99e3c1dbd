/*
 * Looks up the board's items by walking listobj and testing each one's tile and info. First stops
 * at the first match and gives null when there is none; All copies the matches into a new list.
 * The public searches add their own test, and some filter or choose afterwards. Whether a cell is
 * a building site is asked of Sites(). The removals at the end search first and then send each
 * item found its message.
 */
#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/FellingItem.h"
#include "game/board/Goods.h"
#include "game/board/ItemCreateFactory.h"
#include "game/board/MergeRule.h"
#include "game/core/BuildModel.h"
#include "game/ui/Rewards.h"

bool ItemCreateFactory::IsSite(const MapTileInfo& tile) const { return bool(Sites().GetBuildinfoByLocalPos(tile.localPos)); }

// Entries that are null or have no info are passed over. One with info must have a tile too, as
// the test gets both by reference.
template <class Fits>
Object* ItemCreateFactory::First(Fits fits) const {
    for (BaseMoveCtl* item : listobj)
        if (item && item->Info() && fits(*item->Tile(), *item->Info()))
            return &item->Owner();
    return nullptr;
}

template <class Fits>
ItemCreateFactory::Items ItemCreateFactory::All(Fits fits) const {
    Items items;
    for (BaseMoveCtl* item : listobj)
        if (item && item->Info() && fits(*item->Tile(), *item->Info()))
            items.push_back(&item->Owner());
    return items;
}

ItemCreateFactory::Items ItemCreateFactory::Where(
    const std::function<bool(const MapTileInfo& tile, const ItemInfo& info)>& fits) const {
    return All(fits);
}

void ItemCreateFactory::RemoveInList(Object* item) {
    // Null entries go in the same sweep, so a null item just tidies the list.
    std::erase_if(listobj, [=](BaseMoveCtl* other) { return !other || &other->Owner() == item; });
}

// One

Object* ItemCreateFactory::GetItemByLocal(const std::string& localPos) const {
    return First([&](const MapTileInfo& tile, const ItemInfo&) { return tile.localPos == localPos; });
}

Object* ItemCreateFactory::GetItemByItemId(const std::string& itemId) const {
    return First([&](const MapTileInfo& tile, const ItemInfo&) { return tile.itemId == itemId; });
}

Object* ItemCreateFactory::GetItemByItemType(const std::string& itemType) const {
    return First([&](const MapTileInfo&, const ItemInfo& info) { return info.itemType == itemType; });
}

Object* ItemCreateFactory::GetItemByKindType(int kindType) const {
    return First([&](const MapTileInfo&, const ItemInfo& info) { return info.kindType == kindType; });
}

Object* ItemCreateFactory::GetBuildCompleteObj(const std::string& itemId) const {
    // An item whose cell has a building record is passed over, so this may give a later one than
    // GetItemByItemId does.
    return First([&](const MapTileInfo& tile, const ItemInfo&) { return tile.itemId == itemId && !IsSite(tile); });
}

Object* ItemCreateFactory::GetNoBuildItem() const {
    return First([this](const MapTileInfo& tile, const ItemInfo&) {
        auto site = Sites().GetBuildinfoByLocalPos(tile.localPos);
        // A record alone isn't enough here: with leftTime 0 the cell is still a site for IsSite,
        // but its item isn't found by this.
        return site && site->leftTime >= 1;
    });
}

ItemCreateFactory::Items ItemCreateFactory::GetMergeable() const {
    Items items = All([](const MapTileInfo& tile, const ItemInfo& info) { return !tile.limit && MergeRule::MayMake(info.composeId); });
    // IscanCompos belongs to the item itself, which the test in All doesn't get, so it takes a
    // second pass.
    std::erase_if(items, [](Object* item) { return !item->Get<BaseMoveCtl>()->IscanCompos; });
    return items;
}

// Among equally near ones the one that came first.
Object* ItemCreateFactory::GetItemByIdAndDistance(const std::string& itemId, const std::string& localPos) const {
    const Items items = GetItemsToGive(itemId);
    auto away = [from = Cell::Of(localPos)](Object* item) {
        Cell cell = Cell::Of(item->Get<BaseMoveCtl>()->Tile()->localPos);
        // Steps along both axes, not the straight line: from {2,3} to {4,2} it is 2 + 1 = 3.
        return std::abs(cell.x - from.x) + std::abs(cell.y - from.y);
    };
    const auto nearest = std::ranges::min_element(items, {}, away);
    return nearest == items.end() ? nullptr : *nearest;
}

// Several

ItemCreateFactory::Items ItemCreateFactory::GetItemListById(const std::string& itemId) const {
    return All([&](const MapTileInfo& tile, const ItemInfo&) { return tile.itemId == itemId; });
}

ItemCreateFactory::Items ItemCreateFactory::GetItemListByItemId(const std::string& itemId) const {
    return All([&](const MapTileInfo& tile, const ItemInfo&) { return tile.itemId == itemId && !IsSite(tile); });
}

ItemCreateFactory::Items ItemCreateFactory::GetItemListByItemType(const std::string& itemType) const {
    return All([&](const MapTileInfo&, const ItemInfo& info) { return info.itemType == itemType; });
}

ItemCreateFactory::Items ItemCreateFactory::GetItemListByKindType(int kindType) const {
    return All([&](const MapTileInfo&, const ItemInfo& info) { return info.kindType == kindType; });
}

ItemCreateFactory::Items ItemCreateFactory::GetObjsWithOutSelf(const std::string& itemId, Object* self) const {
    Items items = All([&](const MapTileInfo& tile, const ItemInfo&) { return tile.itemId == itemId && !tile.limit; });
    std::erase(items, self);
    return items;
}

ItemCreateFactory::Items ItemCreateFactory::GetItemAroundItem(Cell local) const {
    // Neighbours by edge, no diagonals: for {2,3} they are {1,3}, {3,3}, {2,4} and {2,2}. The
    // result keeps the order of listobj, not this one, and a key with no item on it simply matches
    // nothing.
    const std::string edges[] = {(local + Cell{-1, 0}).Key(), (local + Cell{1, 0}).Key(), (local + Cell{0, 1}).Key(),
                                 (local + Cell{0, -1}).Key()};
    return All([&](const MapTileInfo& tile, const ItemInfo&) {
        return Holds(edges, tile.localPos);
    });
}

ItemCreateFactory::Items ItemCreateFactory::GetItemsToGive(const std::string& itemId) const {
    return All([&](const MapTileInfo& tile, const ItemInfo&) { return tile.itemId == itemId && Sites().MayGive(tile); });
}

int ItemCreateFactory::GetItemNumById(const std::string& id) const {
    return int(All([&](const MapTileInfo& tile, const ItemInfo& info) {
                   // What lies on a limited tile or one that isn't open doesn't count, so the
                   // number may be smaller than the list from GetItemListById.
                   return info.itemId == id && !tile.limit && tile.IsOpen();
               }).size());
}

// Removing

static void Destroy(const ItemCreateFactory::Items& items) {
    // The list is a copy of the matches, so listobj may change under the message without upsetting
    // the loop.
    for (Object* item : items)
        item->Send("DestroyItem");
}

void ItemCreateFactory::RemoveItemById(const std::string& itemId) {
    if (Object* item = GetItemByItemId(itemId))
        Destroy({item});
}

void ItemCreateFactory::RemoveAllItemById(const std::string& itemId) { Destroy(GetItemListById(itemId)); }

void ItemCreateFactory::removeItemByType(const std::string& itemType) {
    for (Object* item : GetItemListByItemType(itemType)) {
        // Cell, place and goods are read before Destroy, since the item isn't to be touched after
        // it.
        const std::string cell = item->Get<BaseItem>()->Tile()->localPos;
        const Vec3 place = item->Position();
        auto source = item->Get<FellingItem>();
        auto goods = source ? source->HandOver() : Goods::List();
        Destroy({item});
        if (goods.empty())
            continue;
        CreateItemByList(goods, cell, place);
        // The main map's CreateItemByList takes what it has dealt with out of goods, so the rest
        // found no cell. With three goods and two free cells, two land and the third is given as a
        // reward, one piece.
        std::vector<ItemReawrdInfo> left;
        for (const std::string& id : goods)
            left.push_back({ToInt(id), 1});
        Rewards::Give(left, place);
    }
}

void ItemCreateFactory::RemoveItemByKindType(int kindType) { Destroy(GetItemListByKindType(kindType)); }
