/*
 * Builds the home of each family on the board: plants behind its cells, a fence around them and a
 * yard inside. Show first notes which area owns which cell, because both fence and plants depend
 * on who is next door. AddFence returns the way in, which the yard is then planned around.
 * ZooFence holds the sides it is given and draws them in one go, with a bush at each loose end.
 */
#include "game/maps/zoo/ZooPlace.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <optional>

#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Painter.h"
#include "game/core/GameModelManager.h"
#include "game/core/ItemIds.h"
#include "game/core/Tables.h"
#include "game/core/rows/ZooMapUnLockInfo.h"
#include "game/land/SeeThrough.h"
#include "game/maps/zoo/ZooYard.h"

COMPONENT(ZooFence, Visual);

static KeyedTable s_places("placeList", &ZooPlaceInfo::maptype, "zoo");

// The pictures cover a cell and what rises above it.
static Rect BoxOf(Cell cell) {
    // The box is centred on this point sideways and starts at it in height.
    Vec3 corner = Grid::ToWorld(cell);
    return {corner.x - Grid::width / 2, corner.y, Grid::width, Grid::width};
}

// The ends are found after the sides are stored and before the reach is measured, since both count
// towards it.
void ZooFence::Show(const ZooPlaceInfo& place, std::vector<Side> sides) {
    m_picture = "zoo/fence_" + place.fence;
    m_color = Color::Hex(place.tint);
    m_sides = std::move(sides);
    // Back to front
    std::ranges::stable_sort(m_sides, {}, [](const Side& side) { return -(side.cell.x + side.cell.y); });
    FindEnds();
    // Begins inside out, so that the first box replaces both corners. With no sides nothing does,
    // hence the empty Rect below.
    Vec2 low{1e9f, 1e9f}, high{-1e9f, -1e9f};
    auto cover = [&](Cell cell) {
        Rect box = BoxOf(cell);
        low = {std::min(low.x, box.x), std::min(low.y, box.y)};
        high = {std::max(high.x, box.x + box.w), std::max(high.y, box.y + box.h)};
    };
    for (const Side& side : m_sides)
        cover(side.cell);
    // An end can lie one cell beyond its side: a right side at (2,3) ends at (3,3), whose bush
    // needs room too.
    std::ranges::for_each(m_ends, cover);
    m_reach = m_sides.empty() ? Rect() : Rect{low.x, low.y, high.x - low.x, high.y - low.y};
    Repaint();
}

void ZooFence::FindEnds() {
    // Counts the sides that meet at each corner; one that is met once is a loose end. Right sides
    // at (0,0) and (1,0) meet in (1,0), which leaves (0,0) and (2,0) as ends. A closed ring has
    // none.
    std::map<Cell, int> met;
    for (const Side& side : m_sides) {
        ++met[side.cell];
        ++met[side.cell + (side.right ? Cell{1, 0} : Cell{0, 1})];
    }
    m_ends.clear();
    for (auto [corner, sides] : met)
        if (sides == 1)
            m_ends.push_back(corner);
}

// The "_end" picture isn't asked for, as Paint can do without it.
bool ZooFence::IsWhole() const { return Pictures::Find(m_picture + "_left") && Pictures::Find(m_picture + "_right"); }

void ZooFence::Paint(Painter& painter) {
    for (const Side& side : m_sides)
        if (const Picture* picture = Pictures::Find(m_picture + (side.right ? "_right" : "_left"), painter.shade))
            painter.Draw(*picture, BoxOf(side.cell), m_color);
    // Drawn after all sides, so that the bushes cover where the fence breaks off.
    if (const Picture* picture = Pictures::Find(m_picture + "_end", painter.shade))
        for (Cell corner : m_ends)
            painter.Draw(*picture, BoxOf(corner), m_color);
}

// Sorted, so that the place of the gate doesn't depend on the order of the rows.
static std::vector<Cell> CellsOf(const LandAreas::Cells& rows, const std::string& without = "none") {
    std::vector<Cell> cells;
    for (const auto& row : rows)
        if (row->itemId != without)
            cells.push_back(Cell::Of(row->localPos));
    std::ranges::sort(cells);
    return cells;
}

// What lies in a yard is seen, and doesn't begin below a bush.
void ZooPlaces::Show(const std::vector<int>& types, const LandAreas::Areas& land, Object& grid) {
    AreaOf areas;
    std::map<int, std::vector<Cell>> cells;
    // Takes in areas that aren't in types as well, for they are neighbours too.
    for (const auto& [type, rows] : land)
        for (Cell cell : cells[type] = CellsOf(rows))
            areas[cell] = type;
    for (int type : types) {
        std::string name = "place" + ToText(type);
        auto place = s_places.Find(type);
        // The name tells that a place has been built, so calling Show again adds just the new
        // ones.
        if (!place || !land.contains(type) || grid.Find(name))
            continue;
        Object* home = Object::Create(name, &grid);
        AddPlants(*place, cells[type], areas, *home);
        // No fence means no gate, and so no yard either.
        if (place->fence.empty())
            continue;
        const Vec2 gate = AddFence(*place, cells[type], areas, *home);
        Object::Create("yard" + ToText(type), &grid)->Add<ZooYard>().Plan(type, CellsOf(land.at(type), ItemIds::giftBush), gate, place->yard);
    }
}

