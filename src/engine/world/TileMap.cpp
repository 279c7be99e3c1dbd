/*
 * Keeps a map's tiles by cell and paints them in square chunks, made when a first tile falls into
 * them. Set and Clear store the tile first and then call Change, which repaints the chunks whose
 * look may depend on that cell. Each chunk has two visuals, one for earth edges and one above it
 * for grounds and clouds. The shown maps share a list, since edges and clouds depend on land in
 * other maps too. CloudsAround and GrowThinFrom belong together: the first records clouds before a
 * change, the second fades out what they lost by it.
 */
#include "engine/world/TileMap.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <unordered_set>

#include "engine/anim/Tween.h"
#include "engine/core/Elements.h"
#include "engine/core/InPlace.h"
#include "engine/core/Object.h"
#include "engine/draw/Drawing.h"
#include "engine/draw/Painter.h"
#include "engine/draw/SeasonLook.h"

COMPONENT(TileMap, Component);

// Most maps are painted by their code. A field of one `tile` can stand in the scene, so many `columns` by `rows` around its middle,
// or around the cell `fromx`, `fromy`.
static void Build(Object& object, const Attributes& given) {
    Layer layer = given.Text("layer") == "Default" ? Layer::Default : Layer::zuidiceng;
    auto& map = object.Add<TileMap>();
    map.SetLayer(layer, given.Whole("order"));
    const int columns = given.Whole("columns"), rows = given.Whole("rows");
    // Whole division puts the odd cell out on the low side: 4 columns run from -2 to 1, 5 columns
    // from -2 to 2.
    for (int i = 0; i < columns * rows; ++i)
        map.Set({given.Whole("fromx") + i % columns - columns / 2, given.Whole("fromy") + i / columns - rows / 2}, given.Text("tile"));
}
static const bool s_element = Elements::Add("tiles", Build);

// Rounds down below zero as well, where plain division would round towards it. With 8, the value
// -1 gives -1 and -9 gives -2, so no square around zero becomes twice as large.
static int Floor(int value, int by) { return (value >= 0 ? value : value - by + 1) / by; }

// These don't count as land, and they are painted by the upper visual alone.
static bool IsCloud(const std::string& tile) { return tile == "fog" || tile == "mist" || tile == "spell" || tile == "wood"; }

// A square of cells, painted at once: the earth edges that lie below first, then the tiles themselves.
class TileChunk : public Visual {
public:
    static constexpr int kThinRim = 3;  // cells
    TileMap* map = nullptr;  // whose child it is
    Cell first;
    // False for the visual that paints earth edges, true for the one that paints everything else.
    bool above = false;

    // Paints a map's cells anew and those beside them: what lies further off looks the same with it and without it.
    static void RepaintAround(const TileMap& map);

