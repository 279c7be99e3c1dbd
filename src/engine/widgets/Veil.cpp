/*
 * Covers its object's box with a sheet that leaves out one or two holes, each with a soft edge
 * and, if wanted, a dashed rim. Hit tests, and the edges of holes that aren't circles, rest on one
 * distance function. A glide sets the new hole at once and only lets the drawn one lag behind, by
 * a difference that shrinks to nothing, so hit tests already go by the target.
 */
#include "engine/widgets/Veil.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/draw/Painter.h"
#include "engine/input/Fingers.h"

COMPONENT(Veil, Visual);
SETTINGS(Veil, throughHole, rim);

constexpr int kPoints = 64;

void Veil::SetHole(std::optional<Hole> first, std::optional<Hole> second) {
    if (first == m_first && second == m_second)
        return;
    m_first = first;
    m_second = second;
    Repaint();
}

void Veil::OnClick(const Touch& touch) {
    if (!HasLain(touch))
        TapDark();
}

Veil::Hole Veil::Seen() const {
    Hole hole = *m_first;
    hole.centre = hole.centre + m_away;
    hole.size = hole.size + m_larger;
    return hole;
}

void Veil::GlideTo(const Hole& hole) {
    constexpr float kSeconds = 0.2f;
    constexpr const char* kGlide = "glide";
    // Taken before SetHole, while the old hole and its lag still stand, so that a glide
    // interrupted halfway goes on from where it is seen. Without an old hole nothing moves.
    const Hole before = m_first ? Seen() : hole;
    SetHole(hole);
    Tweens::KillId(kGlide, &Owner());
    auto show = [this, away = before.centre - hole.centre, larger = before.size - hole.size](float part) {
        m_away = away * part;
        m_larger = larger * part;
        Repaint();
    };
    // Puts the drawn hole back at the old place at once. From x 100 to 300 the lag is -200, and
    // when part has come down to 0.5 the hole is drawn at 200.
    show(1);
    NumberTo(&Owner(), 1, 0, kSeconds, show).SetEase(Ease::OutSine).SetId(kGlide, &Owner());
}

// Below 0 inside the hole, above 0 outside, in units from its edge (a good guess for ellipses).
static float Distance(const Veil::Hole& hole, Vec2 place) {
    Vec2 half = hole.size / 2, from = place - hole.centre;
    if (hole.shape == Veil::Shape::Circle) {
        float part = std::hypot(from.x / half.x, from.y / half.y);
        return (part - 1) * std::min(half.x, half.y);
    }
    // For a hole of 100 by 60 with corner 10, a place 60 to the right of the centre gives (20,
    // -20), and so 20 + 0 - 10 = 10 units outside.
    Vec2 out{std::abs(from.x) - half.x + hole.corner, std::abs(from.y) - half.y + hole.corner};
    return Vec2(std::max(out.x, 0.f), std::max(out.y, 0.f)).Length() + std::min(std::max(out.x, out.y), 0.f) - hole.corner;
}

bool Veil::InHole(Vec3 world) const {
    Vec2 place = Owner().ToLocal(world);
    return (m_first && Distance(*m_first, place) < 0) || (m_second && Distance(*m_second, place) < 0);
}

// Where the hole's edge lies in a direction.
static Vec2 Edge(const Veil::Hole& hole, float turn, float wider) {
    Vec2 way{std::cos(turn), std::sin(turn)};
    if (hole.shape == Veil::Shape::Circle)
        return hole.centre + way * (hole.size / 2 + Vec2(wider, wider));
    // Distance grows on the way out from the centre, so halving closes in on the edge; 14 halvings
    // of a diagonal of 200 leave about 0.01 units.
    float low = 0, high = hole.size.Length();
    for (int i = 0; i < 14; ++i) {
        float middle = (low + high) / 2;
        (Distance(hole, hole.centre + way * middle) < wider ? low : high) = middle;
    }
    return hole.centre + way * low;
}

