#pragma once

#include <vector>

#include "engine/world/TileMap.h"
#include "game/core/rows/ItemInfo.h"

class PrefabItem;

struct WorldTile {
    Cell LocalPlace;
    Vec3 WorldLocation;
};

// What such a board could be set up with. Nothing so far
struct MapData {};

// A board in its simplest form, to try out how merging feels: the tiles of its own layer, twenty items on them, and nothing
// that is saved or paid. See it with  fablemere --scene prototype
class GameMapCtl : public Component {
public:
    void OnFirstFrame() override;
    void OnUpdate() override;
    void initMap();
    Object* createItem(const ItemInfo& info, const WorldTile& tile);
    PrefabItem* GetItemByLocalPlace(Cell cell) const;
    const WorldTile* TileAt(Cell cell) const;
    void RemoveInList(const PrefabItem& item);
    const std::vector<Ref<PrefabItem>>& Items() const { return itemList; }

    MapData mapData;

private:
    std::vector<WorldTile> ChooseRandTiles(int count) const;

    std::vector<WorldTile> listTile;  // row by row
    std::vector<Ref<PrefabItem>> itemList;
};
