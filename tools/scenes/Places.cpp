/*
 * Draws the empty scenery that belongs to a name, and later the air and light over the finished
 * scene. DrawPlace looks the name up among outdoor places, rooms, the table top and places below
 * ground or water, and hands the entry to the function for its kind. DrawWeather is a separate
 * step for after the things have been painted, since its tint and shade must lie over them too.
 * Both start their dice from fixed seeds, so the same name and size give the same picture.
 */
#include "Places.h"

#include <algorithm>
#include <numbers>

#include "Outdoors.h"

namespace {
enum class Wall { Leaves, Stripes, Tiles, Stars, Boards, Stones, Cloth };
using enum Wall;

struct Room {
    std::string_view name;
    uint32_t wall[2];
    Wall on;  // what repeats on it
    uint32_t floor[2];
    bool rail = false, beams = false, curtain = false;
    float foot = 0;  // where the wall ends, as a part of the height; 0 is the usual place
};

// Under water, or under the earth: from the top to the bottom, then the ground.
struct Below {
    std::string_view name;
    uint32_t top, bottom, ground[2];
    bool cave;
};
}

// The first three share their colours and differ only in where the wall ends. With foot at 1 the
// wall fills the whole height and the floor has none.
static constexpr Room rooms[] = {
    {.name = "gallery", .wall = {0x2F8F95, 0x5CC0B4}, .on = Leaves, .floor = {0xC98A4B, 0xF0BE7E}, .rail = true},
    {.name = "wall", .wall = {0x2F8F95, 0x5CC0B4}, .on = Leaves, .floor = {0xC98A4B, 0xF0BE7E}, .rail = true, .foot = 1},
    {.name = "studio", .wall = {0x2F8F95, 0x5CC0B4}, .on = Leaves, .floor = {0xC98A4B, 0xF0BE7E}, .rail = true, .foot = 0.87f},
    {.name = "parlour", .wall = {0xF7C9B0, 0xFFE6CF}, .on = Stripes, .floor = {0xB97A46, 0xE3AC70}, .rail = true},
    {.name = "kitchen", .wall = {0xFFE9B8, 0xFFF6DC}, .on = Tiles, .floor = {0xD98F66, 0xF2BC90}},
    {.name = "bedroom", .wall = {0xA9A2E6, 0xD9D2FA}, .on = Stars, .floor = {0xA9764E, 0xD9A574}, .rail = true},
    {.name = "attic", .wall = {0xA87248, 0xD9A672}, .on = Boards, .floor = {0x94613A, 0xC48E58}, .beams = true},
    {.name = "workshop", .wall = {0x7FB2A0, 0xB9DCC6}, .on = Boards, .floor = {0xA9764A, 0xD2A06A}},
    {.name = "library", .wall = {0x3F7F5E, 0x6FAF84}, .on = Stripes, .floor = {0x94603C, 0xC9935C}, .rail = true},
    {.name = "hall", .wall = {0xA79AC4, 0xD8CDE6}, .on = Stones, .floor = {0xC9A2A8, 0xEBD0C8}},
    {.name = "shop", .wall = {0xF29AA8, 0xFFD2CC}, .on = Stripes, .floor = {0xC98A56, 0xEDBE88}, .rail = true},
    {.name = "bath", .wall = {0x8FD6E6, 0xD2F2F5}, .on = Tiles, .floor = {0x7FB8D2, 0xC4E6EE}},
    {.name = "stage", .wall = {0x3A2A6E, 0x7A4FA0}, .on = Stars, .floor = {0xB9763F, 0xEDB273}, .curtain = true},
    {.name = "pocket", .wall = {0x3A62B0, 0x6C95DC}, .on = Cloth, .floor = {0x2F5298, 0x5A82CC}},
    {.name = "barn", .wall = {0xB5653F, 0xDE9A62}, .on = Boards, .floor = {0xE3BC62, 0xF6DE96}, .beams = true},
};