    // They lie in hills and hollows: white and large on top, small below, in blue shadow or in the rose of the morning.
    TileMap::Cloud CloudAt(Cell cell) const {
        // The cell must have a tile here, since the pointer is used unchecked.
        const std::string& tile = *map->Tile(cell);
        Rect box = BoxOf(cell);
        const bool isMist = tile == "mist";  // it lies close on its own things, so that one sees which of them are still to come
        if (isMist)
            box.y += 0.35f * box.h;
        else if (map->GivesWayTo(cell + Cell{-1, 0}) || map->GivesWayTo(cell + Cell{0, -1}))
            box.y += 0.5f * box.h;  // what stands before the clouds reaches up to them
        // Moves right when land is open on the left sides and left when it is open on the right
        // ones. Open on both, the two cancel out and the cloud stays in the middle.
        if (!isMist)  // and what stands beside them isn't hidden
            box.x += 0.4f * box.w * float(IsOpen(cell, {{0, 1}, {-1, 0}}) - IsOpen(cell, {{1, 0}, {0, -1}}));
        // The wide swell makes the hills and the narrow one roughens them. The weights add up to
        // 1, so the height stays between 0 and 1.
        float height = 0.65f * Swell(cell, 7, 5) + 0.35f * Swell(cell, 3, 6), size = isMist ? 0.52f : CloudSize(cell, height);
        Color hollow = Mix(Color(0x86, 0xB8, 0xF6), Color(0xF2, 0xAE, 0xDC), std::clamp(Swell(cell, 9, 7) * 2 - 0.5f, 0.f, 1.f));
        Color shade = tile == "spell" ? Color(0xCF, 0xA6, 0xFF) : Mix(hollow, Color(0xFF, 0xFA, 0xF4), std::clamp(height * 1.2f, 0.f, 1.f));
        const Rect place{box.Centre().x - box.w * size / 2, box.y, box.w * size, box.h * size};
        const float alpha = isMist ? 0.45f : (tile == "spell" ? 0.6f : 1) * Thickness(cell, place);
        // The picture comes from the cell alone, so a repaint doesn't change it.
        return {"world/fog_cloud" + std::to_string(Luck(cell, 1) % 4), place, shade.WithAlpha(alpha)};
    }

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
                    PaintTile(painter, cell, SeasonLook::GroundOf(*tile));
            }
    }

    Rect Reach() const override {
        constexpr float kSide = TileMap::kSide;
        Vec3 corner = Grid::ToWorld(first);
        // The square of cells is itself a large diamond standing on the first cell's lower corner,
        // so it reaches half its width to either side.
        Rect cells{corner.x - Grid::width * kSide / 2, corner.y, Grid::width * kSide, Grid::height * kSide};
        return cells.Grown(Grid::width * 2, Grid::height * 3);  // clouds are large
    }

