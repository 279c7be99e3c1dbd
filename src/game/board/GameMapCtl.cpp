/*
 * Sets up a small board from the tile map on its own object and answers questions about it.
 * OnFirstFrame fills listTile through initMap before it asks ChooseRandTiles for places, and
 * createItem puts an item on each place and enters it in itemList. The lookups by cell search
 * these two lists from the front, and OnUpdate uses one of them to log a finger that comes down on
 * a tile.
 */
#include "game/board/GameMapCtl.h"

#include <algorithm>

#include "engine/assets/Layouts.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "engine/input/Touch.h"
#include "game/board/PrefabItem.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/TestCtl.h"

COMPONENT(GameMapCtl, Component);

void GameMapCtl::OnFirstFrame() {
    constexpr int kItems = 20;
    constexpr const char* kFirst = "100";
    initMap();
    for (const WorldTile& tile : ChooseRandTiles(kItems))
        createItem(*ItemRows::GetItemInfoById(kFirst), tile);
    Cell middle = Grid::At({});
    LogInfo("the world's middle lies in cell %d, %d", middle.x, middle.y);
    if (auto fourPrefab = Scene::Find("fourPrefab"))
        fourPrefab->SetPosition({float(middle.x), float(middle.y)});
    TestCtl::Open();
}

void GameMapCtl::OnUpdate() {
    for (int i = 0; i < Touches::Count(); ++i)
        if (const Touch& touch = Touches::At(i); touch.phase == Phase::Began && !Touches::OverWidget(touch) && TileAt(Grid::At(touch.world)))
            LogInfo("onMouseDown_TileMap");
}

void GameMapCtl::initMap() {
    listTile.clear();
    for (const auto& [cell, tile] : Owner().Get<TileMap>()->Tiles())
        listTile.push_back({cell, Grid::ToWorld(cell)});
    // Sorted by y and then x, so the order doesn't depend on how the tile map keeps its cells, and
    // ChooseRandTiles gets the same first tiles for the same map.
    std::ranges::sort(listTile, {}, [](const WorldTile& tile) { return std::pair(tile.LocalPlace.y, tile.LocalPlace.x); });
}

// The first ones: a trial begins in the same way each time.
std::vector<WorldTile> GameMapCtl::ChooseRandTiles(int count) const {
    // With fewer tiles than asked for, all of them are given: 12 tiles and a count of 20 make 12
    // items.
    return {listTile.begin(), listTile.begin() + std::min<std::ptrdiff_t>(count, std::ssize(listTile))};
}

Object* GameMapCtl::createItem(const ItemInfo& info, const WorldTile& tile) {
    Object* object = Layouts::Create("prefabItem", &Owner());
    auto item = object->Get<PrefabItem>();
    item->itemId = info.itemId;
    item->worldtile = tile;
    object->SetPosition(PrefabItem::PlaceOn(tile));
    object->Get<Sprite>()->SetPicture(ItemRows::IconOf(info.itemId));
    itemList.push_back(item);
    return object;
}

PrefabItem* GameMapCtl::GetItemByLocalPlace(Cell cell) const {
    auto at = std::ranges::find_if(itemList, [=](const auto& item) { return item && item->worldtile.LocalPlace == cell; });
    return at == itemList.end() ? nullptr : &**at;
}

// The pointer leads into listTile and holds only until initMap fills that list again.
const WorldTile* GameMapCtl::TileAt(Cell cell) const {
    auto at = std::ranges::find(listTile, cell, &WorldTile::LocalPlace);
    return at == listTile.end() ? nullptr : &*at;
}

void GameMapCtl::RemoveInList(const PrefabItem& item) {
    // Emptied references go along with the item. They are tested first, since the address of what
    // they point to can't be taken.
    std::erase_if(itemList, [&](const auto& one) { return !one || &*one == &item; });
}
