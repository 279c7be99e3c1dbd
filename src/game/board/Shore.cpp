/*
 * Builds the convex outline of a set of places and finds the point nearest to a wish within a
 * shrunken copy of it. The constructor stores the corners with the centre and half size of their
 * rectangle. Closest pulls the corners towards that centre, the more the larger the window is, and
 * then measures. Without places, a wish comes back unchanged.
 */
#include "game/board/Shore.h"

#include <algorithm>
#include <tuple>

static float Cross(Vec2 a, Vec2 b) { return a.x * b.y - a.y * b.x; }
static float Dot(Vec2 a, Vec2 b) { return a.x * b.x + a.y * b.y; }

// Along the lower side to the right, and back along the upper one.
Shore::Shore(std::vector<Vec2> places, float foot) : m_foot(foot) {
    std::ranges::sort(places, {}, [](Vec2 place) { return std::tuple(place.x, place.y); });
    places.erase(std::ranges::unique(places).begin(), places.end());
    for (int side = 0; side < 2; ++side) {
        size_t begin = m_corners.size();
        for (Vec2 place : places) {
            // A right turn, or none, drops the middle corner: for (0,0), (1,1), (2,0) the cross
            // product is -2, so (1,1) leaves the lower side.
            while (m_corners.size() > begin + 1
                   && Cross(m_corners.back() - m_corners.end()[-2], place - m_corners.back()) <= 0)
                m_corners.pop_back();
            m_corners.push_back(place);
        }
        if (m_corners.size() > 1)
            m_corners.pop_back();  // the other side begins there
        std::ranges::reverse(places);
    }
    if (m_corners.empty())
        return;
    auto [left, right] = std::ranges::minmax(m_corners, {}, &Vec2::x);
    auto [low, high] = std::ranges::minmax(m_corners, {}, &Vec2::y);
    m_centre = Vec2(left.x + right.x, low.y + high.y) / 2;
    m_half = Vec2(right.x - left.x, high.y - low.y) / 2;
}

// As much of the way to a side as leaves the land's edge where buttons don't cover it.
static float Part(float half, float window) {
    constexpr float kEdge = 0.55f, kLeast = 0.02f;
    // With half 10, a window of 4 gives 0.78, and one of 18 or more gives 0.02.
    return half > 0 ? std::clamp(1 - window * kEdge / half, kLeast, 1.f) : 1;
}

Vec2 Shore::Closest(Vec2 wish, Vec2 window, Vec2 weight) const {
    if (m_corners.empty())
        return wish;
    Vec2 part{Part(m_half.x, window.x), Part(m_half.y, window.y)};
    auto corner = [&](size_t i) { return m_centre + (m_corners[i % m_corners.size()] - m_centre) * part; };
    bool isInside = m_corners.size() > 2;
    Vec2 nearest = corner(0);
    for (size_t i = 0; i < m_corners.size(); ++i) {
        Vec2 from = corner(i), side = corner(i + 1) - from;
        // The corners run counterclockwise, so a wish inside lies to the left of each side.
        isInside &= Cross(side, wish - from) >= 0;
        const Vec2 way = side * weight;
        // With a single corner the side has no length, and the lower bound prevents a division by
        // zero.
        const float along = std::clamp(Dot((wish - from) * weight, way) / std::max(1e-6f, Dot(way, way)), 0.f, 1.f);
        if (Vec2 place = from + side * along; ((place - wish) * weight).Length() < ((nearest - wish) * weight).Length())
            nearest = place;
    }
    return isInside ? wish : nearest;
}