private:
    static Rect BoxOf(Cell cell) {
        Vec3 corner = Grid::ToWorld(cell);
        return {corner.x - Grid::width / 2, corner.y, Grid::width, Grid::height};
    }

    // A number that is always the same for a cell and looks like chance.
    static unsigned Luck(Cell cell, unsigned salt) {
        // Unsigned numbers wrap around on overflow, so negative cells are fine as well.
        unsigned n = unsigned(cell.x) * 374761393u + unsigned(cell.y) * 668265263u + salt * 2246822519u;
        n = (n ^ n >> 13) * 1274126177u;
        return n ^ n >> 16;
    }

    void Draw(Painter& painter, const std::string& name, Rect box, Color color = {}) {
        if (const Picture* picture = SeasonLook::Find(name, painter.shade))
            painter.Draw(*picture, box, color);
    }

    // A ground's picture is empty in its corners: filling them would take as long as the ground itself. Light and shade lie
    // on it that are far larger than a cell, so that nothing looks mown.
    static void DrawDiamond(Painter& painter, Cell cell, const std::string& name, Rect box) {
        constexpr float kGrown = 1.03f;
        constexpr Color kShade{0xE3, 0xE6, 0xDD}, kBlueShade{0xD6, 0xDC, 0xFA};
        const Color shade = SeasonLook::now == "snow" || name.starts_with("world/snow") ? kBlueShade : kShade;
        const Picture* picture = SeasonLook::Find(name, painter.shade);
        if (!picture)
            return;
        // A painter of its own collects the quads instead of showing them, so that their corners
        // can be moved first.
        std::vector<PaintedQuad> quads;
        Painter(quads, painter.pixels).Draw(*picture, box);
        for (PaintedQuad& quad : quads) {
            Vec2 low = quad.places[0], high = quad.places[2], uvLow = quad.uvs[0], uvHigh = quad.uvs[2], middle = box.Centre();
            // A little larger than the cell, so that neighbours overlap.
            Vec2 across{box.w / 2 * kGrown, 0}, up{0, box.h / 2 * kGrown};
            const Vec2 corners[]{middle - across, middle + up, middle + across, middle - up};
            // The grid points at the left, upper, right and lower corner, in the order of the
            // corners above. Neighbouring cells ask for the shade at the same points, so it runs
            // on across their border without a step.
            const Cell places[]{cell + Cell{0, 1}, cell + Cell{1, 1}, cell + Cell{1, 0}, cell};
            for (int i = 0; i < 4; ++i) {
                // Where the new corner lies within the old rectangle, as a share of it. The
                // texture is read at the same share, so the picture stays in place and is merely
                // cut to the diamond.
                Vec2 part{(corners[i].x - low.x) / (high.x - low.x), (corners[i].y - low.y) / (high.y - low.y)};
                quad.places[i] = corners[i];
                quad.uvs[i] = uvLow + (uvHigh - uvLow) * part;
                // Swells below about 0.17 give the full shade and those above about 0.72 none.
                quad.colors[i] = Mix(shade, {}, std::clamp(Swell(places[i], 5, 8) * 1.8f - 0.3f, 0.f, 1.f));
            }
            painter.Put(quad);
        }
    }

    void PaintTile(Painter& painter, Cell cell, const std::string& tile) {
        const Rect box = BoxOf(cell);
        if (tile == "wood")
            return above ? PaintTreetops(painter, cell, box) : void();
        if (IsCloud(tile))
            return above ? PaintCloud(painter, cell) : void();
        std::string ground = "world/" + tile;
        // A tile without such a picture is no ground: its name is taken as that of a picture,
        // drawn as it is, without edges or rims.
        if (!Pictures::Find(ground + "0")) {
            if (above)
                Draw(painter, tile, box);
            return;
        }
        if (!above)
            return PaintEdges(painter, cell, tile, box);
        // The two tones alternate like a chessboard. The lowest bit does this below zero too,
        // where a remainder could be -1.
        std::string tone = ground + ((cell.x + cell.y) & 1 ? "1" : "0");
        // About one cell in three takes the variant, where there is one.
        if (Luck(cell, 2) % 3 == 0 && Pictures::Find(tone + "b"))
            tone += "b";
        DrawDiamond(painter, cell, tone, box);
        PaintRims(painter, cell, tile, box);
        PaintSmallThings(painter, cell, tile, box);
    }

    // The grounds that run out over their neighbours, from those that lie lowest.
    static int Height(const std::string& tile) {
        static constexpr std::string_view kLow[] = {"stone", "path", "cobble", "sand",   "dune",  "scrub",   "autumn",
                                                    "grass", "night", "dusk",   "violet", "moss", "thicket", "bramble",
                                                    "ice",   "snow",  "drift"};
        // A tile that isn't in the list gets -1, as does an empty cell, and so never runs out over
        // a neighbour.
        auto at = std::ranges::find(kLow, tile == "meadow" ? std::string_view("grass") : std::string_view(tile));
        return at == std::end(kLow) ? -1 : int(at - kLow);
    }

    // Where two grounds meet, the higher one has a ragged rim.
    void PaintRims(Painter& painter, Cell cell, const std::string& tile, Rect box) {
        for (Cell way : {Cell{1, 0}, Cell{0, 1}, Cell{0, -1}, Cell{-1, 0}}) {
            const std::string* ground = map->Tile(cell + way);
            const std::string next = ground ? SeasonLook::GroundOf(*ground) : "";
            // The rim belongs to the higher ground but is painted in the lower one's cell. Sand is
            // 3 and grass 7, so a sand cell beside grass gets the grass rim, while the grass cell
            // gets nothing.
            if (Height(next) <= Height(tile))
                continue;
            bool lower = way.x + way.y < 0, left = way == Cell{0, 1} || way == Cell{-1, 0};
            std::string rim = "world/rim_" + (next == "meadow" ? "grass" : next) + (lower ? "_lower" : "");
            const Picture* picture = SeasonLook::Find(rim, painter.shade);
            if (!picture)
                continue;
            std::vector<PaintedQuad> quads;
            Painter(quads, painter.pixels).Draw(*picture, box);
            for (PaintedQuad& quad : quads) {
                // The pictures show the right side. For the left one each corner is mirrored about
                // the middle of the box: in a box from 10 to 14, 11 becomes 13.
                for (Vec2& place : quad.places)
                    place.x = left ? box.x * 2 + box.w - place.x : place.x;
                painter.Put(quad);
            }
        }
    }

    // Between 0 and 1, changing slowly from cell to cell.
    static float Swell(Cell cell, int length, unsigned salt) {
        auto corner = [&](int x, int y) { return float(Luck({x, y}, salt) % 1024) / 1023; };
        // Flattens the blend at both ends, so that the corners don't show as creases.
        auto ease = [](float t) { return t * t * (3 - 2 * t); };
        Cell at{Floor(cell.x, length), Floor(cell.y, length)};
        float x = ease(float(cell.x - at.x * length) / float(length)), y = ease(float(cell.y - at.y * length) / float(length));
        float low = std::lerp(corner(at.x, at.y), corner(at.x + 1, at.y), x);
        return std::lerp(low, std::lerp(corner(at.x, at.y + 1), corner(at.x + 1, at.y + 1), x), y);
    }

    bool IsOpen(Cell cell, std::initializer_list<Cell> ways) const {
        return std::ranges::any_of(ways, [&](Cell way) { return IsOpenLand(cell + way); });
    }

    bool AllThere(Cell cell, std::initializer_list<Cell> ways) const {
        return std::all_of(ways.begin(), ways.end(), [&](Cell way) { return map->Has(cell + way); });
    }

    // At the rim none is so large that it hides what stands beside or behind the clouds.
    float CloudSize(Cell cell, float height) const {
        // A gap directly behind the cloud keeps it smallest, and a gap a little further off keeps
        // it below a cell's size. Deep inside it grows with its height, up to nearly twice a cell.
        if (!AllThere(cell, {{1, 0}, {0, 1}}))
            return 0.72f;
        if (!AllThere(cell, {{2, 0}, {1, 1}, {0, 2}, {-1, 0}, {0, -1}, {1, -1}, {-1, 1}}))
            return 0.9f;
        return 0.9f + 1.1f * height * float(Luck(cell, 4) % 100) / 100;
    }

    // Land is open where this map has no tile of its own but a shown map has ground.
    bool IsOpenLand(Cell cell) const { return map->GivesWayTo(cell) && TileMap::IsLand(cell); }

    // Whether a cloud in this place would lie over something that stands on open land
    bool HidesThings(Cell cell, Rect cloud) const {
        constexpr int kFar = 2;
        const Rect heart = cloud.Grown(0.4f * cloud.w, 0.4f * cloud.h);
        for (int x = -kFar; x <= kFar; ++x)
            for (int y = -kFar; y <= kFar; ++y)
                if (const Cell near = cell + Cell{x, y}; heart.Holds(Grid::Stand(near).XY()) && IsOpenLand(near))
                    return true;
        return false;
    }

    // Clouds grow thin towards the land that is open, and are mere veils over what lies there: there are several over each other. A
    // single gap in them doesn't count.
    float Thickness(Cell cell, Rect place) const {
        constexpr float kThin = 0.36f, kVeil = 0.14f;
        // Goes outwards ring by ring, so the nearest opening decides.
        for (int far = 1; far <= kThinRim; ++far) {
            int open = 0;
            // Each of the four sides leaves out one corner that the next one takes, so the 8 * far
            // cells of the ring are counted once each.
            for (int way = -far; way < far; ++way)
                for (Cell near : {Cell{way, far}, Cell{far, -way}, Cell{-way, -far}, Cell{-far, way}})
                    open += IsOpenLand(cell + near);
            // The first ring needs at least 2 open cells and the third 4. Where nothing is hidden,
            // the rings give about 0.36, 0.57 and 0.79, and beyond them a cloud is whole.
            if (open > far)
                return HidesThings(cell, place) ? kVeil : kThin + (1 - kThin) * float(far - 1) / kThinRim;
        }
        return 1;
    }

    void PaintCloud(Painter& painter, Cell cell) {
        painter.still = true;  // they lie ten deep
        const TileMap::Cloud cloud = CloudAt(cell);
        Draw(painter, cloud.picture, cloud.place, cloud.color);
    }

    // One tree for several cells, larger on the hills
    void PaintTreetops(Painter& painter, Cell cell, Rect box) {
        // Cells with even x and y carry the tree, so there is one for four cells.
        if (cell.x & 1 || cell.y & 1)
            return;
        float size = 1.25f + 0.5f * Swell(cell, 4, 8) + 0.25f * float(Luck(cell, 4) % 100) / 100;
        Rect crown{box.Centre().x - box.w * size / 2, box.y - box.h * 0.5f, box.w * size, box.h * size};
        Draw(painter, "world/wood_cloud" + std::to_string(Luck(cell, 1) % 4), crown, Mix(Color(0xA8, 0xC8, 0xD8), Color(), Swell(cell, 5, 9)));
    }

    void PaintEdges(Painter& painter, Cell cell, const std::string& tile, Rect box) {
        std::string earth = "world/edge_" + (tile == "meadow" ? "grass" : tile);
        // The two lower sides are the ones that face the viewer. Land of another shown map beside
        // the cell covers the edge just as well.
        if (!TileMap::IsLand(cell + Cell{-1, 0}))
            Draw(painter, earth + "_left", box);
        if (!TileMap::IsLand(cell + Cell{0, -1}))
            Draw(painter, earth + "_right", box);
    }

    // What grows or lies about on a ground, here and there
    void PaintSmallThings(Painter& painter, Cell cell, const std::string& tile, Rect box) {
        static const std::vector<std::string> kMeadow{"tuft0",    "tuft1",    "bush0", "daisies0", "daisies1",
                                                      "daisies2", "daisies3", "bush1", "bush2",    "pebbles"};
        // A name that stands twice turns up twice as often.
        static const std::map<std::string, std::vector<std::string>> kThings{
            {"grass", kMeadow},
            {"meadow", kMeadow},
            {"sand", {"starfish", "scallop", "pebbles"}},
            {"autumn", {"leaves", "leaves", "tuft1", "pebbles"}},
            {"snow", {"drift", "drift", "pebbles"}},
            {"violet", {"bellflowers", "tuft0", "pebbles"}},
            {"moss", {"fern", "tuft0", "pebbles"}},
            {"night", {"glowcap", "bellflowers", "pebbles"}},
            {"dune", {"pebbles", "coin", "pebbles"}},
            {"candy", {"sprinkle0", "sprinkle1"}},
            {"ice", {"frost0", "frost1", "drift"}},
        };
        // One number decides everything: its lowest part whether there is something, which is so
        // in about one cell of four, and higher parts what it is and where.
        unsigned luck = Luck(cell, 3);
        auto things = kThings.find(tile);
        if (luck % 4 || things == kThings.end())
            return;
        const Picture* picture = SeasonLook::Find("world/" + things->second[luck / 4 % things->second.size()], painter.shade);
        if (!picture)
            return;
        Vec2 size = picture->size * View::unit;
        // Up to 16 canvas units sideways and 8 up or down, so it stays well within the cell's 92
        // by 52.
        Vec2 place = box.Centre() + Vec2(float(luck / 32 % 9) - 4, float(luck / 512 % 5) - 2) * (4 * View::unit);
        painter.Draw(*picture, {place.x - size.x / 2, place.y - size.y / 2, size.x, size.y});
    }
};
COMPONENT(TileChunk, Visual);

