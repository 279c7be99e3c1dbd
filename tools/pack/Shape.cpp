/*
 * Describes shapes as functions that give a point's distance from the edge: negative inside, zero
 * on the edge, positive outside. The basic shapes compute it, and the others wrap shapes they are
 * given, changing either the point before asking or the distance after. Nothing is drawn here, and
 * a wrapped shape is asked anew for each point.
 */
#include "Shape.h"

#include <algorithm>
#include <cmath>
#include <numbers>

static constexpr float radian = std::numbers::pi_v<float> / 180;

Shape RoundBox(Box box, float radius) {
    const Point centre{(box.left + box.right) / 2, (box.top + box.bottom) / 2};
    const float halfX = (box.right - box.left) / 2, halfY = (box.bottom - box.top) / 2;
    // A radius larger than half the shorter side would turn the inner box inside out.
    radius = std::min({radius, halfX, halfY});
    return [=](Point p) {
        // Measures from a box smaller by the radius. For a box from 0 to 10 with radius 2, the
        // point (12, 5) gives x = 4 and y = -3, so 4 - 2 = 2 outside.
        const float x = std::abs(p.x - centre.x) - halfX + radius, y = std::abs(p.y - centre.y) - halfY + radius;
        return std::hypot(std::max(x, 0.f), std::max(y, 0.f)) + std::min(std::max(x, y), 0.f) - radius;
    };
}

Shape Disc(Point centre, float radius) {
    return [=](Point p) { return std::hypot(p.x - centre.x, p.y - centre.y) - radius; };
}

Shape Oval(Point centre, float radiusX, float radiusY) {
    return [=](Point p) {
        const float x = (p.x - centre.x) / radiusX, y = (p.y - centre.y) / radiusY, length = std::hypot(x, y);
        const float slope = std::hypot(x / radiusX, y / radiusY);
        // The scaled distance divided by its slope: right at the edge, an estimate farther off. In
        // the centre the slope is 0, so the shorter radius is given instead.
        return slope > 0 ? (length - 1) * length / slope : -std::min(radiusX, radiusY);
    };
}

Shape Stroke(Point from, Point to, float width) {
    const Point way{to.x - from.x, to.y - from.y};
    // The lower limit prevents division by zero when both ends coincide; the stroke is then a
    // disc.
    const float square = std::max(way.x * way.x + way.y * way.y, 1e-6f);
    return [=](Point p) {
        // The nearest place along the line, held between its ends, which makes the ends round.
        const float part = std::clamp(((p.x - from.x) * way.x + (p.y - from.y) * way.y) / square, 0.f, 1.f);
        return std::hypot(p.x - from.x - part * way.x, p.y - from.y - part * way.y) - width / 2;
    };
}

Shape Polygon(std::vector<Point> corners, float rounding) {
    return [corners = std::move(corners), rounding](Point p) {
        float nearest = 1e9f;
        bool inside = false;
        // `before` starts at the last corner, so the outline closes by itself.
        for (size_t i = 0, before = corners.size() - 1; i < corners.size(); before = i++) {
            const Point a = corners[before], b = corners[i];
            nearest = std::min(nearest, Stroke(a, b, 0)(p));
            // Counts the edges to the right of the point; an odd number means inside. Level edges
            // fail the first test, so the division never meets zero, and a corner shared by two
            // edges isn't counted twice.
            if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x) inside = !inside;
        }
        return (inside ? -nearest : nearest) - rounding;
    };
}

Shape Star(Point centre, int points, float outer, float inner, float rounding) {
    std::vector<Point> corners;
    for (int i = 0; i < points * 2; i++) {
        // Outer and inner corners alternate, starting straight up: five points make steps of 36
        // degrees.
        const float angle = float(i) / float(points) * 180 * radian, radius = i % 2 ? inner : outer;
        corners.push_back({centre.x + std::sin(angle) * radius, centre.y - std::cos(angle) * radius});
    }
    return Polygon(std::move(corners), rounding);
}

Shape Grown(Shape shape, float by) {
    return [=](Point p) { return shape(p) - by; };
}

Shape Moved(Shape shape, float x, float y) {
    return [=](Point p) { return shape({p.x - x, p.y - y}); };
}

Shape Turned(Shape shape, Point around, float degrees) {
    const float c = std::cos(degrees * radian), s = std::sin(degrees * radian);
    return [=](Point p) {
        // The point is turned back instead of the shape, which turns the shape clockwise where y
        // runs down.
        const float x = p.x - around.x, y = p.y - around.y;
        return shape({around.x + x * c + y * s, around.y + y * c - x * s});
    };
}

Shape Outline(Shape shape, float width) {
    // The band reaches `width` to both sides of the edge, so it is twice as wide in all.
    return [=](Point p) { return std::abs(shape(p)) - width; };
}

Shape Both(Shape a, Shape b) {
    return [=](Point p) { return std::max(a(p), b(p)); };
}

Shape Either(Shape a, Shape b, float melt) {
    return [=](Point p) {
        const float from = a(p), to = b(p);
        // Where both distances are close, the edge is pushed outward to fill the notch: with melt
        // 4 and both at 1, the result is 1 - 1 = 0. Without melt it is the plain union.
        const float near = melt > 0 ? std::max(melt - std::abs(from - to), 0.f) / melt : 0;
        return std::min(from, to) - near * near * melt / 4;
    };
}

Shape Without(Shape shape, Shape hole) {
    // Negating the hole's distance swaps its inside and outside, so this keeps what is in the
    // shape and out of the hole.
    return [=](Point p) { return std::max(shape(p), -hole(p)); };
}
