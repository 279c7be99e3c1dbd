/*
 * Paints landscapes from a table of named places, in which colours and switches decide what there
 * is to see. FindOutdoors looks up an entry, and DrawOutdoors hands it to a Landscape, which
 * paints from the back to the front, each layer over the feet of the one before. All scattered
 * things come from one Dice with a fixed seed, so a roll added or taken away moves whatever is
 * painted after it. What falls, floats or tints the air is only stored here; DrawWeather lays it
 * over the scene later.
 */
#include "Outdoors.h"

#include <numbers>

using enum Underfoot;

static constexpr uint32_t cloudWhite = 0xFFFFFF;

// The colours choose the path through Landscape::Draw: neither hills nor sea means clouds, and a
// sea with its own horizon has nothing in front of it. Where hills or a beach are painted, both
// ground colours are needed, since 0 is not skipped there.
static const Outdoors places[] = {
    {.name = "meadow", .sky = {0x4FB4F2, 0xDDF5FF}, .sun = 0xFFF6C0, .hills = {0xB9E39A, 0x98D468}, .ground = {0xA9DF54, 0x5DA92F}, .bits = Flowers},
    {.name = "spring", .sky = {0x7CC4F7, 0xFFE9F2}, .sun = 0xFFF6D8, .hills = {0xCFE9B4, 0xAEDD84}, .ground = {0xBCE56C, 0x6DB53D}, .bits = Flowers, .falls = 0xFFC1D8},
    {.name = "evening", .sky = {0x6C6FD0, 0xFFB98A, 0xFFE3A6}, .sun = 0xFFE7A0, .hills = {0xC99BB0, 0xA8A060}, .ground = {0xB4C24E, 0x5B8A35}, .bits = Flowers, .light = 0xFFB070, .deep = 0.16f},
    {.name = "autumn", .sky = {0x7DB8E0, 0xFFF0D0}, .sun = 0xFFF0B8, .hills = {0xE8C27A, 0xDB9A4E}, .ground = {0xD9C25A, 0x9A8A34}, .bits = Leaves, .falls = 0xE8792B},
    {.name = "snow", .sky = {0x7FB8EC, 0xEAF6FF}, .sun = 0xFFFFFF, .hills = {0xDCEBFA, 0xEDF5FD}, .ground = {0xFFFFFF, 0xC4DCF2}, .bits = Snow, .falls = 0xFFFFFF},
    {.name = "snownight", .sky = {0x1D2A66, 0x6A6FB8, 0xC99BC8}, .stars = true, .moon = true, .hills = {0x8F9AD0, 0xB4BFE6}, .ground = {0xE4EAFB, 0x93A7DC}, .bits = Snow, .falls = 0xFFFFFF, .light = 0x5560C0, .deep = 0.2f},
    {.name = "night", .sky = {0x141C52, 0x3F4A9E, 0x8A7AC8}, .stars = true, .moon = true, .hills = {0x3F5A94, 0x3F6F78}, .ground = {0x5E9A62, 0x275048}, .bits = Flowers, .floats = 0xFFF3A0, .light = 0x3A46A8, .deep = 0.34f},
    {.name = "starry", .sky = {0x141C52, 0x3F4A9E, 0x8A7AC8}, .stars = true, .hills = {0x3F5A94, 0x3F6F78}, .ground = {0x5E9A62, 0x275048}, .bits = Flowers, .floats = 0xFFF3A0, .light = 0x3A46A8, .deep = 0.34f},
    {.name = "forest", .sky = {0xBDEBC0, 0xF2FAD0}, .sun = 0xFFFBD0, .hills = {0xA8D98A, 0x83C062}, .trunks = {0x8FBF8A, 0x5F8F5C}, .ground = {0x86C04E, 0x3E7D34}, .bits = Grass, .rays = true},
    {.name = "beach", .sky = {0x3FAFF0, 0xD5F4FF}, .sun = 0xFFF8CC, .sea = {0x2FA7DC, 0x8FE3E6}, .ground = {0xFFEFC2, 0xEFC983}, .bits = Shells},
    {.name = "harbour", .sky = {0x55B6F0, 0xFFF0D8}, .sun = 0xFFF4C0, .sea = {0x2D93D2, 0x6CD3E2}, .planks = {0xD9A468, 0xA9713F}},
    {.name = "quayevening", .sky = {0x5560C0, 0xF7A08E, 0xFFE0A0}, .sun = 0xFFE9B0, .sea = {0x5B74CC, 0xF2A9A6}, .planks = {0xC98F66, 0x8A5A44}, .light = 0xFFB070, .deep = 0.14f},
    {.name = "sea", .sky = {0x4DB3F0, 0xE2F6FF}, .sun = 0xFFF8CC, .horizon = 0.42f, .sea = {0x57BCE8, 0x1C77BE}},
    {.name = "clouds", .sky = {0x5AA9F0, 0xBFE6FF, 0xFFF1E0}, .sun = 0xFFF8D0, .horizon = 0.66f},
    {.name = "village", .sky = {0x5DB8F0, 0xFFF2DC}, .sun = 0xFFF4C0, .hills = {0xBFE39E, 0x9FD46E}, .ground = {0xEBCF9E, 0xC59A66}, .bits = Cobbles},
    {.name = "villagenight", .sky = {0x1B2560, 0x5A5CB0, 0xD08FB0}, .stars = true, .moon = true, .hills = {0x4A5A9A, 0x4A6F80}, .ground = {0xB99CA8, 0x6F5F8C}, .bits = Cobbles, .light = 0x4650B0, .deep = 0.26f},
    {.name = "garden", .sky = {0x5DB8F0, 0xEAF8FF}, .sun = 0xFFF6C8, .hills = {0xBFE6A0, 0x9AD46C}, .ground = {0xC98F5A, 0x8A5632}, .bits = Furrows},
};