static constexpr Below belows[] = {
    {"reef", 0x37C4D6, 0x1274B0, {0xF4DFA8, 0xC9A368}, false},
    {"deep", 0x2A7FC4, 0x182C78, {0x8FA0C8, 0x4A5690}, false},
    {"cave", 0x3B2D66, 0x6A4F9E, {0x8F74B8, 0x4A3874}, true},
    {"mine", 0x4A3040, 0x8A5A4A, {0xB98A66, 0x6A4638}, true},
};

// Works for any table whose entries have a name. The list is taken by reference, so the pointer
// leads into the table itself and not into a copy; nullptr means not found.
template <class List>
static auto* Named(const List& list, std::string_view name) {
    const auto found = std::ranges::find(list, name, [](const auto& place) { return place.name; });
    return found == std::end(list) ? nullptr : &*found;
}

// Has no settings and so no table; IsPlace and DrawPlace each ask for it by name.
static constexpr std::string_view tableTop = "tabletop";

// Has to know the same kinds as DrawPlace, which leaves the picture white for a name that it can't
// find.
bool IsPlace(std::string_view name) {
    return FindOutdoors(name) || Named(rooms, name) || Named(belows, name) || name == tableTop;
}

// Under water

static void DrawWater(Brush& brush, const Below& place, Dice& dice) {
    const float w = brush.Width(), h = brush.Height();
    brush.Cover(Shading::Along({0, 0}, {0, h}, {Hex(place.top), Hex(place.bottom)}));
    for (int i = 0; i < 6; i++) {
        const float x = w * (0.05f + float(i) * 0.19f), wide = dice.Roll(50, 90);
        Silhouette ray;
        // The rays end at 0.9 of the height but have faded out at 0.85, so their lower edge
        // doesn't show.
        ray.Move({x, 0}).Line({x + wide, 0}).Line({x + dice.Roll(-40, 20), h * 0.9f}).Line({x - 150, h * 0.9f});
        brush.Fill(ray, Shading::Along({0, 0}, {0, h * 0.85f}, {Hex(0xFFFFFF, 0.22f), Hex(0xFFFFFF, 0)}));
    }
    const Color ground = Hex(place.ground[0]), below = Hex(place.ground[1]);
    // Two hills with opposite dips, the back one darker, so that the ridges cross and the ground
    // gets some depth.
    DrawHill(brush, h * 0.74f, 40, Lit(ground, -0.22f), below);
    DrawHill(brush, h * 0.83f, -34, ground, below);
    for (int i = 0; i < 26; i++) {
        const Vec2 bubble = dice.Place(0, 0, w, h * 0.7f);
        const float radius = dice.Roll(3, 12);
        brush.Disc(bubble, radius, Hex(0xFFFFFF, 0.13f));
        Silhouette rim;
        rim.Move(bubble + Vec2(radius, 0));
        for (float angle = 0.2f; angle < 6.4f; angle += 0.2f) rim.Line(bubble + Vec2(std::cos(angle), std::sin(angle)) * radius);
        brush.Line(rim, 2, Hex(0xFFFFFF, 0.47f));
    }
}

static void DrawCave(Brush& brush, const Below& place, Dice& dice) {
    const float w = brush.Width(), h = brush.Height();
    const Color rock = Hex(place.top), lit = Hex(place.bottom), ground = Hex(place.ground[0]), below = Hex(place.ground[1]);
    brush.Cover(Shading::Around({w * 0.55f, h * 0.45f}, w * 0.7f, {Lit(lit, 0.35f), lit, rock}));
    for (int i = 0; i < 13; i++) {
        // Thirteen at twelfths of the width, which puts the first and the last on the side edges.
        // They begin 4 above the picture, so their flat tops stay out of sight.
        const float x = float(i) / 12 * w, length = dice.Roll(50, 170);
        Silhouette icicle;
        icicle.Move({x - 52, -4}).Curve({x - 8, length * 0.4f}, {x, length}).Curve({x + 10, length * 0.4f}, {x + 52, -4});
        brush.Fill(icicle, Shading::Along({0, 0}, {0, length}, {Lit(rock, -0.25f), rock}));
    }
    DrawHill(brush, h * 0.7f, 36, Lit(ground, -0.2f), below);
    DrawHill(brush, h * 0.8f, -30, ground, below);
    for (int i = 0; i < 30; i++) {
        const Vec2 glint = dice.Place(0, h * 0.2f, w, h * 0.6f);
        // Rolled before the call that rolls the size, which keeps the order of the two fixed.
        const float alpha = dice.Roll() > 0.5f ? 0.4f : 0.67f;
        brush.Disc(glint, dice.Roll(1, 3.2f), Hex(0xFFF6C8, alpha));
    }
}

