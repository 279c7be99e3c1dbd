/*
 * Lays a picture along a smooth curve through given places. The element reads the places from text
 * and adds two roads, the edge and the surface. Lay turns the places into evenly spaced points,
 * which Reach measures and Paint joins with quads. The points stay in cells until they are drawn,
 * and ToWorld then projects them.
 */
#include "engine/world/Road.h"

#include <cmath>

#include "engine/core/Elements.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Painter.h"
#include "engine/draw/SeasonLook.h"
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
    // Taking the same from x and y moves a place straight down on the screen: x - y stays, x + y
    // shrinks by twice the drop.
    for (Vec2& place : lower)
        place -= Vec2(1, 1) * given.Number("drop");
    float width = given.Number("width", 1);
    for (bool edge : {true, false}) {
        Road& road = object.Add<Road>();
        road.SetLayer(Layer::zuidiceng);
        // With order 0 the edge gets 2 and the road itself 3.
        road.SetOrder(kOnTheGround + given.Whole("order") + !edge);
        road.Lay(edge ? lower : places, width, edge ? picture + "_edge" : picture);
    }
}
static const bool s_element = Elements::Add("road", Build);

// Between b and c, on a curve that comes from a and goes on to d.
static Vec2 Bend(Vec2 a, Vec2 b, Vec2 c, Vec2 d, float t) {
    // A Catmull-Rom curve: t = 0 gives b and t = 1 gives c. Neighbouring pieces share their
    // direction where they meet, so the road has no kink there.
    return (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) * 0.5f;
}

// In even steps, of which so many make one length of the picture.
constexpr int kStepsOfAPiece = 4;
constexpr float kLength = 2;  // of the picture, in its widths

void Road::Lay(const std::vector<Vec2>& places, float width, const std::string& picture) {
    constexpr int kFine = 12;
    m_width = width;
    m_picture = picture;
    m_way.clear();
    std::vector<Vec2> curve;
    std::vector<float> gone;  // until each of its points
    for (size_t i = 1; i < places.size(); ++i) {
        Vec2 from = places[i - 1], to = places[i];
        // The first and last piece lack a neighbour, so one is made by mirroring: from 0 to 2 the
        // place before is -2.
        Vec2 before = i > 1 ? places[i - 2] : from * 2 - to, after = i + 1 < places.size() ? places[i + 1] : to * 2 - from;
        for (int part = 0; part <= kFine; ++part) {
            Vec2 point = Bend(before, from, to, after, float(part) / kFine);
            float away = curve.empty() ? 0 : (point - curve.back()).Length();
            // Each piece starts where the last one ended. Skipping points without distance also
            // keeps the division by the segment's length below from being one by zero.
            if (!curve.empty() && away == 0)
                continue;
            gone.push_back(gone.empty() ? 0 : gone.back() + away);
            curve.push_back(point);
        }
    }
    // A step is about half a width, rounded so that a whole number fits. A curve 6 cells long with
    // width 0.8 gets 6 / 0.4 = 15 steps.
    int steps = curve.size() < 2 ? 0 : std::max(1, int(std::lround(gone.back() / (width * kLength / kStepsOfAPiece))));
    for (int step = 0, at = 1; step <= steps && steps > 0; ++step) {
        float here = gone.back() * float(step) / float(steps);
        // Both lengths only grow, so the search goes on from where it stood. The bound keeps it on
        // the last segment should rounding put the end beyond it.
        while (gone[size_t(at)] < here && size_t(at) + 1 < curve.size())
            ++at;
        Vec2 from = curve[size_t(at) - 1], to = curve[size_t(at)];
        m_way.push_back(from + (to - from) * ((here - gone[size_t(at) - 1]) / (to - from).Length()));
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
    // The points run along the middle of the road, so room is added for its sides.
    return Rect{low.x, low.y, high.x - low.x, high.y - low.y}.Grown(m_width * Grid::width, m_width * Grid::height);
}

void Road::Paint(Painter& painter) {
    const Picture* picture = SeasonLook::Find(m_picture, painter.shade);
    if (!picture || m_way.size() < 2)
        return;
    const TexturePlace& place = picture->Place(painter.pixels * m_width * Grid::width / picture->size.y);
    // How far the drawn part reaches above and below the middle, as shares of the picture's
    // height, since empty borders are trimmed off.
    float top = 0.5f - picture->trimTop / picture->size.y, bottom = top - picture->drawn.y / picture->size.y;
    // Half a pixel stays free at both ends, so that a neighbour on the texture doesn't shine in.
    float step = (place.u1 - place.u0 - 1) / kStepsOfAPiece;
    auto corner = [&](size_t at, float across) {
        // The direction runs from the point before to the point after, or from the point itself at
        // an end. Neighbouring quads compute the same corners from it and so join without gaps.
        // The sideways turn happens in cells, before the projection, so that the width is
        // foreshortened like the ground.
        Vec2 way = m_way[std::min(at + 1, m_way.size() - 1)] - m_way[at > 0 ? at - 1 : 0];
        return ToWorld(m_way[at] + Vec2(-way.y, way.x) * (m_width * across / way.Length()));
    };
    for (size_t i = 1; i < m_way.size(); ++i) {
        // After four steps the picture begins again from its left side.
        float u0 = place.u0 + 0.5f + step * float((i - 1) % kStepsOfAPiece), u1 = u0 + step;
        painter.Put({{corner(i - 1, bottom), corner(i - 1, top), corner(i, top), corner(i, bottom)},
                     {{u0, place.v1}, {u0, place.v0}, {u1, place.v0}, {u1, place.v1}},
                     {{}, {}, {}, {}},
                     place.texture});
    }
}