// The pointer leads into the table above and stays valid for the whole run. An unknown name gives
// nullptr, by which the callers tell outdoor places from others.
const Outdoors* FindOutdoors(std::string_view name) {
    for (const Outdoors& place : places)
        if (place.name == name) return &place;
    return nullptr;
}

// The ridge swings around y by parts of dip: 0.4 below it at the left edge, above it in the left
// half, and half a dip above it at the right edge. A negative dip turns high and low around, so
// two hills with opposite signs cross instead of running side by side.
void DrawHill(Brush& brush, float y, float dip, Color above, Color below) {
    const float w = brush.Width(), h = brush.Height();
    Silhouette hill;
    hill.Move({0, h}).Line({0, y + dip * 0.4f});
    hill.Curve({w * 0.25f, y - dip}, {w * 0.45f, y - dip * 0.6f}, {w * 0.62f, y + dip * 0.25f});
    hill.Curve({w * 0.8f, y + dip * 0.8f}, {w * 0.9f, y - dip * 0.2f}, {w, y - dip * 0.5f}).Line({w, h});
    brush.Fill(hill, Shading::Along({0, y - 60}, {0, h}, {above, below}));
}

// The five balls go into one silhouette and one Fill; filled singly in a see-through colour, they
// would show where they overlap. With a radius of 100 the puff reaches 168 to the left, 162 to the
// right, 115 up and 100 down.
void DrawPuff(Brush& brush, Vec2 middle, float radius, Color color) {
    static constexpr float balls[][3] = {{-1, 0.12f, 0.68f}, {-0.35f, -0.3f, 0.85f}, {0.4f, -0.18f, 0.8f}, {1, 0.14f, 0.62f}, {0, 0.2f, 0.8f}};
    Silhouette puff;
    for (auto [x, y, r] : balls)
        for (int i = 0; i < 40; i++) {
            const float angle = float(i) / 40 * 2 * std::numbers::pi_v<float>;
            const Vec2 corner = middle + Vec2(x + std::cos(angle) * r, y + std::sin(angle) * r) * radius;
            i == 0 ? puff.Move(corner) : puff.Line(corner);
        }
    brush.Fill(puff, color);
}

namespace {
// Lives only for one Draw: it keeps a reference to the place, and a brush on the caller's raster.
// The horizon is worked out from the width and height, so these must stay declared before it.
class Landscape {
public:
    // The place's own horizon goes first; otherwise the shape decides. 1600 x 1000 is wider than
    // one and a half times its height and gets 0.5, a squarer picture 0.46.
    Landscape(Raster& raster, const Outdoors& place)
        : m_brush(raster), m_place(place), w(float(raster.w)), h(float(raster.h)),
          m_horizon(h * (place.horizon > 0 ? place.horizon : w > h * 1.5f ? 0.5f : 0.46f)) {}

