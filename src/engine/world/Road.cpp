#include "engine/world/Road.h"

#include <cmath>

#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Painter.h"
#include "engine/world/Grid.h"

COMPONENT(Road, Visual);

std::vector<Vec2> Road::Places(const std::string& way) {
    std::vector<Vec2> places;
    for (const std::string& place : Split(way, ' '))
        if (std::vector<std::string> cell = Split(place, ','); cell.size() == 2)
            places.push_back({float(ToDouble(cell[0])), float(ToDouble(cell[1]))});
    return places;
}

Vec2 Road::ToWorld(Vec2 place) { return {(place.x - place.y) * Grid::width / 2, (place.x + place.y) * Grid::height / 2}; }

static void Build(Object& object, const Attributes& given) {
    constexpr int kOnTheGround = 2;
    std::string picture = given.Text("picture", "world/road");
    std::vector<Vec2> places = Road::Places(given.Text("way")), lower = places;
    for (Vec2& place : lower)
        place -= Vec2(1, 1) * given.Number("drop");
    float width = given.Number("width", 1);
    for (bool edge : {true, false}) {
        Road& road = object.Add<Road>();
        road.SetLayer(Layer::zuidiceng);
        road.SetOrder(kOnTheGround + given.Whole("order") + !edge);
        road.Lay(edge ? lower : places, width, edge ? picture + "_edge" : picture);
    }
}
static const bool s_element = Layouts::AddElement("road", Build);

// Between b and c, on a curve that comes from a and goes on to d.
static Vec2 Bend(Vec2 a, Vec2 b, Vec2 c, Vec2 d, float t) {
    return (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) * 0.5f;
}

void Road::Lay(const std::vector<Vec2>& places, float width, const std::string& picture) {
    constexpr float kStep = 0.45f;
    m_width = width;
    m_picture = picture;
    m_way.clear();
    for (size_t i = 1; i < places.size(); ++i) {
        Vec2 from = places[i - 1], to = places[i];
        Vec2 before = i > 1 ? places[i - 2] : from * 2 - to, after = i + 1 < places.size() ? places[i + 1] : to * 2 - from;
        int steps = std::max(1, int((to - from).Length() / kStep));
        for (int step = i > 1; step <= steps; ++step)
            m_way.push_back(Bend(before, from, to, after, float(step) / float(steps)));
    }
    Repaint();
}

Rect Road::Reach() const {
    Vec2 low{INFINITY, INFINITY}, high{-INFINITY, -INFINITY};
    for (Vec2 place : m_way) {
        Vec2 at = ToWorld(place);
        low = {std::min(low.x, at.x), std::min(low.y, at.y)};
        high = {std::max(high.x, at.x), std::max(high.y, at.y)};
    }
    return Rect{low.x, low.y, high.x - low.x, high.y - low.y}.Grown(m_width * Grid::width, m_width * Grid::height);
}

void Road::Paint(Painter& painter) {
    const Picture* picture = Pictures::Find(m_picture, painter.shade);
    if (!picture || m_way.size() < 2)
        return;
    const TexturePlace& place = picture->Place(painter.pixels * m_width * Grid::width / picture->size.y);
    float length = m_width * picture->size.x / picture->size.y;  // of one piece, in cells
    float top = 0.5f - picture->trimTop / picture->size.y, bottom = top - picture->drawn.y / picture->size.y;
    auto side = [&](size_t at) {
        Vec2 way = m_way[std::min(at + 1, m_way.size() - 1)] - m_way[at > 0 ? at - 1 : 0];
        return Vec2(-way.y, way.x) * (m_width / way.Length());
    };
    // Half a pixel stays free at both ends, so that a neighbour on the texture doesn't shine in.
    auto along = [&](float part) { return place.u0 + 0.5f + (place.u1 - place.u0 - 1) * part; };
    float gone = 0;
    for (size_t i = 1; i < m_way.size(); ++i) {
        Vec2 from = m_way[i - 1], to = m_way[i], left = side(i - 1), right = side(i);
        float begin = gone / length, end = begin + (to - from).Length() / length;
        // Where one piece of the picture ends amid a step, the next begins.
        for (float a = begin; a < end - 1e-4f;) {
            float b = std::min(end, std::floor(a + 1e-4f) + 1), first = (a - begin) / (end - begin), last = (b - begin) / (end - begin);
            auto corner = [&](float part, float across) { return ToWorld(from + (to - from) * part + (left + (right - left) * part) * across); };
            float u0 = along(std::max(0.f, a - std::floor(a + 1e-4f))), u1 = along(b - std::floor(a + 1e-4f));
            painter.Put({{corner(first, bottom), corner(first, top), corner(last, top), corner(last, bottom)},
                         {{u0, place.v1}, {u0, place.v0}, {u1, place.v0}, {u1, place.v1}},
                         {{}, {}, {}, {}},
                         place.texture});
            a = b;
        }
        gone += (to - from).Length();
    }
}