// A ring of quads from the hole's soft edge to the rectangle's, cut along the line between two holes.
static void PaintAround(Painter& painter, const Veil::Hole& hole, Rect room) {
    constexpr float kSoft = 6;
    Color shade, clear = Color(255, 255, 255, 0);
    auto outer = [&](float turn) {
        Vec2 way{std::cos(turn), std::sin(turn)};
        float x = way.x > 0 ? room.x + room.w - hole.centre.x : room.x - hole.centre.x;
        float y = way.y > 0 ? room.y + room.h - hole.centre.y : room.y - hole.centre.y;
        // The side that is met first ends the way; one nearly parallel to it gets a huge number
        // instead of a division by almost zero.
        float reach = std::min(std::abs(way.x) > 1e-5f ? x / way.x : 1e9f, std::abs(way.y) > 1e-5f ? y / way.y : 1e9f);
        return hole.centre + way * std::max(reach, 0.f);
    };
    // The rectangle's corners must be hit exactly.
    std::vector<float> turns;
    for (int i = 0; i < kPoints; ++i)
        turns.push_back(float(i) * 6.2831853f / kPoints - 3.14159265f);
    for (Vec2 corner : {Vec2(room.x, room.y), Vec2(room.x, room.y + room.h), Vec2(room.x + room.w, room.y + room.h), Vec2(room.x + room.w, room.y)})
        turns.push_back(std::atan2(corner.y - hole.centre.y, corner.x - hole.centre.x));
    // The corners' angles lie between -pi and pi like the even steps, so sorting makes one ring of
    // them. The last slice closes it with the first angle plus a full turn.
    std::sort(turns.begin(), turns.end());
    for (size_t i = 0; i < turns.size(); ++i) {
        float a = turns[i], b = i + 1 < turns.size() ? turns[i + 1] : turns[0] + 6.2831853f;
        Vec2 innerA = Edge(hole, a, 0), innerB = Edge(hole, b, 0), softA = Edge(hole, a, kSoft), softB = Edge(hole, b, kSoft);
        painter.Put({{innerA, softA, softB, innerB}, {}, {clear, shade, shade, clear}});
        painter.Put({{softA, outer(a), outer(b), softB}, {}, {shade, shade, shade, shade}});
    }
}

// Dashes of one length all around, whatever the hole's shape.
static void PaintRim(Painter& painter, const Veil::Hole& hole) {
    constexpr float kDash = 15, kEvery = 25, kWidth = 4;
    constexpr int kSteps = kPoints * 4;
    Vec2 points[kSteps + 1];
    float length = 0;
    for (int i = 0; i <= kSteps; ++i) {
        points[i] = Edge(hole, float(i) * 6.2831853f / kSteps, 3);
        length += i > 0 ? (points[i] - points[i - 1]).Length() : 0;
    }
    // A whole number of dashes closes the ring without a seam: a length of 610 gives 24 of them,
    // one every 25.4 units.
    float every = length / std::max(1.f, std::round(length / kEvery));
    float at = 0;
    for (int i = 0; i < kSteps; ++i) {
        Vec2 way = points[i + 1] - points[i];
        float step = way.Length();
        for (float from = at, end = at + step; from < end;) {
            // The small addition keeps a `from` that stands exactly on a dash's start from being
            // rounded into the dash before, which would set it to the same value again without
            // end. With 25 from start to start, a step from 0 to 40 gets lines from 0 to 15 and
            // from 25 to 40.
            float dash = std::floor(from / every + 1e-4f) * every;
            float to = std::min(end, dash + kDash);
            if (to > from)
                painter.Line(points[i] + way * ((from - at) / step), points[i] + way * ((to - at) / step), kWidth,
                             Color(0xFF, 0xE9, 0xA8));
            from = to < end ? dash + every : end;
        }
        at += step;
    }
}

void Veil::Paint(Painter& painter) {
    Rect box = Owner().Box();
    if (!m_first)
        return painter.Fill(box, Color());
    const Hole first = Seen();
    if (!m_second) {
        PaintAround(painter, first, box);
    } else {
        // Each hole gets its side of the sheet, divided in the wider gap between them.
        Veil::Hole a = first, b = *m_second;
        Vec2 gap{std::abs(a.centre.x - b.centre.x) - (a.size.x + b.size.x) / 2,
                 std::abs(a.centre.y - b.centre.y) - (a.size.y + b.size.y) / 2};
        if (gap.x >= gap.y) {
            if (a.centre.x > b.centre.x)
                std::swap(a, b);
            // Halfway between the facing edges: holes at 100, 80 wide, and at 300, 40 wide, have
            // them at 140 and 280, so the cut is at 210.
            float cut = (a.centre.x + a.size.x / 2 + b.centre.x - b.size.x / 2) / 2;
            PaintAround(painter, a, {box.x, box.y, cut - box.x, box.h});
            PaintAround(painter, b, {cut, box.y, box.x + box.w - cut, box.h});
        } else {
            if (a.centre.y > b.centre.y)
                std::swap(a, b);
            float cut = (a.centre.y + a.size.y / 2 + b.centre.y - b.size.y / 2) / 2;
            PaintAround(painter, a, {box.x, box.y, box.w, cut - box.y});
            PaintAround(painter, b, {box.x, cut, box.w, box.y + box.h - cut});
        }
    }
    if (!rim)
        return;
    // The rims come last, to lie over the sheet, and with the default tint; the old one is put
    // back for what is painted next.
    Color tint = std::exchange(painter.tint, Color());
    PaintRim(painter, first);
    if (m_second)
        PaintRim(painter, *m_second);
    painter.tint = tint;
}
