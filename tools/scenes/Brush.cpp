/*
 * Paints shapes and colour runs onto a raster, pixel by pixel. A Shading works out its colours
 * once, in a table, and is then asked for the colour at each pixel's middle. Filled shapes and
 * lines both become a mask of shares between 0 and 1, which Lay mixes into the picture, while
 * Cover skips the mask and blends over the whole picture.
 */
#include "Brush.h"

#include <numbers>

Shading::Shading(Vec2 from, Vec2 to, float radius, const std::vector<Stop>& stops) : m_from(from), m_radius(radius) {
    const Vec2 way = to - from;
    // Dividing by the squared length makes the dot product in At run from 0 at the start to 1 at
    // the end: for a way of (100, 0) this is (0.01, 0), and a point 25 along gives 0.25. The lower
    // bound avoids dividing by zero when both ends are the same.
    m_way = way / std::max(way.x * way.x + way.y * way.y, 1e-6f);
    // next only moves forward, so the stops must be sorted by at, and there must be at least one.
    // For stops at 0, 0.5 and 1, the place 0.75 lies between the last two and mixes them half and
    // half.
    size_t next = 0;
    for (int i = 0; i < steps; i++) {
        const float at = float(i) / (steps - 1);
        while (next < stops.size() && stops[next].at < at) next++;
        const Stop& before = stops[next > 0 ? next - 1 : 0];
        const Stop& after = stops[std::min(next, stops.size() - 1)];
        const float gap = after.at - before.at;
        // The gap is 0 before the first stop and after the last, where both neighbours are the
        // same stop and its colour simply goes on. Two stops at the same place give a hard edge.
        m_colors[size_t(i)] = Mix(before.color, after.color, gap > 0 ? (at - before.at) / gap : 0);
    }
}

std::vector<Shading::Stop> Shading::Spread(const std::vector<Color>& colors) {
    std::vector<Stop> stops;
    // The size before the push is the colour's index, so three colours land at 0, 0.5 and 1. Needs
    // at least two colours, as the divisor is one less than their number.
    for (const Color& color : colors) stops.push_back({float(stops.size()) / float(colors.size() - 1), color});
    return stops;
}

Color Lit(Color color, float by) {
    // The end colour takes over the alpha, so only the brightness changes. A by of -0.25 goes a
    // quarter of the way to black.
    const Color end = by > 0 ? Color{1, 1, 1, color.a} : Color{0, 0, 0, color.a};
    return Mix(color, end, std::abs(by));
}

static float Blend(float under, float over, Blending blending) {
    switch (blending) {
        case Blending::Multiply: return under * over;
        case Blending::Screen: return under + over - under * over;
        case Blending::SoftLight: {
            // An over of 0.5 changes nothing, and 0 gives under squared.
            if (over <= 0.5f) return under - (1 - 2 * over) * under * (1 - under);
            // The two curves meet at 0.25, where both give 0.5, so there is no visible step
            // between them.
            const float lit = under <= 0.25f ? ((16 * under - 12) * under + 4) * under : std::sqrt(under);
            return under + (2 * over - 1) * (lit - under);
        }
        default: return over;
    }
}

void Brush::Cover(const Shading& shading, Blending blending, float alpha) {
    for (int y = 0; y < m_onto.h; y++)
        for (int x = 0; x < m_onto.w; x++) {
            const Color& over = shading.At(float(x) + 0.5f, float(y) + 0.5f);
            Color& under = m_onto.At(x, y);
            const float part = over.a * alpha;
            if (part <= 0) continue;
            // The blended colour is opaque and part alone decides how much of it shows, so an
            // opaque picture stays opaque.
            under = Mix(under, {Blend(under.r, over.r, blending), Blend(under.g, over.g, blending),
                                Blend(under.b, over.b, blending), 1}, part);
        }
}

void Brush::Lay(const CoverMask& mask, const Shading& shading) {
    const float* share = mask.shares.data();
    // Nothing is clipped here, so the mask must already lie within the picture. share moves on in
    // the loop header, which keeps it in step with x even when a pixel is skipped.
    for (int y = mask.y; y < mask.y + mask.h; y++)
        for (int x = mask.x; x < mask.x + mask.w; x++, share++) {
            if (*share <= 0) continue;
            const Color& over = shading.At(float(x) + 0.5f, float(y) + 0.5f);
            Color& under = m_onto.At(x, y);
            under = Mix(under, WithAlpha(over, 1), over.a * *share);
        }
}

void Brush::Fill(const Silhouette& shape, const Shading& shading) { Lay(shape.Fill(m_onto.w, m_onto.h), shading); }