// Rooms

static void DrawSeams(Brush& brush, float foot) {
    const float w = brush.Width();
    // Each thread rises to the right by as much as the wall is high. Starting at -foot, the first
    // one ends in the upper left corner, so the left side is covered as well.
    for (float x = -foot; x < w; x += 13) brush.Line(Silhouette().Move({x, foot}).Line({x + foot, 0}), 2, Hex(0xFFFFFF, 0.09f));
    for (float inset : {20.f, 38.f}) {
        // Stitches down one side, across and up the other
        const float bottom = foot - 40;
        // Stitches 20 long with 13 between them. The min ends the last one at `to`, and as the
        // loop doesn't run for a length of 0, nothing is divided by it.
        auto stitches = [&](Vec2 from, Vec2 to) {
            const Vec2 way = to - from;
            for (float at = 0; at < way.Length(); at += 33) {
                const Vec2 step = way / way.Length();
                brush.Line(Silhouette().Move(from + step * at).Line(from + step * std::min(at + 20, way.Length())), 5, Hex(0xFFC85A));
            }
        };
        stitches({inset, 0}, {inset, bottom - inset});
        // Starts 12 further in and 8 lower than the side seam ends, which cuts the corner as a
        // sewn pocket does.
        stitches({inset + 12, bottom - inset + 8}, {w - inset - 12, bottom - inset + 8});
        stitches({w - inset, bottom - inset}, {w - inset, 0});
    }
}

// Bricks of 90 x 48 with their joints, every other row moved left by half a brick. The last row is
// cut off at the foot: with the foot at 680 it starts at 672 and is 6 high.
static void DrawBricks(Brush& brush, float foot, Dice& dice) {
    static constexpr Color stones[] = {Hex(0xFFFFFF, 0.11f), Hex(0xFFFFFF, 0.05f), Hex(0x5A3A8A, 0.07f)};
    int row = 0;
    for (float y = 0; y < foot; y += 48, row++)
        for (float x = row % 2 ? -45 : 0; x < brush.Width(); x += 90)
            brush.Box(x + 2, y + 2, 86, std::min(44.f, foot - y - 2), stones[dice.Pick(3)], 9);
}

static void DrawPattern(Brush& brush, Wall pattern, float foot, Dice& dice) {
    const float w = brush.Width();
    if (pattern == Stripes)
        for (float x = 0; x < w; x += 58) brush.Box(x, 0, 29, foot, Hex(0xFFFFFF, 0.13f));
    // Rows are counted from the foot upwards so that a whole tile stands on it: 680 leaves 36
    // over, the rows start there, and the last one goes from 634 to 680. The strip above stays
    // plain.
    if (pattern == Tiles)
        for (float y = std::fmod(foot, 46.f); y < foot; y += 46)
            for (float x = 0; x < w; x += 46) brush.Box(x + 2, y + 2, 42, 42, Hex(0xFFFFFF, dice.Roll() > 0.8f ? 0.33f : 0.12f), 5);
    if (pattern == Boards)
        for (int i = 0; float(i) * 66 < w; i++) {
            brush.Box(float(i) * 66, 0, 66, foot, i % 2 ? Hex(0xFFFFFF, 0.07f) : Hex(0x4A220A, 0.07f));
            brush.Box(float(i) * 66 - 1, 0, 2.5f, foot, Hex(0x5A2E12, 0.33f));
        }
    if (pattern == Cloth) DrawSeams(brush, foot);
    if (pattern == Stones) DrawBricks(brush, foot, dice);
    // Both names give the same small stars. Every other row is moved by 32, half the distance
    // between two.
    if (pattern == Leaves || pattern == Stars) {
        int row = 0;
        // Ends 12 above the foot, as the stars reach 11 down from their middle.
        for (float y = 20; y < foot - 12; y += 44, row++)
            for (float x = row % 2 ? 16 : 48; x < w; x += 64) {
                Silhouette star;
                for (int i = 0; i < 8; i++) {
                    // Eight corners, far and near by turns, make a star with four points.
                    const float angle = float(i) * std::numbers::pi_v<float> / 4, reach = i % 2 ? 3.4f : 11;
                    const Vec2 corner{x + std::cos(angle) * reach, y + std::sin(angle) * reach};
                    i == 0 ? star.Move(corner) : star.Line(corner);
                }
                brush.Fill(star, Hex(0xFFFFFF, 0.14f));
            }
    }
}

