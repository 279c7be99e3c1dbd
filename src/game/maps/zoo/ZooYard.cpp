/*
 * Furnishes one home on the zoo map as its house rises in level. Plan looks up the house and works
 * out the fixed places: gate, door and two free corners. It then calls Grow, which also runs on
 * ZOOTEXTCHANGE while the component is shown. Grow adds just what is new, because m_level and
 * m_family count what has been placed already; nothing is taken away again.
 */
#include "game/maps/zoo/ZooYard.h"

#include <algorithm>
#include <array>

#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/world/Road.h"
#include "game/board/BaseMoveCtl.h"
#include "game/core/EventManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/rows/ZooMapUnLockInfo.h"
#include "game/land/Stroller.h"
#include "game/maps/zoo/RoleData.h"

COMPONENT(ZooYard, Component);

void ZooYard::OnShow() { EventManager::Hear(true, this, {{EventType::ZOOTEXTCHANGE, &ZooYard::Grow}}); }
void ZooYard::OnHide() { EventManager::Hear(false, this, {{EventType::ZOOTEXTCHANGE, &ZooYard::Grow}}); }

// The middle of four cells, as far to one side as the home has any
static Vec2 Corner(const std::vector<Cell>& cells, const std::array<Cell, 4>& house, int side) {
    // A spot counts if its four cells lie in the home and none is under the house. side * (x - y)
    // is the distance: for side -1 the cell (2, 5) gives 3 and beats (4, 4) with 0. Where nothing
    // fits, the house's own first cell is returned.
    auto belongs = [&](Cell cell) { return Holds(cells, cell) && !Holds(house, cell); };
    Cell best = house.front();
    int furthest = -1000;
    for (Cell cell : cells) {
        const auto square = BaseMoveCtl::Square(cell);
        if (const int far = side * (cell.x - cell.y); far > furthest && std::ranges::all_of(square, belongs)) {
            furthest = far;
            best = cell;
        }
    }
    return {float(best.x), float(best.y)};
}

void ZooYard::Plan(int maptype, const std::vector<Cell>& cells, Vec2 gate, std::vector<std::string> things) {
    auto area = GameModelManager::Instance().GetZooMapUnLockInfo(maptype);
    auto room = area ? GameModelManager::Instance().GetZooRoomConfig(ToText(area->unLocalAnimal)) : nullptr;
    // m_house stays unset then, and that keeps Grow from doing anything.
    if (!room)
        return;
    const Cell house = Cell::Of(area->position);
    m_house = room->itemId;
    m_animal = room->activeId;
    m_things = std::move(things);
    m_gate = gate;
    m_door = Vec2(float(house.x), float(house.y)) - Vec2(0.8f, 0.8f);
    m_left = Corner(cells, BaseMoveCtl::Square(house), -1);
    m_right = Corner(cells, BaseMoveCtl::Square(house), 1);
    Grow({});
}

void ZooYard::Grow(const EventData&) {
    constexpr int kFamily = 3;
    auto room = m_house.empty() ? nullptr : RoleData::Instance().GetZooRoomInfo(m_house);
    if (!room)
        return;
    // Step 0 lays the path and step n puts things[n - 1], odd steps on the left. A house at level
    // 3 with five things has the path, things[0] on the left and things[1] on the right.
    for (; m_level < std::min(room->level, int(m_things.size()) + 1); ++m_level) {
        if (m_level == 0)
            LayPath();
        else
            Put(m_things[size_t(m_level) - 1], m_level % 2 ? m_left : m_right);
    }
    const Vec2 middle = (m_left + m_right) * 0.5f, ways[kFamily][2] = {{m_right, middle}, {m_left, m_gate}, {middle, m_left}};
    // One more walks than the house has levels, up to three: level 0 lets out one, level 1 two,
    // and from level 2 on there are three.
    for (; m_family < std::min(room->level + 1, kFamily); ++m_family)
        LetOut(ways[m_family][0], ways[m_family][1]);
}

void ZooYard::LayPath() {
    constexpr int kOnTheGround = 2;
    constexpr float kWide = 0.7f;
    // For a house at (10, 10) the door is at (9.2, 9.2) and this point at (8.2, 8.2), so the last
    // stretch runs diagonally up to the door.
    const Vec2 before = m_door - Vec2(1, 1);
    for (const char* picture : {"world/road_edge", "world/road"}) {
        auto& path = Object::Create("path", &Owner())->Add<Road>();
        path.SetLayer(Layer::zuidiceng);
        // The road is made after its edge, so the child count gives it the higher order and it
        // lies on top.
        path.SetOrder(kOnTheGround + Owner().ChildCount());
        path.Lay({m_gate, (m_gate + before) * 0.5f, before, m_door}, kWide, picture);
    }
}

void ZooYard::Put(const std::string& thing, Vec2 place) {
    constexpr int kOnThePath = 6;
    constexpr float kTwoCells = 196;
    Object* lies = Object::Create(thing, &Owner());
    lies->SetPivot({0.5f, 0.336f});  // its ground lies low in the picture
    lies->SetPosition(Road::ToWorld(place));
    auto& picture = lies->Add<Sprite>();
    picture.SetPicture("zoo/" + thing);
    picture.SetHeight(kTwoCells);
    picture.SetLayer(Layer::zuidiceng);
    picture.SetOrder(kOnThePath);
}

void ZooYard::LetOut(Vec2 from, Vec2 to) {
    constexpr float kHeight = 60;
    auto write = [](Vec2 place) { return ToText(place.x) + "," + ToText(place.y); };
    auto& walks = Object::Create("family", &Owner())->Add<Stroller>();
    walks.figure = "zoo_" + m_animal;
    // Two points as x,y pairs with a space between them.
    walks.way = write(from) + " " + write(to);
    walks.height = kHeight;
    walks.land = 1;
}