    // Four ways to the front: clouds, open sea and planks each end early, while beach and hills go
    // on to Ground, which scatters the small things over what they have laid down.
    void Draw() {
        Sky();
        if (m_place.IsClouds()) return CloudSea();
        if (m_place.sea[0]) {
            Sea();
            if (m_place.horizon > 0) return;
            if (m_place.planks[0]) return Planks();
            Beach();
        } else {
            Hills();
        }
        Ground();
    }

private:
    void Sky();
    void CloudSea();
    void Sea();
    void Planks();
    void Beach();
    void Hills();
    void FarAway(float y, float dip, int count, float size, Color color);
    void FarHouse(float x, float y, float size, int number);
    void FarTree(float x, float y, float size, bool fir, Color color);
    void Trunks();
    void Ground();
    void Bit(Vec2 at, float near, int number);
    void Tuft(Vec2 at, float size, Color color);
    void Flower(Vec2 at, float size, int number);

    Brush m_brush;
    const Outdoors& m_place;
    float w, h, m_horizon;
    // Shared by all parts below, which roll in the order in which Draw calls them.
    Dice m_dice{77};
};
}

void Landscape::Sky() {
    std::vector<Color> sky;
    // Skips unused entries, so that a sky of two colours runs between those two and doesn't fade
    // into black.
    for (uint32_t color : m_place.sky)
        if (color) sky.push_back(Hex(color));
    m_brush.Cover(Shading::Along({0, 0}, {0, m_horizon + 30}, sky));
    if (m_place.sun) {
        const Vec2 sun{w * 0.84f, h * 0.1f};
        m_brush.Cover(Shading::Around(sun, w * 0.46f, {Hex(m_place.sun), Hex(m_place.sun, 0.53f), Hex(m_place.sun, 0)}));
    }
    for (int i = 0; m_place.stars && i < 70; i++) {
        const Vec2 star = m_dice.Place(0, 0, w, m_horizon);
        static constexpr float brightness[] = {0.4f, 0.67f, 0.93f};
        // Rolled in a statement of its own, as C++ leaves open which argument of a call is worked
        // out first; two rolls in one call could swap between compilers.
        const float alpha = brightness[m_dice.Pick(3)];
        m_brush.Disc(star, m_dice.Roll(0.8f, 2.6f), Hex(0xFFFFFF, alpha));
    }
    if (m_place.moon) {
        const Vec2 moon{w * 0.85f, h * 0.12f};
        m_brush.Cover(Shading::Around(moon, 150, {Hex(0xFFF6D0, 0.67f), Hex(0xFFF6D0, 0)}));
        m_brush.Disc(moon, 34, Hex(0xFFF8DC));
        static constexpr float craters[][3] = {{-10, -6, 7}, {9, 8, 9}, {10, -14, 4}};
        for (auto [x, y, r] : craters) m_brush.Disc(moon + Vec2(x, y), r, Hex(0xEBDDB8));
    } else if (!m_place.trunks[0] && !m_place.stars) {
        // Only without moon, trunks and stars: the evening gets these clouds, the nights and the
        // forest don't. Places and sizes are parts of the width and height, so they need no rolls.
        static constexpr float clouds[][3] = {{0.16f, 0.14f, 0.042f}, {0.47f, 0.07f, 0.03f}, {0.68f, 0.2f, 0.034f}};
        for (auto [x, y, r] : clouds) DrawPuff(m_brush, {w * x, h * y}, w * r, Hex(cloudWhite, 0.85f));
    }
}

// Five rows, each further down and at least as light as the one behind it. With the horizon at
// 0.66 the last row has its middle at 0.66 + 4 * 0.085 = 1, the lower edge, so the picture is
// filled to the bottom. Nine puffs at eighths of the width put the outer two on the side edges.
void Landscape::CloudSea() {
    static constexpr uint32_t rows[] = {0xE4E9FA, 0xEEF2FD, 0xF6F9FF, 0xFFFFFF, 0xFFFFFF};
    for (int row = 0; row < 5; row++)
        for (int i = 0; i < 9; i++) {
            const float x = float(i) / 8 * w + m_dice.Roll(-30, 30);
            DrawPuff(m_brush, {x, m_horizon + float(row) * h * 0.085f + m_dice.Roll(0, 16)}, w * 0.075f, Hex(rows[row]));
        }
}