// Null when the cell has no tile.
const std::string* TileMap::Tile(Cell cell) const {
    auto at = m_tiles.find(cell);
    return at == m_tiles.end() ? nullptr : &at->second;
}

// With its piece of the map, which drifts
TileMap::Cloud TileMap::CloudAt(Cell cell) const {
    // The cell must have a tile, and with it a chunk. Either of the chunk's two visuals will do,
    // since a cloud's look doesn't depend on which one is asked.
    const Object& chunk = *m_chunks.at(ChunkOf(cell));
    Cloud cloud = chunk.Get<TileChunk>()->CloudAt(cell);
    cloud.place.x += chunk.LocalPosition().x;
    return cloud;
}

TileMap::Clouds TileMap::CloudsAround(const std::vector<Cell>& cells) const {
    constexpr int kFar = TileChunk::kThinRim;
    std::unordered_set<Cell> known;
    Clouds clouds;
    // The squares around neighbouring cells overlap, and `known` lets each cell in once.
    for (Cell cell : cells)
        for (int x = -kFar; x <= kFar; ++x)
            for (int y = -kFar; y <= kFar; ++y)
                if (Cell near = cell + Cell{x, y}; known.insert(near).second && Has(near))
                    clouds.emplace_back(near, CloudAt(near));
    // Back to front, as the chunks paint them, since FormerClouds draws them in the order given.
    std::ranges::sort(clouds, std::greater(), [](const auto& cloud) { return std::pair(cloud.first.x + cloud.first.y, cloud.first.x); });
    return clouds;
}