static void DrawBeams(Brush& brush, float foot) {
    const float w = brush.Width();
    for (bool right : {false, true}) {
        // Mirrors x for the right-hand beam. The shading goes through it as well, so the light is
        // mirrored with the shape.
        auto at = [&](float x, float y) { return Vec2(right ? w - x : x, y); };
        Silhouette beam;
        beam.Move(at(0, foot * 0.5f)).Line(at(w * 0.36f, 0)).Line(at(w * 0.36f + 44, 0)).Line(at(0, foot * 0.5f + 56));
        brush.Fill(beam, Shading::Along(at(0, 0), at(60, 60), {Hex(0x7A4A28), Hex(0xA8703F)}));
    }
}

static void DrawRail(Brush& brush, float foot) {
    const float w = brush.Width();
    brush.Box(0, foot - 66, w, 58, Shading::Along({0, foot - 66}, {0, foot}, {Hex(0xFFF8E9), Hex(0xF0D3A0)}));
    brush.Box(0, foot - 70, w, 8, Hex(0xFFFFFF));
    for (float x = 14; x < w; x += 128) {
        brush.Box(x - 1.5f, foot - 53.5f, 103, 35, Hex(0xD9B47A), 7);
        // Takes its colours along the same line as the board behind, so the panel seems part of it
        // and only the darker rim, 3 wide, stands out.
        brush.Box(x + 1.5f, foot - 50.5f, 97, 29, Shading::Along({0, foot - 66}, {0, foot}, {Hex(0xFFF8E9), Hex(0xF0D3A0)}), 5);
    }
}

static void DrawCurtains(Brush& brush, float foot) {
    const float w = brush.Width();
    for (bool right : {false, true})
        for (int i = 0; i < 4; i++) {
            // The folds are 0.045 of the width apart but 0.05 wide at the top, so each covers the
            // edge of the one before and no wall shows between them.
            const float x = float(i) * w * 0.045f;
            auto at = [&](float across, float y) { return Vec2(right ? w - x - across : x + across, y); };
            Silhouette fold;
            fold.Move(at(0, 0)).Line(at(w * 0.05f, 0)).Curve(at(w * 0.055f, foot * 0.6f), at(w * 0.035f, foot + 34));
            fold.Line(at(-w * 0.012f, foot + 34));
            brush.Fill(fold, Shading::Along(at(0, 0), at(w * 0.05f, 0), {Hex(0x8F1F46), Hex(0xF0587A), Hex(0xA8284E)}));
        }
}

static void DrawSunlight(Brush& brush) {
    const float w = brush.Width(), h = brush.Height();
    const Color sun = Hex(0xFFF6C8);
    // Warm light from the upper right and violet shade at the lower left. Soft light tints the
    // colours that are there, so it needs wall and floor to be painted already.
    brush.Cover(Shading::Along({w, 0}, {w * 0.2f, h}, {WithAlpha(sun, 0.87f), WithAlpha(sun, 0), Hex(0x4A2A7A, 0.53f)}), Blending::SoftLight);
    static constexpr float beams[][3] = {{0.62f, 0.16f, 1}, {0.9f, 0.1f, 0.8f}};
    for (auto [x, wide, lean] : beams) {
        Silhouette beam;
        // With a lean of 1 the beam at 0.62 goes from 0.62 to 0.78 of the width at the top and
        // from 0.04 to 0.28 at the bottom: it falls to the left and widens.
        beam.Move({w * x, 0}).Line({w * (x + wide), 0}).Line({w * (x + wide - 0.5f * lean), h}).Line({w * (x - 0.58f * lean), h});
        brush.Fill(beam, Shading::Along({w, 0}, {w * 0.2f, h}, {WithAlpha(sun, 0.23f), WithAlpha(sun, 0)}));
    }
}