void Landscape::Sea() {
    m_brush.Box(0, m_horizon, w, h - m_horizon, Shading::Along({0, m_horizon}, {0, h}, {Hex(m_place.sea[0]), Hex(m_place.sea[1])}));
    m_brush.Box(0, m_horizon, w, 2, Hex(0xFFFFFF, 0.4f));
    for (int i = 0; i < 90; i++) {
        const Vec2 wave = m_dice.Place(0, m_horizon + 8, w, h - m_horizon);
        // Waves grow towards the viewer: 8 below the horizon half a wave is about 9 long, 400
        // below it is 72, and its line goes from about 1.5 to 4.6 wide.
        const float size = 8 + (wave.y - m_horizon) * 0.16f;
        Silhouette line;
        line.Move(wave - Vec2(size, 0)).Curve(wave - Vec2(0, size * 0.28f), wave + Vec2(size, 0));
        m_brush.Line(line, 1 + size * 0.05f, Hex(0xFFFFFF, 0.33f));
    }
}

void Landscape::Planks() {
    const float top = h * 0.74f;
    // Shade on the water in front of the quay. Its lowest 4 pixels go under the planks, so no gap
    // can show between them.
    m_brush.Box(0, top - 12, w, 16, Hex(0x0E3A66, 0.27f));
    m_brush.Box(0, top, w, h - top, Shading::Along({0, top}, {0, h}, {Hex(m_place.planks[0]), Hex(m_place.planks[1])}));
    float wide = 18;
    // Each plank is 8 wider than the one behind it, which brings them nearer: the seams lie 0, 18,
    // 44 and 78 below the top.
    for (float y = top; y < h; y += wide, wide += 8) {
        m_brush.Box(0, y, w, 3, Hex(0x5A2E12, 0.53f));
        m_brush.Box(0, y + 3, w, 3, Hex(0xFFE3B0, 0.33f));
    }
}

// The foam is filled first and the sand over it. The foam's edge ends between 6 above y and 2
// below, the sand's between 10 and 16 below, and what stays free between them is the white strip
// along the water.
void Landscape::Beach() {
    const float y = h * 0.74f;
    Silhouette foam, sand;
    foam.Move({0, y});
    // Running on while x <= w takes the last curve past the right edge, so the shore has no gap
    // there before the shape is closed below.
    for (float x = 0; x <= w; x += 40) {
        const float crest = y - 22 + m_dice.Roll(0, 12);
        foam.Curve({x + 20, crest}, {x + 40, y - 6 + m_dice.Roll(0, 8)});
    }
    m_brush.Fill(foam.Line({w, h}).Line({0, h}), Hex(0xFFFFFF, 0.8f));
    sand.Move({0, y + 12});
    for (float x = 0; x <= w; x += 60) {
        const float crest = y - 4 + m_dice.Roll(0, 8);
        sand.Curve({x + 30, crest}, {x + 60, y + 10 + m_dice.Roll(0, 6)});
    }
    m_brush.Fill(sand.Line({w, h}).Line({0, h}), Shading::Along({0, y}, {0, h}, {Hex(m_place.ground[0]), Hex(m_place.ground[1])}));
}

// From the far hill to the near one and then the ground, with trees or trunks set between, so that
// each next hill hides their feet. FarAway gets the same height and dip as the hill it stands on:
// change one and the other has to follow.
void Landscape::Hills() {
    const Color far = Hex(m_place.hills[0]), near = Hex(m_place.hills[1]);
    const float back = m_horizon - h * 0.05f;
    DrawHill(m_brush, back, 44, far, Lit(far, -0.1f));
    if (!m_place.trunks[0]) FarAway(back, 44, int(w / 62), h * 0.034f, Lit(far, -0.13f));
    DrawHill(m_brush, m_horizon + 4, -34, near, Lit(near, -0.12f));
    if (!m_place.trunks[0]) FarAway(m_horizon + 4, -34, int(w / 96), h * 0.05f, Lit(near, -0.17f));
    if (m_place.trunks[0]) Trunks();
    DrawHill(m_brush, m_horizon + h * 0.09f, 26, Hex(m_place.ground[0]), Hex(m_place.ground[1]));
}

