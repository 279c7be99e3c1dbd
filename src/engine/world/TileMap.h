#pragma once

#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/core/Component.h"
#include "engine/draw/Visual.h"
#include "engine/world/Grid.h"

// One sheet of tiles over the grid. A tile is named after what it shows: a ground ("grass", "sand", "snow" …) gets its
// two tones, flowers here and there and an earth edge where the land ends; "fog" is cloud, "mist" a cloud that lets what
// lies below it shine through, "spell" a violet one, and "wood" treetops; any other name is a picture.
// Several maps lie over one another or side by side; the land ends where none of those that are shown goes on.
// The map draws in pieces, and only those that change are made anew.
class TileMap : public Component {
public:
    void OnShow() override;
    void OnHide() override;

    void Set(Cell cell, const std::string& tile);
    void Clear(Cell cell);
    bool Has(Cell cell) const { return m_tiles.contains(cell); }
    const std::string* Tile(Cell cell) const;
    const std::unordered_map<Cell, std::string>& Tiles() const { return m_tiles; }

    // The world rectangle around all its cells.
    Rect Bounds() const;
    struct Cloud {
        std::string picture;
        Rect place;
        Color color;
    };
    using Clouds = std::vector<std::pair<Cell, Cloud>>;
    // How the clouds are drawn on these cells and near them, where a change shows; from the back to the front
    Clouds CloudsAround(const std::vector<Cell>& cells) const;
    // What those that are still there have lost since then doesn't vanish: it fades where it was.
    void GrowThinFrom(Clouds before);
    // Whether any shown map has ground there.
    static bool IsLand(Cell cell);
    // Its clouds leave free what lies beside them on this map, instead of any land.
    void GiveWayTo(TileMap& land) { m_land = &land; }

    void SetLayer(Layer layer, int order);
    Color Tint() const { return m_tint; }
    void SetTint(Color tint);

private:
    friend class TileChunk;
    static constexpr int kSide = 8;
    static Cell ChunkOf(Cell cell);
    bool GivesWayTo(Cell cell) const;
    Cloud CloudAt(Cell cell) const;
    void Change(Cell cell, const std::string& before, const std::string& now);
    void AddChunk(Cell place);
    void RepaintNear(Cell cell, int far = 0);
    void Dress(Object& chunk);

    std::unordered_map<Cell, std::string> m_tiles;
    std::unordered_map<Cell, Ref<Object>> m_chunks;
    Ref<TileMap> m_land;
    Layer m_layer = Layer::zuidiceng;
    int m_order = 0;
    Color m_tint;
};
