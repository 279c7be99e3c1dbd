/*
 * Creates items on the main map and leads the player to them. CreateItemByItemId does the full
 * work: it picks a cell, settles the id, records it in the tile, builds the scene item and lets it
 * fly there, then counts it. PutItem and CreateItemByIdLocal set an item on a given cell, without
 * flight, change of id or task counts. CreateItemByList feeds a whole list through the first way
 * while there is room.
 */
#include "engine/core/Object.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Stories.h"
#include "game/core/Texts.h"
#include "game/land/ItemCreateManager.h"

static GameMapInfoManager& Map() { return GlobalManager::mainMapCtl(); }

void ItemCreateManager::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::UPDATELEVELUP, &ItemCreateManager::OnLevelUp},
        {EventType::COMPOSEROLEISOK, &ItemCreateManager::OnFriendCame},
        {EventType::OPENLOCKTILE, &ItemCreateManager::UpdateOpenTile},
    });
}

// The second level comes with the first orb of energy.
void ItemCreateManager::OnLevelUp(const EventData&) {
    if (GameData::Instance().playInfo->playerLevel == 2)
        CreateItemByPosition("1900", Grid::Centre({-3, -3}));
}

Object* ItemCreateManager::CreateItemByItemId(const std::string& itemId, const std::string& localPost, Vec3 from,
                                              bool moveCamera) {
    Rec<ItemInfo> info = GameModelManager::Instance().GetItemInfoById(itemId);
    int mapType = preferredArea(itemId);
    // The search starts from an item of the same id in the preferred area, or on the whole map if
    // that is 0, and otherwise from the cell passed in. Both lookups use the id as requested,
    // before it may change below.
    Object* twin = GetItemByItemIdAndMapType(itemId, mapType);
    Cell origin = Cell::Of(twin ? twin->Get<BaseMoveCtl>()->Tile()->localPos : localPost);
    // An unknown id gets no tile, so the one check below covers both a missing row and a missing
    // cell.
    Rec<MapTileInfo> tile = info ? Map().GetDropTitle(origin, mapType) : nullptr;
    if (!tile)
        return nullptr;
    if (!IsEventFamily(info->itemType))
        info = GameModelManager::Instance().GetItemInfoById(ChangeItemInfo(*info));
    // The tile must carry the final id before the map's record is updated and the scene item is
    // made from it.
    tile->itemId = info->itemId;
    Map().UpdateOpenMapDic(tile);
    Object* item = CreateSceneItem(info, tile, from);
    Vec3 place = tile->Stand();
    item->Get<BaseItem>()->FlyToEndPos(place);
    if (moveCamera)
        EventManager::dispatchEvent(EventType::MOVECAMERA, place);
    // From here the id after the change counts, which may differ from the one asked for.
    Hooks::mainTask(1, info->itemId);
    Hooks::mainTask(32, info->itemId);
    Stories::ItemMade(info->itemId);
    return item;
}

Object* ItemCreateManager::CreateItemByPosition(const std::string& itemId, Vec3 from) {
    return CreateItemByItemId(itemId, Grid::At(from).Key(), from);
}

// Returns null for an unknown id or a missing tile. The tile's former itemId is overwritten
// without a look at it, so the caller has to choose a cell that may be taken.
Object* ItemCreateManager::PutItem(const std::string& itemId, const Rec<MapTileInfo>& tile) {
    Rec<ItemInfo> info = GameModelManager::Instance().GetItemInfoById(itemId);
    if (!info || !tile)
        return nullptr;
    tile->itemId = itemId;
    Map().UpdateOpenMapDic(tile);
    return CreateSceneItem(info, tile, tile->Stand());
}

Object* ItemCreateManager::CreateItemByIdLocal(const std::string& itemId, const std::string& localPos) {
    Object* item = PutItem(itemId, Map().GetMapTileInfoByLocal(localPos));
    if (item)
        item->Get<BaseItem>()->PlayComoseEffect();
    return item;
}

// The caller's list shrinks by what was handled. With five ids and room for three, three are
// placed, two stay in the list and the result is true. On a full board the list stays untouched
// and the result is false.
bool ItemCreateManager::CreateItemByList(std::vector<std::string>& itemList, const std::string& localPos, Vec3 from) {
    if (!Map().hasIdleTile()) {
        Hooks::showTip(Texts::boardIsFull);
        return false;
    }
    size_t placed = 0;
    while (placed < itemList.size() && Map().hasIdleTile()) {
        Stories::ItemFound(itemList[placed]);
        CreateItemByItemId(itemList[placed++], localPos, from);
    }
    itemList.erase(itemList.begin(), itemList.begin() + long(placed));
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
    return true;
}

static void PointAt(Object* item) {
    item->Send("ShowJianTou", 3.f);
    EventManager::dispatchEvent(EventType::MOVECAMERA, item->Position());
}

void ItemCreateManager::ShowJianTou(const std::string& localPos) {
    if (Object* item = GetItemByLocal(localPos))
        PointAt(item);
}

void ItemCreateManager::ShowJIantou() {
    constexpr const char* kOrbs = "21";
    // Family "21" goes first, a friend is the fallback, and with neither on the map nothing
    // happens.
    Object* orb = GetItemByItemType(kOrbs);
    if (Object* item = orb ? orb : GetItemByItemType(ItemInfo::friends))
        PointAt(item);
}