// Trees along the ridge of a hill, and houses between them near a village.
void Landscape::FarAway(float y, float dip, int count, float size, Color color) {
    for (int i = 0; i < count; i++) {
        // One in each of `count` equal strips, somewhere within it, so they are uneven but never
        // all in a heap. The count comes from the width: 1600 gives 25 on the far hill and 16 on
        // the near one.
        const float x = (float(i) + m_dice.Roll()) / float(count) * w, t = x / w;
        const float ridge = y + dip * (0.35f - 3 * t * (1 - t) + t * t * 0.9f) + 9 + m_dice.Roll(0, 10);
        const float own = size * m_dice.Roll(0.7f, 1.3f);
        // Near a village each third one is a house. Of the others, those with i % 3 == 0 are firs
        // and the rest round trees; in snow there are only firs.
        if (m_place.bits == Cobbles && i % 3 == 1)
            FarHouse(x, ridge, own, i);
        else
            FarTree(x, ridge, own, m_place.bits == Snow || i % 3 == 0, color);
    }
}

void Landscape::FarHouse(float x, float y, float size, int number) {
    static constexpr uint32_t roofs[] = {0xE8836A, 0xD9707A, 0x7FA8D6};
    m_brush.Box(x - size * 0.5f, y - size * 0.7f, size, size * 0.75f, Lit(Hex(m_place.hills[0]), 0.62f), 2);
    Silhouette roof;
    roof.Move({x - size * 0.66f, y - size * 0.66f}).Line({x, y - size * 1.3f}).Line({x + size * 0.66f, y - size * 0.66f});
    // Houses come with the numbers 1, 4, 7, 10, for which % 3 alone is always 1. Going through % 4
    // first gives 1, 0, 0, 2, so all the roof colours turn up. Under stars the roofs are darker
    // and the window is lit.
    m_brush.Fill(roof, Lit(Hex(roofs[number % 4 % 3]), m_place.stars ? -0.35f : 0.2f));
    m_brush.Box(x - size * 0.12f, y - size * 0.48f, size * 0.26f, size * 0.26f, Hex(m_place.stars ? 0xFFE58A : 0x8FB8D8));
}

void Landscape::FarTree(float x, float y, float size, bool fir, Color color) {
    if (!fir) return DrawPuff(m_brush, {x, y - size * 0.55f}, size * 0.48f, color);
    // From the top down, each tier wider and with its tip above the foot of the one before: the
    // first ends 1.05 sizes above the ground, the second begins at 1.45.
    for (float tier = 0; tier < 3; tier++) {
        const float half = size * (0.34f + tier * 0.14f), foot = y - size * (1.05f - tier * 0.45f);
        Silhouette branch;
        branch.Move({x, y - size * (1.9f - tier * 0.45f)}).Line({x - half, foot}).Line({x + half, foot});
        m_brush.Fill(branch, color);
    }
}

// Twelve thin trunks at the back, then seven thick ones standing 30 lower. They start at the
// picture's upper edge and spread just above the foot, from half their width to 0.95 of it on
// either side.
void Landscape::Trunks() {
    for (int row = 0; row < 2; row++) {
        const int count = row ? 7 : 12;
        const Color bark = Hex(m_place.trunks[row]);
        for (int i = 0; i < count; i++) {
            const float x = (float(i) + m_dice.Roll(0, 0.8f)) / float(count) * w;
            const float wide = row ? m_dice.Roll(34, 50) : m_dice.Roll(16, 26), y = m_horizon + 10 + float(row) * 30;
            Silhouette trunk;
            trunk.Move({x - wide / 2, 0}).Line({x + wide / 2, 0}).Curve({x + wide * 0.45f, y - 40}, {x + wide * 0.95f, y + 8});
            trunk.Line({x - wide * 0.95f, y + 8}).Curve({x - wide * 0.45f, y - 40}, {x - wide / 2, 0});
            m_brush.Fill(trunk, Shading::Along({x - wide / 2, 0}, {x + wide, 0}, {Lit(bark, -0.2f), bark, Lit(bark, 0.2f)}));
        }
    }
    // Leaves come last, over the cut-off tops of the trunks, the darker row behind the lighter
    // one.
    for (int row = 0; row < 2; row++)
        for (int i = 0; i < 11; i++)
            DrawPuff(m_brush, {float(i) / 10 * w, float(row) * 14 - 8}, 62, Hex(row ? 0x5FA34C : 0x4A8A44));
}