static void DrawRoom(Brush& brush, const Room& room, Dice& dice) {
    // Rounded so that wall and floor meet on a whole pixel. Without a foot of its own, a room of
    // 1600 x 1000 counts as wide and gets 0.68, so 680.
    const float w = brush.Width(), h = brush.Height(), foot = std::round(h * (room.foot > 0 ? room.foot : w > h * 1.5f ? 0.68f : 0.66f));
    brush.Box(0, 0, w, foot, Shading::Along({0, 0}, {0, foot}, {Hex(room.wall[0]), Hex(room.wall[1])}));
    DrawPattern(brush, room.on, foot, dice);
    if (room.beams) DrawBeams(brush, foot);
    // Shade towards the foot, before the rail, which would otherwise be darkened by it.
    brush.Box(0, foot - 22, w, 22, Shading::Along({0, foot - 22}, {0, foot}, {Hex(0x4A220A, 0), Hex(0x4A220A, 0.19f)}));
    if (room.rail) DrawRail(brush, foot);

    const Color floor = Hex(room.floor[0]);
    brush.Box(0, foot - 9, w, 10, Lit(floor, -0.25f));
    brush.Box(0, foot, w, h - foot, Shading::Along({0, foot}, {0, h}, {floor, Hex(room.floor[1])}));
    // Lines between the floorboards, 0.075 of the width apart at the wall and 0.14 at the front,
    // so that the floor seems to come nearer.
    for (float i = -11; i <= 11; i++) {
        const Silhouette gap = Silhouette().Move({w / 2 + i * w * 0.075f, foot}).Line({w / 2 + i * w * 0.14f, h});
        brush.Line(gap, 2.5f, WithAlpha(Lit(floor, -0.3f), 0.4f));
    }
    // After the wall and the floor, so that one light lies over both; the curtains hang in front
    // of it and keep their own colours.
    DrawSunlight(brush);
    if (room.curtain) DrawCurtains(brush, foot);
}

// Boards from one side to the other, with a grain that runs along them
static void DrawTableTop(Brush& brush, Dice& dice) {
    const float w = brush.Width(), h = brush.Height(), wide = h / 6;
    for (float y = 0; y < h; y += wide) {
        const Color wood = Lit(Hex(0xB98252), dice.Roll(-0.07f, 0.07f));
        brush.Box(0, y, w, wide, Shading::Along({0, y}, {0, y + wide}, {Lit(wood, 0.05f), wood, Lit(wood, -0.06f)}));
        for (int i = 0; i < 16; i++) {
            // Rolled one after the other, as the parts of a declaration are worked out in order.
            // `at` keeps 8 from the seams and the bend is at most 5, so the grain stays on its
            // board.
            const float from = dice.Roll(-200, w), long_ = dice.Roll(160, 700), at = y + dice.Roll(8, wide - 8), bend = dice.Roll(-5, 5);
            Silhouette grain;
            grain.Move({from, at}).Curve({from + long_ * 0.3f, at + bend}, {from + long_ * 0.7f, at - bend}, {from + long_, at});
            brush.Line(grain, dice.Roll(1, 2.6f), Hex(0x6A3E1E, dice.Roll(0.05f, 0.14f)));
        }
        brush.Box(0, y, w, 2.5f, Hex(0x5A2E12, 0.5f));
        brush.Box(0, y + 2.5f, w, 2, Hex(0xFFE3B0, 0.22f));
        // Where two boards meet end to end: the first joint is rolled for each row, so they don't
        // line up, and the next follows 900 further on.
        for (float x = dice.Roll(200, w); x < w; x += 900) brush.Box(x, y, 2.5f, wide, Hex(0x5A2E12, 0.45f));
    }
    brush.Cover(Shading::Around({w * 0.2f, 0}, w, {Hex(0xFFE9C0, 0.5f), Hex(0xFFE9C0, 0.1f), Hex(0x3A1C0A, 0.3f)}), Blending::SoftLight);
}

