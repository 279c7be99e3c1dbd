/*
 * Brings new items onto the main map. CreateItemByItemId does the work for drops: it asks the map
 * for a cell, writes the id into its tile, makes the item at the source and lets it fly there. The
 * list, the position, the level-up and the itemsLand hook all end in it. CreateItemByIdLocal
 * instead puts an item straight onto a given cell, without a flight.
 */
#include "engine/core/Object.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/ItemCreateManager.h"
#include "game/board/ItemPrefaScript.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Stories.h"

constexpr float kStand = 0.5f;
constexpr int kBoardIsFull = 200;

static GameMapInfoManager& Map() { return GlobalManager::mainMapCtl(); }

// Registers at start-up, but looks for the board only when items land; without one the ids stay
// with the caller. They come by reference, so those that find no cell stay there too.
[[maybe_unused]] static const bool s_land = [] {
    Hooks::itemsLand.Add(0, [](std::vector<std::string>& itemIds, Vec3 from) {
        if (ItemCreateManager* board = ItemCreateManager::Instance())
            board->CreateItemByList(itemIds, Grid::At(from).Key(), from);
    });
    return true;
}();

void ItemCreateManager::OnShow() {
    EventManager::addEventListener(EventType::UPDATELEVELUP, {this, &ItemCreateManager::OnLevelUp});
}

void ItemCreateManager::OnHide() {
    EventManager::removeEventListener(EventType::UPDATELEVELUP, {this, &ItemCreateManager::OnLevelUp});
}

// The second level comes with the first orb of energy.
void ItemCreateManager::OnLevelUp(const EventData&) {
    // Equality, not "at least", so that later levels bring no further orb.
    if (GameData::Instance().playInfo->playerLevel == 2)
        CreateItemByPosition("1900", Grid::Centre({-3, -3}));
}

Object* ItemCreateManager::CreateItemByItemId(const std::string& itemId, const std::string& localPost, Vec3 from,
                                              bool moveCamera) {
    Rec<ItemInfo> info = GameModelManager::Instance().GetItemInfoById(itemId);
    Object* twin = GetItemByItemId(itemId);
    Cell origin = Cell::Of(twin ? twin->Get<BaseMoveCtl>()->Tile()->localPos : localPost);
    Rec<MapTileInfo> tile = info ? Map().GetDropTitle(origin) : nullptr;
    if (!tile)
        return nullptr;
    // The tile must carry the new id before it is handed to the map and to the new item.
    tile->itemId = itemId;
    Map().UpdateOpenMapDic(tile);
    Object* item = CreateSceneItem(info, tile, from);
    Vec3 place = tile->GetWorldVec3() + Vec3(0, kStand);
    item->Get<BaseItem>()->FlyToEndPos(place);
    if (moveCamera)
        EventManager::dispatchEvent(EventType::MOVECAMERA, place);
    Hooks::mainTask(1, itemId);
    Hooks::mainTask(32, itemId);
    Stories::ItemMade(itemId);
    return item;
}

Object* ItemCreateManager::CreateItemByPosition(const std::string& itemId, Vec3 from) {
    return CreateItemByItemId(itemId, Grid::At(from).Key(), from);
}

Object* ItemCreateManager::CreateItemByIdLocal(const std::string& itemId, const std::string& localPos) {
    Rec<ItemInfo> info = GameModelManager::Instance().GetItemInfoById(itemId);
    Rec<MapTileInfo> tile = info ? Map().GetMapTileInfoByLocal(localPos) : nullptr;
    if (!tile)
        return nullptr;
    // Whatever id the tile had is replaced, so it is for the caller to choose the cell. Unlike a
    // drop, this tells neither tasks nor stories.
    tile->itemId = itemId;
    Map().UpdateOpenMapDic(tile);
    Object* item = CreateSceneItem(info, tile, tile->GetWorldVec3() + Vec3(0, kStand));
    item->Get<BaseItem>()->PlayComoseEffect();
    return item;
}

bool ItemCreateManager::CreateItemByList(std::vector<std::string>& itemList, const std::string& localPos, Vec3 from) {
    if (!Map().hasIdleTile()) {
        Hooks::showTip(kBoardIsFull);
        return false;
    }
    size_t placed = 0;
    // Each drop uses up a cell, so the map is asked again before the next. With five ids and three
    // free cells the first three are erased below, two stay in the list, and the result is still
    // true.
    while (placed < itemList.size() && Map().hasIdleTile()) {
        Stories::ItemFound(itemList[placed]);
        CreateItemByItemId(itemList[placed++], localPos, from);
    }
    itemList.erase(itemList.begin(), itemList.begin() + long(placed));
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
    return true;
}

void ItemCreateManager::ShowJianTou(const std::string& localPos) {
    Object* item = GetItemByLocal(localPos);
    if (!item)
        return;
    item->Send("ShowJianTou", 3.f);
    EventManager::dispatchEvent(EventType::MOVECAMERA, item->Position());
}