void Landscape::Ground() {
    // Begins a little below the edge of what lies there: the beach starts at 0.74 of the height,
    // the ground hill at 0.09 below the horizon. The small things thus keep off the water and the
    // hills behind.
    const float y = m_place.sea[0] ? h * 0.79f : m_horizon + h * 0.12f, deep = h - y;
    for (int k = 0; m_place.bits == Furrows && k < 6; k++) {
        // The gaps widen towards the front: the first four furrows lie 16, 47, 96 and 163 below y.
        const float t = y + 16 + float(k * k) * 9 + float(k) * 22;
        Silhouette furrow;
        furrow.Move({0, t}).Curve({w * 0.3f, t - 14}, {w * 0.7f, t + 14}, {w, t - 4});
        m_brush.Line(furrow, 6 + float(k) * 2.4f, Hex(0x6A3E22, 0.4f));
    }
    // In the order of Underfoot, whose value is the index: a new kind needs its number here at the
    // same position.
    static constexpr int counts[] = {130, 120, 110, 40, 190, 46, 40};
    for (int i = 0; i < counts[int(m_place.bits)]; i++) {
        const Vec2 at = m_dice.Place(0, y, w, deep);
        // From 0.45 at the far edge to 1.25 at the near one; Bit multiplies its sizes by this.
        Bit(at, 0.45f + (at.y - y) / deep * 0.8f, i);
    }
}

// The running number, not the dice, picks colours and kinds. Only a fallen leaf rolls once more,
// for its turn.
void Landscape::Bit(Vec2 at, float near, int number) {
    switch (m_place.bits) {
        case Cobbles: {
            static constexpr Color stones[] = {Hex(0xFFFFFF, 0.23f), Hex(0xFFF3D8, 0.29f), Hex(0x7A4A2A, 0.13f)};
            return m_brush.Oval(at, 21 * near, 9 * near, stones[number % 3]);
        }
        case Snow: return m_brush.Oval(at, 52 * near, 8 * near, number % 2 ? Hex(0xFFFFFF, 0.67f) : Hex(0xA8C6EA, 0.23f));
        case Shells:
        case Furrows: return m_brush.Oval(at, 7 * near, 4 * near, number % 2 ? Hex(0xFFFFFF, 0.47f) : Hex(0xA8703F, 0.27f));
        default: break;
    }
    // Odd numbers become leaves and even ones go on to a tuft of grass. 1, 3 and 5 give 1, 0 and 2
    // with % 3, so no leaf colour is left out.
    if (m_place.bits == Leaves && number % 2) {
        static constexpr uint32_t leaves[] = {0xE8792B, 0xF2B134, 0xC9502E};
        return m_brush.Oval(at, 9 * near, 4.5f * near, Hex(leaves[number % 3]), m_dice.Roll(0, 6));
    }
    Tuft(at, 15 * near, WithAlpha(Lit(Hex(m_place.ground[number % 2]), number % 3 ? 0.16f : -0.14f), 0.8f));
    // Each fifth tuft has a flower, 26 of 130. The numbers 0, 5 and 10 give 0, 2 and 1 with % 3,
    // so the petals still come in every colour.
    if (m_place.bits == Flowers && number % 5 == 0) Flower(at + Vec2(12, -8), near, number);
}

void Landscape::Tuft(Vec2 at, float size, Color color) {
    // The middle blade goes straight up to the full size; the outer ones lean away and end at
    // three quarters of it.
    for (float blade : {-1.f, 0.f, 1.f}) {
        Silhouette line;
        line.Move(at + Vec2(blade * size * 0.2f, 0));
        line.Curve(at + Vec2(blade * size * 0.3f, -size * 0.6f), at + Vec2(blade * size * 0.75f, -size * (1 - std::abs(blade) * 0.25f)));
        m_brush.Line(line, size * 0.22f, color);
    }
}

void Landscape::Flower(Vec2 at, float size, int number) {
    static constexpr uint32_t petals[] = {0xFFFFFF, 0xFFD84A, 0xFF9DBE};
    // 1.256 is a fifth of a full turn in radians. The heart is painted afterwards, over the inner
    // ends of the petals.
    for (float i = 0; i < 5; i++)
        m_brush.Disc(at + Vec2(std::cos(i * 1.256f), std::sin(i * 1.256f)) * (4 * size), 3 * size, Hex(petals[number % 3]));
    m_brush.Disc(at, 2.4f * size, Hex(0xF2A020));
}

void DrawOutdoors(Raster& raster, const Outdoors& place) { Landscape(raster, place).Draw(); }