namespace {
// Clouds as they were, over those that have taken their place
class FormerClouds : public Visual {
public:
    // Places are fixed, with the drift they had when they were recorded.
    std::vector<TileMap::Cloud> clouds;

protected:
    void Paint(Painter& painter) override {
        for (const auto& cloud : clouds)
            if (const Picture* picture = SeasonLook::Find(cloud.picture, painter.shade))
                painter.Draw(*picture, cloud.place, cloud.color);
    }
};
}
COMPONENT(FormerClouds, Visual);

// Expects the clouds recorded before the tiles were changed, and compares them with those that
// stand there now.
void TileMap::GrowThinFrom(Clouds before) {
    constexpr float kSeconds = 0.3f;
    std::vector<Cloud> lost;
    for (auto& [cell, cloud] : before) {
        const float was = float(cloud.color.a) / 255, is = Has(cell) ? float(CloudAt(cell).color.a) / 255 : 1;
        // A cell without a tile counts as 1 and is passed over here. What goes on has `is` below
        // 1, so the division is never by zero.
        if (was <= is)
            continue;
        // From 0.9 to 0.6 the former cloud gets 0.3 / 0.4 = 0.75, and 0.6 + 0.4 * 0.75 is 0.9
        // again.
        cloud.color = cloud.color.WithAlpha((was - is) / (1 - is));  // both together are what was seen
        lost.push_back(std::move(cloud));
    }
    if (lost.empty() || Drawing::SceneSeenFor() == 0)
        return;
    const InPlace inPlace;
    Object* former = Object::Create("former clouds", &Owner());
    auto& look = former->Add<FormerClouds>();
    look.clouds = std::move(lost);
    look.SetLayer(m_layer);
    // The chunks use the order itself and the one after it, so this is the first that is free
    // above them.
    look.SetOrder(m_order + 2);
    look.SetTint(m_tint);
    FadeTo(former, 0, kSeconds).OnEnd([former = Ref<Object>(former)] { former->Destroy(); });
}

