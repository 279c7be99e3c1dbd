#include "engine/world/TileMap.h"

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/draw/Painter.h"

COMPONENT(TileMap, Component);

static void Build(Object& object, const Attributes& given) {
    Layer layer = given.Text("layer") == "Default" ? Layer::Default : Layer::zuidiceng;
    object.Add<TileMap>().SetLayer(layer, given.Whole("order"));
}
[[maybe_unused]] static const bool s_element = Layouts::AddElement("tiles", Build);

static bool IsCloud(const std::string& tile) { return tile == "fog" || tile == "mist"; }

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

    void Draw(Painter& painter, const std::string& name, Rect box, Color color = {}) {
        if (const Picture* picture = Pictures::Find(name, painter.shade))
            painter.Draw(*picture, box, color);
    }

    void PaintTile(Painter& painter, Cell cell, const std::string& tile) {
        Vec3 corner = Grid::ToWorld(cell);
        Rect box{corner.x - Grid::width / 2, corner.y, Grid::width, Grid::height};
        if (IsCloud(tile)) {
            Color veil = Color().WithAlpha(tile == "mist" ? 0.13f : 1);
            return Draw(painter, above ? "world/fog_cloud" + std::to_string(Luck(cell, 1) % 4) : "world/fog_bank", box, veil);
        }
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
        if (!TileMap::IsLand(cell + Cell{-1, 0}))
            Draw(painter, earth + "_left", box);
        if (!TileMap::IsLand(cell + Cell{0, -1}))
            Draw(painter, earth + "_right", box);
    }

    void PaintFlowers(Painter& painter, Cell cell, Rect box) {
        static const std::string kKinds[] = {"world/tuft0",    "world/tuft1",    "world/tuft2",    "world/daisies0",
                                             "world/daisies1", "world/daisies2", "world/daisies3", "world/pebbles"};
        unsigned luck = Luck(cell, 3);
        if (luck % 4)
            return;
        const Picture* picture = Pictures::Find(kKinds[luck / 4 % std::size(kKinds)], painter.shade);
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

static std::vector<TileMap*> s_shown;

void TileMap::OnShow() {
    s_shown.push_back(this);
    RepaintAll();
}

void TileMap::OnHide() {
    std::erase(s_shown, this);
    RepaintAll();
}

bool TileMap::IsLand(Cell cell) {
    return std::any_of(s_shown.begin(), s_shown.end(), [=](const TileMap* map) {
        const std::string* tile = map->Tile(cell);
        return tile && !IsCloud(*tile);
    });
}

Rect TileMap::Bounds() const {
    if (m_tiles.empty())
        return {};
    Vec2 low{INFINITY, INFINITY}, high{-INFINITY, -INFINITY};
    for (const auto& [cell, tile] : m_tiles) {
        Vec3 corner = Grid::ToWorld(cell);
        low = {std::min(low.x, corner.x - Grid::width / 2), std::min(low.y, corner.y)};
        high = {std::max(high.x, corner.x + Grid::width / 2), std::max(high.y, corner.y + Grid::height)};
    }
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

static void Repaint(const Ref<Object>& chunk) {
    if (chunk)
        for (const auto& component : chunk->Components())
            static_cast<TileChunk*>(component.get())->Repaint();
}

void TileMap::RepaintAll() {
    for (TileMap* map : s_shown)
        for (const auto& [place, chunk] : map->m_chunks)
            ::Repaint(chunk);
}

// The edges of the two cells behind it depend on the cell as well.
void TileMap::RepaintNear(Cell cell) {
    Cell last = ChunkOf(cell);
    for (Cell near : {cell, cell + Cell{1, 0}, cell + Cell{0, 1}}) {
        Cell place = ChunkOf(near);
        if (near != cell && place == last)
            continue;
        if (auto chunk = m_chunks.find(place); chunk != m_chunks.end())
            ::Repaint(chunk->second);
    }
}

void TileMap::AddChunk(Cell place) {
    Object* chunk = Object::Create("chunk " + place.Key(), &Owner());
    m_chunks[place] = chunk;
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

// Clouds drift to and fro, each piece at its own pace.
static void Drift(Object& chunk, Cell place) {
    float seconds = 5 + float((place.x * 3 + place.y * 5) & 3);
    MoveLocalX(&chunk, 8 * View::unit, seconds).SetEase(Ease::InOutSine).SetLoops(-1, Loop::BackAndForth);
}

void TileMap::Change(Cell cell) {
    Cell place = ChunkOf(cell);
    const std::string* tile = Tile(cell);
    if (tile && !m_chunks.contains(place)) {
        AddChunk(place);
        if (*tile == "fog")
            Drift(*m_chunks[place], place);
    }
    RepaintNear(cell);
    for (TileMap* map : s_shown)
        if (map != this)
            map->RepaintNear(cell);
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
    for (const auto& [place, chunk] : m_chunks)
        if (chunk)
            chunk->Destroy();
    m_chunks.clear();
    RepaintAll();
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