Raster DrawPlace(std::string_view name, int width, int height) {
    Raster raster(width, height);
    // Opaque white first, which is also what comes back for an unknown name.
    std::ranges::fill(raster.pixels, Color{1, 1, 1, 1});
    Brush brush(raster);
    // Only for the places drawn in this function's other branches; the landscapes have a dice of
    // their own.
    Dice dice(77);
    if (const Outdoors* outdoors = FindOutdoors(name)) {
        DrawOutdoors(raster, *outdoors);
    } else if (const Room* room = Named(rooms, name)) {
        DrawRoom(brush, *room, dice);
    } else if (name == tableTop) {
        DrawTableTop(brush, dice);
    } else if (const Below* below = Named(belows, name)) {
        below->cave ? DrawCave(brush, *below, dice) : DrawWater(brush, *below, dice);
    }
    return raster;
}

// Weather

static void DrawFalling(Brush& brush, uint32_t color, Dice& dice) {
    const float w = brush.Width(), h = brush.Height();
    for (int i = 0; i < 46; i++) {
        const float x = dice.Roll() * w, y = dice.Roll() * h, size = dice.Roll(2.5f, 6.5f);
        // White flakes are round; anything with another colour is 1.7 times as long as it is wide,
        // like a petal or a leaf.
        brush.Oval({x, y}, size * (color == 0xFFFFFF ? 1 : 1.7f), size, Hex(color, 0.8f), dice.Roll(0, 3));
    }
}

// Paints into the scene it is given, so a second call would darken it again. Rooms, the table top
// and places below have no weather and get only the shade towards the edges.
void DrawWeather(Raster& scene, std::string_view name) {
    Brush brush(scene);
    const float w = brush.Width(), h = brush.Height();
    Dice dice(99);
    if (const Outdoors* place = FindOutdoors(name)) {
        const Color light = Hex(place->light);
        // Multiplying can only darken, so this takes the scene towards the colour of the hour, and
        // `deep` says how far. The upper right, where sun and moon stand, gets the lighter colour.
        if (place->light) brush.Cover(Shading::Along({w, 0}, {0, h}, {Lit(light, 0.5f), light}), Blending::Multiply, place->deep);
        for (int i = 0; place->rays && i < 4; i++) {
            const float x = w * (0.5f + float(i) * 0.16f);
            Silhouette ray;
            ray.Move({x, 0}).Line({x + 60, 0}).Line({x - w * 0.2f, h * 0.9f}).Line({x - w * 0.34f, h * 0.9f});
            brush.Fill(ray, Shading::Along({0, 0}, {0, h * 0.88f}, {Hex(0xFFFBD0, 0.44f), Hex(0xFFFBD0, 0)}));
        }
        if (place->falls) DrawFalling(brush, place->falls, dice);
        for (int i = 0; place->floats && i < 24; i++) {
            const Vec2 at = dice.Place(0, h * 0.35f, w, h * 0.6f);
            const Color glow = Hex(place->floats);
            // Fades to nothing at the disc's own radius, so each has a soft glow and no edge.
            brush.Disc(at, 13, Shading::Around(at, 13, {glow, WithAlpha(glow, 0.33f), WithAlpha(glow, 0)}));
        }
    }
    // The first two colours are both clear, which leaves the middle of the picture as it is and
    // darkens only the outer part.
    brush.Cover(Shading::Around({w * 0.56f, h * 0.46f}, w * 0.78f, {Hex(0xFFFFFF, 0), Hex(0xFFFFFF, 0), Hex(0x3A1C4A, 0.23f)}));
}
