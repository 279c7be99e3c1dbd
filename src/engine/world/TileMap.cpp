#include "engine/world/TileMap.h"

#include <array>

#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/draw/Painter.h"

COMPONENT(TileMap, Component);

[[maybe_unused]] static const bool s_element = Layouts::AddElement("tiles", [](Object& object, const Attributes& given) {
    object.Add<TileMap>().SetLayer(given.Text("layer") == "Default" ? Layer::Default : Layer::zuidiceng, given.Whole("order"));
});

// A square of cells, painted at once: what lies below first (earth edges, the fog's bank), then the tiles themselves.
class TileChunk : public Visual {
public:
    TileMap* map = nullptr;  // whose child it is
    Cell first;
    bool above = false;

protected:
    void Paint(Painter& painter) override {
        // Back to front.
        for (int sum = 2 * TileMap::kSide - 2; sum >= 0; --sum)
            for (int x = 0; x < TileMap::kSide; ++x) {
                int y = sum - x;
                Cell cell = first + Cell{x, y};
                if (y < 0 || y >= TileMap::kSide)
                    continue;
                if (const std::string* tile = map->Tile(cell))
                    PaintTile(painter, cell, *tile);
            }
    }

private:
    // A number that is always the same for a cell and looks like chance.
    static unsigned Luck(Cell cell, unsigned salt) {
        unsigned n = unsigned(cell.x) * 374761393u + unsigned(cell.y) * 668265263u + salt * 2246822519u;
        n = (n ^ n >> 13) * 1274126177u;
        return n ^ n >> 16;
    }

    void Draw(Painter& painter, const std::string& name, Rect box) {
        if (const Picture* picture = Pictures::Find(name, painter.shade))
            painter.Draw(*picture, box);
    }

    void PaintTile(Painter& painter, Cell cell, const std::string& tile) {
        Vec3 corner = Grid::ToWorld(cell);
        Rect box{corner.x - Grid::width / 2, corner.y, Grid::width, Grid::height};
        if (tile == "fog")
            return Draw(painter, above ? "world/fog_cloud" + std::to_string(Luck(cell, 1) % 4) : "world/fog_bank", box);
        std::string ground = "world/" + tile;
        if (!Pictures::Find(ground + "0")) {
            if (above)
                Draw(painter, tile, box);
            return;
        }
        if (!above)
            return PaintEdges(painter, cell, tile, box);
        std::string tone = ground + ((cell.x + cell.y) & 1 ? "1" : "0");
        if (Luck(cell, 2) % 3 == 0 && Pictures::Find(tone + "b"))
            tone += "b";
        Draw(painter, tone, box);
        if (tile == "grass" || tile == "meadow")
            PaintFlowers(painter, cell, box);
    }

    void PaintEdges(Painter& painter, Cell cell, const std::string& tile, Rect box) {
        std::string earth = "world/edge_" + (tile == "meadow" ? "grass" : tile);
        if (!map->Has(cell + Cell{-1, 0}))
            Draw(painter, earth + "_left", box);
        if (!map->Has(cell + Cell{0, -1}))
            Draw(painter, earth + "_right", box);
    }

    void PaintFlowers(Painter& painter, Cell cell, Rect box) {
        static constexpr std::array kKinds{"tuft0", "tuft1", "tuft2", "daisies0", "daisies1", "daisies2", "daisies3", "pebbles"};
        unsigned luck = Luck(cell, 3);
        if (luck % 4)
            return;
        const Picture* picture = Pictures::Find(std::string("world/") + kKinds[luck / 4 % kKinds.size()], painter.shade);
        if (!picture)
            return;
        Vec2 size = picture->size * View::unit;
        Vec2 place = box.Centre() + Vec2(float(luck / 32 % 9) - 4, float(luck / 512 % 5) - 2) * (4 * View::unit);
        painter.Draw(*picture, {place.x - size.x / 2, place.y - size.y / 2, size.x, size.y});
    }
};
COMPONENT(TileChunk, Visual);

const std::string* TileMap::Tile(Cell cell) const {
    auto at = m_tiles.find(cell);
    return at == m_tiles.end() ? nullptr : &at->second;
}

static int Floor(int value, int by) { return (value >= 0 ? value : value - by + 1) / by; }

Cell TileMap::ChunkOf(Cell cell) { return {Floor(cell.x, kSide), Floor(cell.y, kSide)}; }

void TileMap::Dress(Object& chunk) {
    for (TileChunk* visual : chunk.AllDown<TileChunk>(true)) {
        visual->SetLayer(m_layer);
        visual->SetOrder(m_order + visual->above);
        visual->SetLook(m_look);
    }
}

// The neighbours' edges depend on the cell as well.
void TileMap::Change(Cell cell) {
    for (Cell near : {cell, cell + Cell{1, 0}, cell + Cell{0, 1}}) {
        Cell place = ChunkOf(near);
        Ref<Object>& chunk = m_chunks[place];
        if (!chunk) {
            if (near != cell)
                continue;
            chunk = Object::Create("chunk " + place.Key(), &Owner());
            // Pieces further back are drawn first.
            chunk->SetLocalPosition({0, 0, float(place.x + place.y) * 0.001f});
            for (bool above : {false, true}) {
                TileChunk& visual = chunk->Add<TileChunk>();
                visual.map = this;
                visual.first = {place.x * kSide, place.y * kSide};
                visual.above = above;
            }
            Dress(*chunk);
        }
        for (TileChunk* visual : chunk->AllDown<TileChunk>(true))
            visual->Repaint();
    }
}

void TileMap::Set(Cell cell, const std::string& tile) {
    std::string& old = m_tiles[cell];
    if (old == tile)
        return;
    old = tile;
    Change(cell);
}

void TileMap::Clear(Cell cell) {
    if (m_tiles.erase(cell))
        Change(cell);
}

void TileMap::ClearAll() {
    m_tiles.clear();
    m_chunks.clear();
    Owner().DestroyChildren();
}

void TileMap::SetLayer(Layer layer, int order) {
    m_layer = layer;
    m_order = order;
    for (auto& [place, chunk] : m_chunks)
        if (chunk)
            Dress(*chunk);
}

void TileMap::SetLook(Look look) {
    m_look = look;
    SetLayer(m_layer, m_order);
}