Silhouette Rounded(float x, float y, float w, float h, float rounding) {
    // Limited to half of each side so that opposite corners can't overlap: a 10 by 4 box with
    // rounding 5 gets 2. k is the control points' distance from the corner, which brings each
    // curve close to a quarter circle.
    const float r = std::min({rounding, w / 2, h / 2}), k = r * 0.448f;
    Silhouette box;
    box.Move({x + r, y}).Line({x + w - r, y}).Curve({x + w - k, y}, {x + w, y + k}, {x + w, y + r});
    box.Line({x + w, y + h - r}).Curve({x + w, y + h - k}, {x + w - k, y + h}, {x + w - r, y + h});
    box.Line({x + r, y + h}).Curve({x + k, y + h}, {x, y + h - k}, {x, y + h - r});
    box.Line({x, y + r}).Curve({x, y + k}, {x + k, y}, {x + r, y});
    return box;
}

void Brush::Box(float x, float y, float w, float h, const Shading& shading, float rounding) {
    Fill(Rounded(x, y, w, h, rounding), shading);
}

void Brush::Oval(Vec2 middle, float across, float up, const Shading& shading, float turn) {
    // Larger ovals get more corners to look smooth: a radius of 4 gets the least, 10, a radius of
    // 40 gets 60, and from 60 on it stays at 90.
    const int corners = std::clamp(int(std::max(across, up) * 1.5f), 10, 90);
    const float c = std::cos(turn), s = std::sin(turn);
    Silhouette oval;
    for (int i = 0; i < corners; i++) {
        const float angle = float(i) / float(corners) * 2 * std::numbers::pi_v<float>;
        const float x = std::cos(angle) * across, y = std::sin(angle) * up;
        const Vec2 corner = middle + Vec2(x * c - y * s, x * s + y * c);
        i == 0 ? oval.Move(corner) : oval.Line(corner);
    }
    Fill(oval, shading);
}

// Each piece of the line is a box with round ends; where two of them meet, the larger share counts.
void Brush::Line(const Silhouette& path, float width, const Shading& shading) {
    const float reach = width / 2 + 1;
    for (const std::vector<Vec2>& points : path.Outlines()) {
        Vec2 least = points[0], most = points[0];
        for (Vec2 p : points) {
            least = {std::min(least.x, p.x), std::min(least.y, p.y)};
            most = {std::max(most.x, p.x), std::max(most.y, p.y)};
        }
        CoverMask mask;
        mask.x = std::max(0, int(least.x - reach)), mask.y = std::max(0, int(least.y - reach));
        mask.w = std::min(m_onto.w, int(most.x + reach) + 1) - mask.x;
        mask.h = std::min(m_onto.h, int(most.y + reach) + 1) - mask.y;
        // The outline lies wholly outside the picture. A negative size must not reach the resize
        // below, where it would turn into a huge number.
        if (mask.w <= 0 || mask.h <= 0) continue;
        mask.shares.resize(size_t(mask.w) * size_t(mask.h));
        for (size_t i = 1; i < points.size(); i++) {
            const Vec2 from = points[i - 1], way = points[i] - from;
            // Keeps a piece of no length from dividing by zero; it comes out as a round dot.
            const float square = std::max(way.x * way.x + way.y * way.y, 1e-6f);
            const int top = std::max(mask.y, int(std::min(from.y, from.y + way.y) - reach));
            const int bottom = std::min(mask.y + mask.h, int(std::max(from.y, from.y + way.y) + reach) + 1);
            const int left = std::max(mask.x, int(std::min(from.x, from.x + way.x) - reach));
            const int right = std::min(mask.x + mask.w, int(std::max(from.x, from.x + way.x) + reach) + 1);
            for (int y = top; y < bottom; y++)
                for (int x = left; x < right; x++) {
                    const Vec2 p = Vec2(float(x) + 0.5f, float(y) + 0.5f) - from;
                    // The nearest place on the piece, from 0 to 1. Clamping it to the ends is what
                    // makes them round.
                    const float part = std::clamp((p.x * way.x + p.y * way.y) / square, 0.f, 1.f);
                    // The edge fades over one pixel: at width 4 the share is 1 up to a distance of
                    // 1.5, 0.5 at 2 and 0 from 2.5 on.
                    const float inside = width / 2 + 0.5f - (p - way * part).Length();
                    float& share = mask.shares[size_t(y - mask.y) * size_t(mask.w) + size_t(x - mask.x)];
                    share = std::max(share, std::clamp(inside, 0.f, 1.f));
                }
        }
        // Laid once per outline, so a half-transparent line doesn't get denser where its own
        // pieces overlap. Separate outlines that cross do add up.
        Lay(mask, shading);
    }
}