Cell TileMap::ChunkOf(Cell cell) { return {Floor(cell.x, kSide), Floor(cell.y, kSide)}; }

void TileMap::Dress(Object& chunk) {
    for (TileChunk* visual : chunk.AllDown<TileChunk>(true)) {
        visual->SetLayer(m_layer);
        // Counts as 1 for the upper visual, so grounds cover the earth edges of neighbouring
        // chunks too.
        visual->SetOrder(m_order + visual->above);
        visual->SetTint(m_tint);
    }
}

// The maps that are shown now, which IsLand asks. They are plain pointers, so a map has to leave
// the list in OnHide before it goes.
static std::vector<TileMap*> s_shown;

void TileMap::OnShow() {
    // Joins the list before repainting, so that its own chunks are repainted as well and its land
    // already counts.
    s_shown.push_back(this);
    TileChunk::RepaintAround(*this);
}

void TileMap::OnHide() {
    // Leaves the list first: the other maps must be painted as if its land were gone.
    std::erase(s_shown, this);
    TileChunk::RepaintAround(*this);
}

bool TileMap::IsLand(Cell cell) {
    return std::any_of(s_shown.begin(), s_shown.end(), [=](const TileMap* map) {
        const std::string* tile = map->Tile(cell);
        return tile && !IsCloud(*tile);
    });
}

// Where a land is set, cells outside it don't count as gaps.
bool TileMap::GivesWayTo(Cell cell) const { return !Has(cell) && (!m_land || m_land->Has(cell)); }