// Neighbours share a fence, and one can walk through in its middle.
Vec2 ZooPlaces::AddFence(const ZooPlaceInfo& place, const std::vector<Cell>& cells, const AreaOf& areas, Object& home) {
    constexpr int kGate = 2;
    // The key -1 stands for ground that is in no area.
    std::map<int, std::vector<ZooFence::Side>> byNeighbour;
    for (Cell cell : cells) {
        auto add = [&](Cell way, ZooFence::Side side) {
            auto other = areas.find(cell + way);
            int neighbour = other == areas.end() ? -1 : other->second;
            // Of two neighbours the one with the higher type builds the shared fence: between 2
            // and 5 it is 5. Sides between cells of the same area drop out too, since the types
            // are equal.
            if (neighbour < place.maptype)
                byNeighbour[neighbour].push_back(side);
        };
        add({-1, 0}, {cell, false});
        add({0, -1}, {cell, true});
        // A side can only be a lower one, so the two far sides are kept as lower sides of the
        // cells behind.
        add({1, 0}, {cell + Cell{1, 0}, false});
        add({0, 1}, {cell + Cell{0, 1}, true});
    }
    std::vector<ZooFence::Side> sides;
    std::optional<Cell> way;
    // The map goes from low to high, so way keeps the gate to the lowest type. The border with -1
    // gets no gate.
    for (auto& [neighbour, shared] : byNeighbour) {
        if (neighbour >= 0) {
            // Of 7 sides, numbers 2 and 3 go, counted from 0. A border of a single side loses that
            // one. The cell is read before erase makes the iterator invalid.
            auto gate = shared.begin() + std::max<std::ptrdiff_t>(0, (std::ssize(shared) - kGate) / 2);
            way = way.value_or(gate->cell);
            shared.erase(gate, gate + std::min<std::ptrdiff_t>(kGate, shared.end() - gate));
        }
        std::ranges::copy(shared, std::back_inserter(sides));
    }
    auto& fence = home.Add<ZooFence>();
    fence.SetLayer(Layer::zuidiceng);
    fence.SetOrder(10);
    fence.Show(place, std::move(sides));
    // Without a lower neighbour the first cell serves as the way in, so cells must not be empty.
    const Cell in = way.value_or(cells.front());
    return {float(in.x), float(in.y)};
}

static void Plant(const std::string& name, Cell cell, float height, Object& home) {
    Object* plant = Object::Create(name, &home);
    // The pivot at the middle of the foot lets the plant stand on its point whatever its height.
    plant->SetPivot({0.5f, 0});
    plant->SetPosition(Grid::ToWorld(cell) + Vec3(0, 0.2f));
    auto& picture = plant->Add<Sprite>();
    picture.SetPicture("zoo/" + name);
    picture.SetHeight(height);
    picture.SetShadow(true);
    picture.SetOrder(-(cell.x + cell.y));
    plant->Add<SeeThrough>().Begin(cell, true);
}

// Where only the top of something would look out above the roof
static bool IsBehindAHouse(Cell cell) {
    constexpr int kWide = 3, kHigh = 6;
    return std::ranges::any_of(GameModelManager::Instance().GetZooMapUnLockList(), [=](const auto& area) {
        const Cell house = Cell::Of(area->position);
        // right is the distance sideways on the screen, behind the depth. For a house at (10,10),
        // cell (12,13) has -1 and 5 and is hidden; (13,13) has 0 and 6 and is free.
        const int right = cell.x - cell.y - house.x + house.y, behind = cell.x + cell.y - house.x - house.y;
        return std::abs(right) < kWide && behind > 0 && behind < kHigh;
    });
}

// On ground that belongs to nobody, behind the cells, where they hide nothing.
void ZooPlaces::AddPlants(const ZooPlaceInfo& place, const std::vector<Cell>& cells, const AreaOf& areas, Object& home) {
    constexpr int kApart = 3, kMost = 6;
    constexpr float kSmall = 58, kRoom = 1.7f;
    // The cells behind are those one step up in x or y. One in an inner corner is met from both
    // sides, hence AddOnce.
    std::vector<Cell> back;
    for (Cell cell : cells)
        for (Cell way : {Cell{1, 0}, Cell{0, 1}})
            if (!areas.contains(cell + way))
                AddOnce(back, cell + way);
    // Farthest back first, and among equals the nearest to the middle line: (5,5) before (4,6)
    // before (7,2). The landmark gets the first spot that is free.
    std::ranges::stable_sort(back, {}, [](Cell cell) { return std::pair(-(cell.x + cell.y), std::abs(cell.x - cell.y)); });
    std::vector<Vec3> others;
    // Plants of places built earlier count as well, so that two homes don't crowd each other.
    for (Object* place : home.Parent()->Children())
        for (Object* plant : place->Children())
            others.push_back(plant->Position());
    std::vector<Cell> taken;
    for (Cell cell : back) {
        auto isNear = [=](Cell other) { return std::abs(cell.x - other.x) + std::abs(cell.y - other.y) < kApart; };
        auto isClose = [=](Vec3 other) { return (Grid::ToWorld(cell) - other).Length() < kRoom; };
        if (int(taken.size()) == kMost || std::ranges::any_of(taken, isNear) || std::ranges::any_of(others, isClose) ||
            IsBehindAHouse(cell))
            continue;
        // The number of spots taken also picks the plant. After a landmark, three plants come in
        // the order 1, 2, 0, so plants[0] stands in the fourth spot.
        if (taken.empty() && !place.landmark.empty())
            Plant(place.landmark, cell, float(place.height), home);
        else if (!place.plants.empty())
            Plant(place.plants[taken.size() % place.plants.size()], cell, kSmall, home);
        taken.push_back(cell);
    }
}