Rect TileMap::Bounds() const {
    if (m_tiles.empty())
        return {};
    Vec2 low{INFINITY, INFINITY}, high{-INFINITY, -INFINITY};
    for (const auto& [cell, tile] : m_tiles) {
        // The cell's lower corner, from which it reaches half a width to either side and a whole
        // height up.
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

void TileChunk::RepaintAround(const TileMap& map) {
    for (const auto& [own, _] : map.m_chunks)
        for (const TileMap* shown : s_shown)
            for (int way = 0; way < 9; ++way)
                if (auto chunk = shown->m_chunks.find(own + Cell{way / 3 - 1, way % 3 - 1}); chunk != shown->m_chunks.end())
                    ::Repaint(chunk->second);
}

// How a tile looks depends on some of its neighbours; how thin a cloud is, on those further away too.
void TileMap::RepaintNear(Cell cell, int far) {
    auto repaint = [this](Cell place) {
        if (auto chunk = m_chunks.find(place); chunk != m_chunks.end())
            ::Repaint(chunk->second);
    };
    const Cell own = ChunkOf(cell);
    repaint(own);
    // The fixed ways reach the cells whose rims, edges or cloud sizes look at this one. A cloud
    // asks up to two cells ahead, so the change must reach two cells back. With `far` at 0 the
    // last four are the cell itself and add nothing.
    for (Cell way : {Cell{1, 0}, Cell{0, 1}, Cell{-1, -1}, Cell{-2, 0}, Cell{0, -2}, Cell{far, far}, Cell{far, -far},
                     Cell{-far, far}, Cell{-far, -far}})
        if (const Cell place = ChunkOf(cell + way); place != own)
            repaint(place);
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
    // SetLayer and SetTint reach just the chunks that exist, so a new one takes over the values
    // here.
    Dress(*chunk);
}

// Clouds drift to and fro, each piece at its own pace.
static void Drift(Object& chunk, Cell place) {
    // Between 5 and 8 seconds. Chunk (0, 0) takes 5, (1, 0) takes 8 and (0, 1) takes 6, so two
    // that share a side never sway in step.
    float seconds = 5 + float((place.x * 3 + place.y * 5) & 3);
    MoveLocalX(&chunk, 8 * View::unit, seconds).Sway();
}

void TileMap::Change(Cell cell, const std::string& before, const std::string& now) {
    Cell place = ChunkOf(cell);
    const std::string* tile = Tile(cell);
    // Clearing makes no chunk, and one that has lost its tiles stays for later. Whether a chunk
    // drifts is settled by the tile it is made for.
    if (tile && !m_chunks.contains(place)) {
        AddChunk(place);
        if (*tile == "fog")
            Drift(*m_chunks[place], place);
    }
    // Clouds look three cells far for open land, so a change from or to a cloud must repaint that
    // far.
    RepaintNear(cell, IsCloud(before) || IsCloud(now) ? TileChunk::kThinRim : 0);
    auto isGround = [](const std::string& one) { return !one.empty() && !IsCloud(one); };
    for (TileMap* map : s_shown)
        if (map != this && (isGround(before) || isGround(now)))
            map->RepaintNear(cell);
}

void TileMap::Set(Cell cell, const std::string& tile) {
    std::string& old = m_tiles[cell];
    if (old == tile)
        return;
    // The new tile must be in place before Change, which looks it up again. A cell that was empty
    // hands on an empty name.
    const std::string before = std::exchange(old, tile);
    Change(cell, before, tile);
}

void TileMap::Clear(Cell cell) {
    // Takes the entry out but keeps it alive, so that its name can still be passed on. A cell
    // without a tile changes nothing.
    if (auto tile = m_tiles.extract(cell))
        Change(cell, tile.mapped(), "");
}

void TileMap::SetLayer(Layer layer, int order) {
    m_layer = layer;
    m_order = order;
    for (auto& [place, chunk] : m_chunks)
        if (chunk)
            Dress(*chunk);
}

void TileMap::SetTint(Color tint) {
    m_tint = tint;
    // Dresses the chunks anew with the layer and order they have, which hands them the tint.
    SetLayer(m_layer, m_order);
}
