/*
 * Draws the pieces a map is put together from: ground tiles, the rims and walls where a ground
 * ends, water and seas, plants, roads, piers, a plaza, fog and clouds. Most ground pieces look
 * their colours up in one table by the name in their Options, while `cover` and `coast` choose the
 * code that adds marks or walls. Shapes and paints are functions of a point, which a Canvas fills
 * from back to front. Where pieces meet, their patterns repeat over a shared length or use a
 * common grid. Variety comes from seeds, and WorldDrawings hands out the table of names and
 * functions.
 */
#include <algorithm>
#include <array>
#include <cmath>
#include <iterator>
#include <numbers>
#include <stdexcept>
#include <utility>

#include "Canvas.h"
#include "Drawings.h"

// The land is laid from cells, 92 units wide and 52 high. All that belongs to a cell is drawn in the cell's own box, so
// that ground, edges and marks go to the same place; what hangs out of it is kept beside the native size.
static constexpr float cellWidth = 92, cellHeight = 52, wallHeight = 30;

// A diamond that touches the middles of its box's sides: (46, 0), (92, 26), (46, 52) and (0, 26).
// The corners of the box stay empty, and the boxes of adjoining cells overlap there.
static Shape CellShape() {
    return Polygon({{0, cellHeight / 2}, {cellWidth / 2, 0}, {cellWidth, cellHeight / 2}, {cellWidth / 2, cellHeight}});
}

namespace {
// Chooses what Tile lays over the base colour; Floor and Rim also look at it. Blades and Flowers
// both end in Plants, which tells them apart itself.
enum class Cover { Blades, Flowers, Slabs, Dunes, Planks, Rows, Rainbow, Paws };
// Chooses the wall that Edge draws. Clouds and Air have no water below them, so they get neither
// the shade on the water nor foam.
enum class Coast { Earth, Ice, Icing, Piles, Clouds, Air };

struct Ground {
    std::string_view name;
    uint32_t tones[2];  // neighbouring cells take turns
    uint32_t mark;      // blades, joints, ripples
    uint32_t lip;       // where it hangs over the earth
    uint32_t earth;
    Cover cover;
    Coast coast = Coast::Earth;
};
}

// Found by name, so the order of rows is free but the names must differ. A row without a coast
// gets Coast::Earth.
static constexpr Ground grounds[] = {
    {"grass", {0xABDF66, 0xA2D85A}, 0x78B932, 0x6DB035, 0xC08850, Cover::Blades},
    {"meadow", {0xABDF66, 0xA2D85A}, 0x78B932, 0x6DB035, 0xC08850, Cover::Flowers},
    {"sand", {0xF8E3A9, 0xF6E0A4}, 0xDDBB6E, 0xE2BF74, 0xC99A5E, Cover::Dunes},
    {"path", {0xE9CFA2, 0xE4C99A}, 0xBF9A66, 0xC29C67, 0xA97848, Cover::Slabs},
    {"stone", {0xD3D8E2, 0xCCD2DD}, 0x98A1B3, 0x9CA5B7, 0x858DA0, Cover::Slabs},
    {"snow", {0xF9FCFF, 0xF2F8FE}, 0xC6DAEE, 0xD3E4F4, 0x9DB2CC, Cover::Dunes, Coast::Ice},
    {"violet", {0xCFA9F3, 0xC8A0EE}, 0xA077CF, 0x9A70CB, 0x7C5C9C, Cover::Blades},
    {"thicket", {0x86AE62, 0x80A85E}, 0x55803A, 0x568A35, 0xA3774A, Cover::Blades},
    {"bramble", {0x6B8A58, 0x668454}, 0x3F5C36, 0x47702E, 0x8A6242, Cover::Blades},
    {"drift", {0xB4C9E0, 0xADC3DC}, 0x7E9ABB, 0x93AECB, 0x7F97B4, Cover::Dunes, Coast::Ice},
    {"scrub", {0xC9A066, 0xC39A60}, 0x94703C, 0x8E8A45, 0x94663A, Cover::Blades},
    {"jelly", {0xE88FB9, 0xE488B4}, 0xB85A88, 0xF3B3D0, 0xA65C7E, Cover::Dunes, Coast::Icing},
    {"autumn", {0xF6D876, 0xF0CE68}, 0xC2A03C, 0xD99A3E, 0xB97B4C, Cover::Blades},
    {"moss", {0x7CC46A, 0x75BE64}, 0x459044, 0x3F8C45, 0x8A6242, Cover::Blades},
    {"night", {0x8A93E0, 0x848CDA}, 0x565FB4, 0x5560B4, 0x4B4A80, Cover::Blades},
    {"dusk", {0x6268A6, 0x5E64A1}, 0x3C4180, 0x4A5090, 0x3E3D6E, Cover::Blades},
    {"dune", {0xF8D08A, 0xF4CA81}, 0xD4934A, 0xE2A55A, 0xC07440, Cover::Dunes},
    {"candy", {0xFFD6E8, 0xFFCEE4}, 0xF39AC4, 0xFFF4F9, 0xC98252, Cover::Dunes, Coast::Icing},
    {"cloud", {0xFFFFFF, 0xF8F9FF}, 0xC8D0F4, 0xFFFFFF, 0xB4C0EC, Cover::Dunes, Coast::Clouds},
    {"haze", {0xD0D6F0, 0xCAD0ED}, 0x97A2D6, 0xE2E7F9, 0xA4ADDA, Cover::Dunes, Coast::Clouds},
    {"rainbow", {0xFFFFFF, 0xFFFFFF}, 0xE6D8FA, 0xFFFFFF, 0xC9B8F0, Cover::Rainbow, Coast::Air},
    {"ice", {0xE2F4FE, 0xDAEFFC}, 0x9AC6E8, 0xC6E5F7, 0x7FB4DA, Cover::Slabs, Coast::Ice},
    {"biscuit", {0xF2CF98, 0xEEC88F}, 0xB98448, 0xFFF1DC, 0x9C6238, Cover::Slabs, Coast::Icing},
    {"cobble", {0xE6D3BE, 0xE0CCB6}, 0xA98C70, 0xB69878, 0x8F7058, Cover::Slabs},
    {"field", {0xC99663, 0xC4905C}, 0x94622F, 0x8F5F33, 0x8A5A34, Cover::Rows},
    {"planks", {0xDDAA70, 0xD8A469}, 0x8A5A30, 0xB57C45, 0x7A4E2C, Cover::Planks, Coast::Piles},
    {"paws", {0xFFF2D6, 0xF8DFB4}, 0xD9A878, 0xE8C08C, 0xC98A5E, Cover::Paws},
    {"soil", {0xB88A60, 0xAD7F55}, 0x8A5C34, 0x8A6238, 0x8A5A34, Cover::Planks},
    {"savanna", {0xF6D878, 0xEFCC66}, 0xC89A34, 0xD0A23C, 0xB07A40, Cover::Blades},
    {"clay", {0xEBA57C, 0xE2986E}, 0xB8683E, 0xC47A50, 0xA0583A, Cover::Dunes},
    {"swamp", {0x8FB58A, 0x82A97E}, 0x5C8560, 0x628A5E, 0x6A5A48, Cover::Blades},
    {"pond", {0x9ADFF2, 0x8AD5EC}, 0x4FA8CC, 0xB8E8F4, 0x86B4C4, Cover::Dunes},
    {"rosewater", {0xF9CBDB, 0xF4BED1}, 0xDC8FAE, 0xFBDDE7, 0xC08A9C, Cover::Dunes},
    {"tiles", {0xB9CBF2, 0xA6BBEA}, 0x7288C4, 0x8DA2D8, 0x66749E, Cover::Slabs},
};

// Falls back to grass when no ground is given, but throws for a name that isn't in the table. The
// reference points into a static table, so paints may keep using it.
static const Ground& FindGround(const Options& options) {
    const std::string_view name = options.Text("ground", "grass");
    const auto* ground = std::ranges::find(grounds, name, &Ground::name);
    if (ground == std::end(grounds)) throw std::runtime_error("no ground " + std::string(name));
    return *ground;
}

// Takes its value from a number and a seed instead of a running generator, so adding one draw
// doesn't shift the others. Callers scale it as a value from 0 to 1.
static float Chance(int number, uint32_t seed) {
    return Hills({float(number), 0}, 1, seed);
}

// Three blades from nearly one foot: the middle one upright, the outer two 0.7 as high and leaning
// out by 0.55 of the size. With a size of 10 the middle one becomes 8.5 to 11.5 high. `root` is
// the lower end, as y grows downwards.
static void Blades(Canvas& canvas, Point root, float size, Color color, uint32_t seed) {
    for (int i = -1; i <= 1; i++) {
        const float foot = root.x + float(i) * 0.5f;
        const float height = size * (i ? 0.7f : 1) * (0.85f + Chance(i + 2, seed) * 0.3f);
        const Point tip{root.x + float(i) * size * 0.55f, root.y - height};
        canvas.Fill(Polygon({{foot - 0.5f, root.y}, {foot + 0.5f, root.y}, tip}, 0.35f), color);
    }
}

// The shadow comes first and the heart last, so that the heart covers the inner ends of the
// petals. Five steps of 0.4 pi make a full turn, starting at the top; the smaller factors for y
// flatten the flower to the slanted view.
static void Flower(Canvas& canvas, Point centre, float size, Color petals, Color heart) {
    canvas.Fill(Oval({centre.x, centre.y + size * 0.7f}, size * 1.3f, size * 0.6f), Hex(0x3F7A18, 0.28f), 1);
    for (int i = 0; i < 5; i++) {
        const float angle = float(i) * 0.4f * std::numbers::pi_v<float>;
        const Point petal{centre.x + std::sin(angle) * size * 0.75f, centre.y - std::cos(angle) * size * 0.6f};
        canvas.Fill(Oval(petal, size * 0.55f, size * 0.48f), petals);
    }
    canvas.Fill(Oval(centre, size * 0.42f, size * 0.36f), heart);
}

// Flat stones with joints between them: a point belongs to the nearest of some scattered middles. After so many columns
// they come again.
static float Joint(Point at, uint32_t seed, int columns = 1 << 20) {
    // The start value 9 is larger than any distance to the middle in the point's own square, which
    // stays below 1.2, so it gets replaced.
    float nearest = 9, second = 9;
    // Looks at the point's own square and the eight around it, since the nearest middle may lie
    // across a border.
    for (int i = 0; i < 9; i++) {
        const int column = int(std::floor(at.x)) + i % 3 - 1, row = int(std::floor(at.y)) + i / 3 - 1;
        // Only the number that feeds Hills is wrapped, not the position, so distances stay right
        // across the seam. With 10 columns, column -1 becomes 9 and gets the same stone. Adding
        // `columns` first keeps the remainder from being negative there.
        const Point stone{float((column + columns) % columns), float(row)};
        const Point middle{float(column) + 0.2f + 0.6f * Hills(stone, 1, seed),
                           float(row) + 0.2f + 0.6f * Hills(stone, 1, seed + 1)};
        const float away = std::hypot(at.x - middle.x, at.y - middle.y);
        if (away < nearest)
            second = std::exchange(nearest, away);
        else
            second = std::min(second, away);
    }
    // On a joint both distances are equal. The result is 1 while they differ by less than about
    // 0.04 and falls to 0 at about 0.16, which gives the joint a soft edge.
    return std::clamp(1.4f - (second - nearest) * 9, 0.f, 1.f);
}

// Four boards to a cell, side by side with those of the next one.
static float Seam(Point p) {
    // Inside a cell this runs from 0 at the upper left edge to 4 at the lower right one. Whole
    // numbers fall on both edges, so the seams of adjoining cells meet.
    const float across = (p.x / cellWidth + p.y / cellHeight - 0.5f) * 4;
    return std::clamp(1.5f - std::abs(across - std::round(across)) * 16, 0.f, 1.f);
}

// Its colours run side by side in the direction of a cell's boards.
static Color OfRainbow(Point p) {
    static constexpr uint32_t colors[] = {0xFF9AA2, 0xFFC48A, 0xFFEE9A, 0xB2EBA0, 0x9ADCF8, 0xC4A8F6};
    // The clamp takes in points just outside the cell, and 5.99 keeps the stripe's index at 5 or
    // less.
    const float across = std::clamp((p.x / cellWidth + p.y / cellHeight - 0.5f) * 6, 0.f, 5.99f), next = across - std::floor(across);
    const size_t stripe = size_t(across);
    // A stripe keeps its own colour for three quarters of its width and then blends into the next.
    // At 2.875 the third and fourth colours are mixed half and half; the last one has no successor
    // and mixes with itself.
    return Mix(Hex(colors[stripe]), Hex(colors[std::min(stripe + 1, size_t(5))]), std::clamp(next * 4 - 3, 0.f, 1.f));
}

// Waves about 7 units apart, bent sideways by a second sine. Only crests above 0.5 are painted,
// and Hills makes them stronger in some places than in others.
static Paint Ripples(Color mark, uint32_t seed) {
    return [=](Point p) {
        const float wave = std::sin((p.y + 3 * std::sin(p.x / 9 + float(seed))) * 0.9f);
        return WithAlpha(mark, std::max(wave - 0.5f, 0.f) * 0.5f * Hills(p, 14, seed));
    };
}

// Light and darker spots, so that no two tones of ground look flat beside each other.
static Paint Mottle(Color mark, uint32_t seed) {
    return [=](Point p) {
        // Stretching y before the lookup makes the spots wider than high, close to the proportions
        // of a cell.
        const Point flat{p.x, p.y * 1.7f};
        const float height = Hills(flat, 17, seed) * 0.7f + Hills(flat, 7, seed) * 0.3f;
        // A height of 0.5 leaves the ground as it is. Above it white is added, at 0.75 with an
        // alpha of 0.07; below it the mark's colour is.
        return height > 0.5f ? Hex(0xFFFFFF, (height - 0.5f) * 0.28f) : WithAlpha(mark, (0.5f - height) * 0.3f);
    };
}

// Tries nine spots and skips those too near the cell's edge, so a cell may get fewer plants. That
// margin keeps roots off the neighbours. On a flower ground the spots 0, 3 and 6 bear flowers and
// the rest blades.
static void Plants(Canvas& canvas, const Ground& ground, uint32_t seed) {
    const Shape middle = Grown(CellShape(), -6);
    for (int i = 0; i < 9; i++) {
        const Point spot{8 + Chance(i, seed) * 76, 8 + Chance(i, seed + 7) * 38};
        if (middle(spot) > 0) continue;
        if (ground.cover == Cover::Flowers && i % 3 == 0) {
            Flower(canvas, spot, 3.1f, Hex(0xFFFFFF), Hex(0xFFC838));
        } else {
            Blades(canvas, spot, 4.5f, Hex(ground.mark, 0.55f), seed + uint32_t(i));
        }
    }
}

// Young corn in furrows, which go on in the next cell.
static void Corn(Canvas& canvas, const Ground& ground, uint32_t seed) {
    constexpr int rows = 4, plants = 5;
    canvas.Fill(CellShape(), [&](Point p) { return WithAlpha(Hex(ground.mark), Seam(p) * 0.45f); });
    for (int i = 0; i < rows * plants; i++) {
        // `across` puts each row midway between two seams. `along` starts at 0.9 and falls to 0.1,
        // which moves down the picture, so within a row nearer plants are drawn over farther ones.
        const float across = (float(i / plants) + 0.5f) / rows, along = 1 - (float(i % plants) + 0.5f) / plants;
        // Turns the two shares back into a point, the reverse of the sum used in Seam. The first
        // plant, 0.125 across and 0.9 along, stands at about (47.2, 7.9), with the 2 added to y.
        const Point root{(across + along) / 2 * cellWidth, (across - along + 1) / 2 * cellHeight + 2};
        canvas.Fill(Oval({root.x + 1, root.y + 0.4f}, 3.6f, 1.5f), Hex(0x5A3A1C, 0.35f), 0.8f);
        Blades(canvas, root, 7, Hex(i % 2 ? 0x8FBF45 : 0x7DB03A), seed + uint32_t(i));
        canvas.Fill(Oval({root.x, root.y - 6.8f}, 1.2f, 2), Hex(0xF4C95A));
    }
}

// Somebody with soft feet has come by.
static void Paw(Canvas& canvas, Color mark) {
    // One pad and four toes, mirrored about the cell's middle line. It sits 4 units low to leave
    // room for the toes above the pad.
    constexpr Point middle{cellWidth / 2, cellHeight / 2 + 4};
    canvas.Fill(Oval(middle, 8, 5), mark, 0.6f);
    for (auto [x, y] : {std::pair{-9.f, -5.f}, {-3.5f, -8.5f}, {3.5f, -8.5f}, {9.f, -5.f}})
        canvas.Fill(Oval({middle.x + x, middle.y + y}, 3, 2.2f), mark, 0.6f);
}

// Grown a little, so that no water shines through between two cells.
static Picture Tile(const Options& options) {
    const Ground& ground = FindGround(options);
    // Keeping only the lowest bit gives a valid index into the two tones for any whole number, so
    // a caller can pass a running cell number.
    const int tone = int(options.Number("tone", 0)) & 1;
    // The tone goes into the seed too, so two tiles with the same seed but different tones don't
    // show the same marks: seed 2 gives 65 or 72.
    const uint32_t seed = uint32_t(options.Number("seed", 0)) * 31 + uint32_t(tone) * 7 + 3;
    const Shape cell = CellShape(), grown = Grown(cell, 0.7f);
    const Color mark = Hex(ground.mark);
    Canvas canvas(cellWidth, cellHeight, 2);
    canvas.Fill(grown, Hex(ground.tones[tone])).Fill(Grown(cell, -2), Mottle(mark, seed), 5);
    if (ground.cover == Cover::Slabs) {
        constexpr float wide = 15;
        // Dividing by 15 makes stones about 15 units wide, and the factor 1.7 for y makes them
        // about 9 high, flat like the cell.
        canvas.Fill(cell, [=](Point p) { return WithAlpha(mark, Joint({p.x / wide, p.y / wide * 1.7f}, seed) * 0.5f); });
    } else if (ground.cover == Cover::Planks) {
        canvas.Fill(grown, [=](Point p) { return WithAlpha(mark, Seam(p) * 0.6f); });
    } else if (ground.cover == Cover::Rows) {
        Corn(canvas, ground, seed);
    } else if (ground.cover == Cover::Rainbow) {
        const bool goesLeft = options.Has("left");
        // Mirroring x turns the stripes from one diagonal of the cell to the other, for a rainbow
        // that runs the other way.
        canvas.Fill(grown, [=](Point p) { return OfRainbow({goesLeft ? cellWidth - p.x : p.x, p.y}); });
    } else if (ground.cover == Cover::Paws) {
        // The plain tile has no print; only a caller that passes "print" gets one, so that not
        // every cell is marked.
        if (options.Has("print")) Paw(canvas, Hex(ground.mark, 0.55f));
    } else if (ground.cover == Cover::Dunes) {
        canvas.Fill(Grown(cell, -3), Ripples(mark, seed), 4);
    } else {
        Plants(canvas, ground, seed);
    }
    return canvas.Fill(grown, Relief(cell, 2.2f, 0.09f, 0.04f)).Finish();
}

// A ground as the floor of a round stage, seen from the side: what is nearer is larger.
static Picture Floor(const Options& options) {
    // `wide` and `deep` are half sizes, the radii of the oval; the canvas is 640 by 84.
    constexpr float wide = 320, deep = 42, flat = 0.13f;
    constexpr Point middle{wide, deep};
    const Ground& ground = FindGround(options);
    const Color mark = Hex(ground.mark);
    const Shape floor = Oval(middle, wide - 1, deep - 1);
    // Maps a point of the picture to one on the ground. `near` grows from 0.8 at the back to 1.2
    // in front, and dividing by it makes patterns larger there: 44 units of ground cover about 53
    // at the front. Dividing by `flat` undoes the low angle of view.
    const auto onGround = [=](Point p) {
        const float near = 0.8f + 0.2f * p.y / deep;
        return Point{(p.x - middle.x) / near, (p.y - middle.y) / flat / near};
    };
    Canvas canvas(2 * wide, 2 * deep);
    canvas.Fill(floor, [=](Point p) {
        return Mix(Hex(ground.tones[0]), Hex(ground.tones[1]), std::abs(p.x - middle.x) / wide * 2);
    });
    // The mottle paint is made once and kept in the capture instead of being built anew for every
    // point.
    canvas.Fill(floor, [=, mottle = Mottle(mark, 5)](Point p) { return mottle(onGround(p)); }, 2);
    if (ground.cover == Cover::Slabs) {
        canvas.Fill(floor, [=](Point p) {
            const Point at = onGround(p);
            return WithAlpha(mark, Joint({at.x / 44 + 20, at.y / 44 + 20}, 3) * 0.5f);
        });
    } else if (ground.cover == Cover::Planks || ground.cover == Cover::Rows) {
        canvas.Fill(floor, [=](Point p) {
            // Uses only the ground's x, so the joints run from back to front and spread apart as
            // they come nearer.
            const float board = onGround(p).x / 34;
            return WithAlpha(mark, std::clamp(1.4f - std::abs(board - std::round(board)) * 24, 0.f, 1.f) * 0.6f);
        });
    } else if (ground.cover == Cover::Dunes) {
        canvas.Fill(floor, Ripples(mark, 4), 3);
    }
    // The cover is tested in the loop's head, so other grounds draw no blades. Of the 60 roots,
    // those less than 5 units inside the oval are dropped, which keeps plants off the rim.
    for (int i = 0; i < 60 && (ground.cover == Cover::Blades || ground.cover == Cover::Rows); i++) {
        const Point root{Chance(i, 3) * 2 * wide, 8 + Chance(i, 9) * (2 * deep - 12)};
        if (floor(root) < -5) Blades(canvas, root, 5, Hex(ground.cover == Cover::Rows ? 0x7DB03A : ground.mark, 0.7f), uint32_t(i));
    }
    return canvas.Finish();
}

// A ground runs out over its neighbour: ragged, and with blades where it grows. Drawn for the neighbour's upper right side,
// or its lower right one, in the neighbour's own box.
static Picture Rim(const Options& options) {
    const Ground& ground = FindGround(options);
    const bool isLower = options.Has("lower");
    const uint32_t seed = uint32_t(options.Number("seed", 0)) * 29 + 11;
    const Shape cell = Grown(CellShape(), 0.7f);
    constexpr float across = 45;  // units from one side to the other
    // The shape is given as a distance, below 0 inside. The lower side is the upper one with y
    // turned over, so one formula serves both.
    const Shape spill = [=](Point p) {
        const float x = p.x / cellWidth, y = (isLower ? cellHeight - p.y : p.y) / cellHeight;
        // On the upper right side, (46, 0) gives 0 along and (92, 26) gives 1, both with a depth
        // of 0. The opposite side has a depth of 1.
        const float along = x + y - 0.5f, deep = 0.5f - x + y;  // from 0 to 1, along the side and away from it
        // Falls to 0 over the last fifth at either end. There the reach is 4 units whatever the
        // seed, so rims with different seeds meet at the corners.
        const float middle = std::clamp(std::min(along, 1 - along) * 5, 0.f, 1.f);
        const float reach = 4 + middle * (5 * Hills({along * 40, 0}, 7, seed) + 4 * Hills({along * 40, 9}, 3, seed + 1));
        // `deep * across` turns the share into units, 45 being nearly the distance between
        // opposite sides. The maximum with the cell cuts off what would leave the neighbour's
        // diamond.
        return std::max(deep * across - reach, cell(p));
    };
    Canvas canvas(cellWidth, cellHeight, 2);
    canvas.Fill(Both(Grown(spill, 1.5f), cell), Hex(ground.mark, 0.35f), 3)
        .Fill(spill, Mix(Hex(ground.tones[0]), Hex(ground.tones[1]), 0.5f), 1);
    for (int i = 0; ground.cover == Cover::Blades && i < 7; i++) {
        // Each blade gets its own stretch of 0.11 and a chance place within it, so the seven stay
        // spread out and end before 0.89.
        const float along = 0.12f + (float(i) + Chance(i, seed)) * 0.11f, deep = 0.12f + 0.1f * Chance(i, seed + 4);
        // The reverse of the sums in `spill`: from the shares along and deep back to a point. Both
        // sides then move the root 2 units down.
        const float y = (along + deep) / 2 * cellHeight;
        const Point root{(0.5f + (along - deep) / 2) * cellWidth, isLower ? cellHeight - y + 2 : y + 2};
        Blades(canvas, root, 5.5f, Hex(i % 2 ? ground.lip : ground.mark, 0.9f), seed + uint32_t(i));
    }
    return canvas.Finish();
}

namespace {
// One side of a cell that falls off to the water. Points are told by how far they lie along the edge, from the cell's
// outer corner, and how far below it.
struct Wall {
    // A wall spans half a cell, 46 units, and its edge drops by 26 over that length.
    static constexpr float length = cellWidth / 2, slope = cellHeight / cellWidth;
    // Everything repeats over this, so that the next cell's wall goes on where this one ends.
    static constexpr float round = 2 * std::numbers::pi_v<float> / length;

    // The right wall is the left one mirrored: Along counts from the cell's right corner, so the
    // drawing code needs no second set of formulas.
    bool right;

    float Along(Point p) const { return right ? cellWidth - p.x : p.x; }
    // Takes off the edge's own height at that place. For the left wall, (20, 60) lies 20 along and
    // about 22.7 below the edge.
    float Below(Point p) const { return p.y - cellHeight / 2 - Along(p) * slope; }
    // The reverse of Along and Below, for placing stones and piles by their position on the wall.
    Point At(float along, float below) const {
        return {right ? cellWidth - along : along, cellHeight / 2 + along * slope + below};
    }
    // Between two lines, each a depth for each place along the edge.
    template <class Top, class Bottom>
    Shape Strip(Top top, Bottom bottom) const {
        // The wall is copied into the lambda because the Shape outlives this call, and often the
        // Wall it was made from.
        return [=, wall = *this](Point p) {
            const float x = wall.Along(p), y = wall.Below(p);
            // The strip goes 0.4 units past both ends, so adjoining walls overlap and show no gap.
            // The factor 0.87 turns a depth measured straight down into a distance square to the
            // sloping edge.
            return std::max({-0.4f - x, x - length - 0.4f, (top(x) - y) * 0.87f, (y - bottom(x)) * 0.87f});
        };
    }
};
}

static Paint Earth(Wall wall, Color earth) {
    return [=](Point p) {
        const float x = wall.Along(p), y = wall.Below(p), turn = x * Wall::round;
        // The layers are bent by whole waves per wall, one and three, so they meet those of the
        // next wall at the same height.
        const float layer = 0.5f + 0.5f * std::sin(y * 0.75f + 1.2f * std::sin(turn) + 0.6f * std::sin(turn * 3));
        // Hills doesn't repeat over a wall's length, so its share is faded out by half a wave that
        // is 0 at both ends.
        const float grain = std::sin(turn / 2) * Hills({x, y}, 5, 5);
        const Color lit = Mix(Mix(earth, Hex(0xFFFFFF), 0.1f), Mix(earth, Hex(0x3A1428), 0.26f), y / wallHeight);
        return Mix(lit, Hex(0x4A2414), 0.13f * layer + 0.12f * grain);
    };
}

// Strip wants a depth for each place; this gives it a straight line, parallel to the edge.
static auto Depth(float below) {
    return [=](float) { return below; };
}
// Where water laps against it
static float Shore(float x) { return wallHeight + 0.8f * std::sin(x * Wall::round * 2); }

// Full strength down to the shore's mean depth of 30, then fading to nothing at 39. Halfway, at
// 34.5, the alpha is 0.21.
static Paint ShadeOnWater(Wall wall) {
    return [=](Point p) { return Hex(0x1C6FA8, 0.42f * std::clamp((wallHeight + 9 - wall.Below(p)) / 9, 0.f, 1.f)); };
}

// Starts 0.8 above the shore line, so it overlaps the wall's foot. It must be drawn after the wall
// to be seen there.
static void Foam(Canvas& canvas, Wall wall, float height = 1.8f) {
    auto above = [](float x) { return Shore(x) - 0.8f; };
    auto below = [=](float x) { return Shore(x) + height + 0.5f * std::sin(x * Wall::round * 4); };
    canvas.Fill(wall.Strip(above, below), Hex(0xE9FBFF, 0.85f), 0.7f);
}

// Earth in layers with stones, and ground that hangs over.
static void EarthWall(Canvas& canvas, Wall wall, const Ground& ground) {
    // The right wall gets darker colours than the left, as if light came from the left. The other
    // walls do likewise.
    const Color earth = Mix(Hex(ground.earth), Hex(0x3A2050), wall.right ? 0.2f : 0);
    const Color lip = Mix(Hex(ground.lip), Hex(0x1E4A30), wall.right ? 0.16f : 0);
    // Two and three whole waves, so the fringe goes on in the next wall. It hangs between about 5
    // and 10 units down.
    auto fringe = [](float x) {
        return 7.5f + 1.6f * std::sin(x * Wall::round * 3) + 1.1f * std::sin(x * Wall::round * 2 + 1);
    };
    const Paint grass = [=](Point p) { return Mix(Mix(lip, Hex(0xFFFFFF), 0.14f), lip, wall.Below(p) / 7); };
    // Walls start one unit above the edge, so that no gap opens under the tile.
    canvas.Fill(wall.Strip(Depth(-1), Shore), Earth(wall, earth));
    // The stones keep clear of both ends of the wall, as a stone that crossed an end would be cut
    // there.
    for (auto [along, below, size] : {std::array{9.f, 21.f, 2.4f}, {27.f, 16.f, 3.8f}, {33.f, 21.f, 2.1f}}) {
        const Shape stone = Oval(wall.At(along, below), size, size * 0.62f);
        canvas.Fill(Moved(stone, 0, 0.8f), Hex(0x3A1C10, 0.35f), 0.8f)
            .Fill(stone, Mix(earth, Hex(0xFFF0DC), 0.28f))
            .Fill(stone, Relief(stone, 2, 0.3f, 0.2f));
    }
    // The shadow reaches 2.4 units farther down than the fringe. It is filled first, so just that
    // strip stays visible below the grass.
    auto underFringe = [=](float x) { return fringe(x) + 2.4f; };
    canvas.Fill(wall.Strip(Depth(-1), underFringe), Hex(0x4A2414, 0.34f), 1).Fill(wall.Strip(Depth(-1), fringe), grass);
}

// Drops or spikes that hang from the edge: how far down each reaches, and how pointed it is.
static auto Hanging(float edge, std::array<float, 5> lengths, float point) {
    return [=](float x) {
        constexpr float wide = Wall::length / 5;
        // Strip also asks for places outside the wall, so the index must be clamped. There `side`
        // passes 1, and the maximum with 0 below keeps pow from a negative base.
        const int number = std::clamp(int(x / wide), 0, 4);
        const float side = std::abs(x / wide - float(number) - 0.5f) * 2;
        return edge + lengths[size_t(number)] * std::pow(std::max(1 - std::pow(side, 1.6f), 0.f), point);
    };
}

// Clear ice with cracks, snow on its edge and icicles below that.
static void IceWall(Canvas& canvas, Wall wall, const Ground&) {
    const Color top = Hex(wall.right ? 0xA9D8F4 : 0xD4F0FC), foot = Hex(wall.right ? 0x4E9ACB : 0x7CBEE4);
    const Paint ice = [=](Point p) {
        const float x = wall.Along(p), y = wall.Below(p);
        // The waves repeat over the wall's length, while the two terms with y tilt the cracks in
        // opposite directions.
        const float crack = std::sin(x * Wall::round * 2 + y * 0.16f) + 0.5f * std::sin(x * Wall::round * 5 - y * 0.3f);
        // Only values above 0.75 show, which leaves narrow cracks; white makes up 0.275 of the
        // colour at most.
        return Mix(Mix(top, foot, y / wallHeight), Hex(0xFFFFFF), std::clamp(crack - 0.75f, 0.f, 0.5f) * 0.55f);
    };
    const auto icicles = Hanging(5, {9, 15, 6, 12, 8}, 1.5f);
    // Shadow 1.6 units longer than the icicles. The order below matters: ice, this shadow,
    // icicles, and last the snow that hides their upper ends.
    auto below = [=](float x) { return icicles(x) + 1.6f; };
    auto snow = [](float x) { return 5.5f + 1.2f * std::sin(x * Wall::round * 2) + 0.7f * std::sin(x * Wall::round * 5); };
    canvas.Fill(wall.Strip(Depth(-1), Shore), ice)
        .Fill(wall.Strip(Depth(-1), below), Hex(0x2F74AC, 0.4f), 1)
        .Fill(wall.Strip(Depth(-1), icicles), Hex(wall.right ? 0xD3ECFA : 0xF2FBFF))
        .Fill(wall.Strip(Depth(-1), snow), Hex(wall.right ? 0xE4EFFA : 0xFFFFFF));
}

// Cake with a layer of cream, and icing that runs down.
static void IcingWall(Canvas& canvas, Wall wall, const Ground& ground) {
    const Color cake = Mix(Hex(0xD99A58), Hex(0x6A2A50), wall.right ? 0.2f : 0);
    const Color icing = Mix(Mix(Hex(ground.tones[0]), Hex(ground.mark), 0.25f), Hex(0x7A2A6A), wall.right ? 0.14f : 0);
    const Paint crumbs = [=](Point p) {
        const float y = wall.Below(p), grain = Hills({wall.Along(p), y}, 3, 9);
        return Mix(Mix(cake, Hex(0xFFE6B8), grain * 0.25f), Hex(0x7A3A1C), 0.4f * std::clamp(y / wallHeight, 0.f, 1.f));
    };
    // The exponent 0.5 gives blunt drops, as of something thick that runs down.
    const auto drops = Hanging(6, {7, 3, 11, 4, 6}, 0.5f);
    auto below = [=](float x) { return drops(x) + 1.8f; };
    // The cream layer goes on before the icing and its shadow, so a long drop, down to 17 units,
    // stays above it and the cake shows between.
    canvas.Fill(wall.Strip(Depth(-1), Shore), crumbs)
        .Fill(wall.Strip(Depth(19), Depth(23.5f)), Hex(wall.right ? 0xF3D9E4 : 0xFFF6EE), 0.6f)
        .Fill(wall.Strip(Depth(-1), below), Hex(0x6A2A20, 0.34f), 1)
        .Fill(wall.Strip(Depth(-1), drops), icing)
        .Fill(wall.Strip(Depth(0.5f), Depth(2.6f)), Hex(0xFFFFFF, 0.5f), 0.8f);
}

// A pier: boards on piles, with dark water below them.
static void PileWall(Canvas& canvas, Wall wall, const Ground& ground) {
    const Color wood = Mix(Hex(ground.earth), Hex(0x2A1840), wall.right ? 0.24f : 0);
    // Darkest under the boards, down to 7.5 units, and weaker towards the shore: at 30 the alpha
    // is 0.18.
    const Paint dark = [=](Point p) { return Hex(0x0C3A64, 0.72f * std::clamp(1.25f - wall.Below(p) / wallHeight, 0.f, 1.f)); };
    canvas.Fill(wall.Strip(Depth(-1), Shore), dark, 0.5f);
    for (float along : {7.f, 30.f}) {
        // The pile's head lies 4 units down, behind the boards that are filled later and reach to
        // 7.5.
        const Point head = wall.At(along, 4), foot = wall.At(along, wallHeight + 1);
        const Shape pile = Stroke(head, foot, 7);
        canvas.Fill(Oval(foot, 7.5f, 3), Hex(0xE9FBFF, 0.8f), 1)
            .Fill(pile, Mix(wood, Hex(0xFFFFFF), 0.06f))
            .Fill(Stroke({head.x - 1.6f, head.y}, {foot.x - 1.6f, foot.y}, 1.6f), Hex(0xFFE2B8, 0.35f), 0.8f);
    }
    // The boards' shadow falls on the piles, so it comes after them and before the boards
    // themselves.
    canvas.Fill(wall.Strip(Depth(6), Depth(11)), Hex(0x1E0E08, 0.4f), 1.5f)
        .Fill(wall.Strip(Depth(-1), Depth(7.5f)), Mix(wood, Hex(ground.lip), 0.5f))
        .Fill(wall.Strip(Depth(-1), Depth(1.6f)), Hex(0xFFE6C0, 0.55f), 0.6f);
}

// Nothing below but air: it hangs down in soft lobes.
static void CloudWall(Canvas& canvas, Wall wall, const Ground&) {
    const Color light = Hex(wall.right ? 0xE6EAFC : 0xFFFFFF), shade = Hex(wall.right ? 0xA4B4EA : 0xBECBF4);
    // The lobes are placed evenly about the wall's middle, 2 and 44 or 8 and 38 units along with
    // equal sizes, so that adjoining walls match. The lower ones come first and the upper ones
    // cover their tops.
    for (auto [along, below, size] : {std::array{2.f, 15.f, 12.f}, {44.f, 15.f, 12.f}, {15.f, 19.f, 13.f}, {31.f, 18.f, 14.f},
                                      {8.f, 7.f, 12.f}, {24.f, 8.f, 13.f}, {38.f, 7.f, 12.f}}) {
        const Point middle = wall.At(along, below);
        const Paint soft = [=](Point p) { return Mix(light, shade, std::clamp((p.y - middle.y) / size * 0.6f + 0.35f, 0.f, 1.f)); };
        canvas.Fill(Oval(middle, size, size * 0.8f), soft, 1.6f);
    }
}

// The island's side towards the water, below a cell's lower left or lower right edge
static Picture Edge(const Options& options) {
    const Ground& ground = FindGround(options);
    // Any side other than "right" is drawn as the left one.
    const Wall wall{options.Text("side", "left") == "right"};
    Canvas canvas(cellWidth, cellHeight, 50);
    if (ground.coast == Coast::Air) {
        const Color side = Hex(wall.right ? 0xC4A8F6 : 0xF7A6C4);
        canvas.Fill(wall.Strip(Depth(-1), Depth(7)), Mix(side, Hex(0x6A5AB8), 0.2f));
        return canvas.Finish();
    }
    // Leaves before the shade on the water is drawn, as there is no water under a cloud.
    if (ground.coast == Coast::Clouds) {
        CloudWall(canvas, wall, ground);
        return canvas.Finish();
    }
    // Starts 4 units above the shore's mean depth and is filled before the wall, which covers that
    // upper part. So no bright line is left between wall and shade.
    canvas.Fill(wall.Strip(Depth(wallHeight - 4), Depth(wallHeight + 9)), ShadeOnWater(wall));
    if (ground.coast == Coast::Piles) {
        PileWall(canvas, wall, ground);
        return canvas.Finish();
    }
    (ground.coast == Coast::Ice ? IceWall : ground.coast == Coast::Icing ? IcingWall : EarthWall)(canvas, wall, ground);
    // Comes after the wall, so that it laps over the foot. Piles have left by now, since PileWall
    // draws foam around each pile.
    Foam(canvas, wall, ground.coast == Coast::Ice ? 2.6f : 1.8f);
    return canvas.Finish();
}

static Picture Water(const Options&) {
    return Canvas(256, 256, 0, 1).Cover(Radial({128, 118}, 176, Hex(0x74D3F2), Hex(0x37A3DA))).Finish();
}

namespace {
// The open sea fills the screen: far water above, deep water below, and where the sun or the moon stands.
struct Sea {
    std::string_view name;
    uint32_t far, middle, deep;
    uint32_t light, dusk;  // near the sun, and around that
    // A share of the width, from 0 to 1. The height isn't stored: OpenSea puts the light at the
    // upper edge.
    float sun;             // from left to right
};
}

static constexpr Sea seas[] = {
    {"snow", 0x86CBD9, 0x3E93B8, 0x1D5C8E, 0xFFD3B4, 0xF3BFCB, 0.17f},
    {"harbour", 0x9ADBE6, 0x3C9FC9, 0x1E6CA6, 0xFFE9B4, 0xC9E6D8, 0.84f},
    {"desert", 0x9BE8DA, 0x3CC0C2, 0x1B8DAE, 0xFFE3A0, 0xF6E0AE, 0.78f},
    {"jungle", 0x9BE6BE, 0x35B3A2, 0x137A88, 0xFFF5B4, 0xCDEFB0, 0.2f},
    {"woods", 0x9CCBD2, 0x4A9DB8, 0x2A6A92, 0xFFC98C, 0xF0C2A6, 0.82f},
    {"fair", 0xA8CBF8, 0x6BA6EA, 0x4A74CC, 0xFFD0C0, 0xEDBFE4, 0.24f},
    {"sweets", 0xFFD3EA, 0xEFA6DA, 0xB983DC, 0xFFF4C4, 0xFFDDD8, 0.2f},
    {"night", 0x5F66C2, 0x3B459C, 0x212A6C, 0xD9DCFF, 0x8F95E6, 0.8f},
    {"sky", 0xCBE5FF, 0xA6CCF9, 0x86A9EC, 0xFFEBCB, 0xF9D3EC, 0.2f},
    {"garden", 0xB0EAF2, 0x5CC3E4, 0x3195CC, 0xFFF8CC, 0xDDF4D4, 0.84f},
    {"castle", 0xA2D6F4, 0x4FA1DC, 0x2D69B2, 0xFFEBC6, 0xD8D8F0, 0.18f},
};

// Throws for a sea that isn't in the table. The paint keeps a pointer to the found row, which
// stays valid because the table is static.
static Picture OpenSea(const Options& options) {
    constexpr float side = 256;
    const std::string_view name = options.Text("of");
    const auto* sea = std::ranges::find(seas, name, &Sea::name);
    if (sea == std::end(seas)) throw std::runtime_error("no sea " + std::string(name));
    const Paint water = [=](Point p) {
        constexpr float near = 0.45f;  // where the middle tone lies
        // The distance from the light, in shares of the side. Shrinking the downward part lets the
        // glow reach farther down than to the sides.
        const float down = p.y / side, away = std::hypot(p.x / side - sea->sun, down * 0.62f);
        const Color depth = down < near ? Mix(Hex(sea->far), Hex(sea->middle), down / near)
                                        : Mix(Hex(sea->middle), Hex(sea->deep), (down - near) / (1 - near));
        // 1 at the light itself and 0 from `reach` on. The wide dusk glow is mixed in first and
        // the smaller light over it: at a distance of 0.33 the dusk has about a third and the
        // light nothing.
        const auto fading = [=](float reach) { return std::pow(std::clamp(1 - away / reach, 0.f, 1.f), 1.4f); };
        return Mix(Mix(depth, Hex(sea->dusk), 0.9f * fading(0.66f)), Hex(sea->light), fading(0.3f));
    };
    return Canvas(side, side, 0, 1).Cover(water).Finish();
}

// Shallow water shines around a coast; each cell there adds to it.
static Picture Shallows(const Options&) {
    // Both ovals are faint and larger than the cell, because those of adjoining cells overlap and
    // add up.
    return Canvas(cellWidth, cellHeight, 72, 1)
        .Fill(Oval({46, 56}, 58, 34), Hex(0xA6F0EE, 0.2f), 22)
        .Fill(Oval({46, 56}, 52, 30), Hex(0xEFFFFF, 0.3f), 5)
        .Finish();
}

// A cell of open water where it catches the light
static Picture Glint(const Options& options) {
    const uint32_t seed = uint32_t(options.Number("seed", 0)) * 17 + 2;
    Canvas canvas(cellWidth, cellHeight, 0, 1);
    for (int i = 0; i < 2; i++)
        canvas.Fill(Oval({30 + Chance(i, seed) * 32, 14 + float(i) * 20}, 12 + Chance(i, seed + 3) * 16, 1.3f), Hex(0xFFFFFF, 0.26f), 0.8f);
    return canvas.Finish();
}

// A few thin waves that catch the light.
static Picture Streak(const Options&) {
    Canvas canvas(160, 32);
    for (int i = 0; i < 3; i++) {
        // The remainders scatter the waves without chance: they start at 18, 55 and 42 and are 92,
        // 63 and 74 wide.
        const float left = 18 + float(i * 37 % 50), width = 92 - float(i * 29 % 40), y = 8 + float(i) * 8;
        const Shape wave = [=](Point p) {
            const float part = std::clamp((p.x - left) / width, 0.f, 1.f);
            const float half = 1.5f * std::sin(part * std::numbers::pi_v<float>);
            // The half width is 0 at both ends, so the wave tapers off. Beyond the ends it stays
            // 0, which would leave a hairline across the canvas; adding 1 there puts those points
            // outside.
            return std::abs(p.y - y - 1.4f * std::sin(p.x / 11 + float(i) * 2)) - half + (part > 0 && part < 1 ? 0 : 1);
        };
        canvas.Fill(wave, Hex(0xFFFFFF, 0.55f), 0.6f);
    }
    return canvas.Finish();
}

static Picture Tuft(const Options& options) {
    // Uses the lip's colour, so a tuft matches the overhanging edge of its ground. The three
    // bunches have different seeds to differ in height.
    const Color color = Hex(FindGround(options).lip);
    const uint32_t seed = uint32_t(options.Number("seed", 0));
    Canvas canvas(24, 20);
    canvas.Fill(Oval({12, 17}, 8, 2), Hex(0x2F6A12, 0.3f), 1.5f);
    Blades(canvas, {8, 17}, 9, Mix(color, Hex(0x2F6A12), 0.2f), seed);
    Blades(canvas, {15, 17.5f}, 11, color, seed + 3);
    Blades(canvas, {11.5f, 18}, 8, Mix(color, Hex(0xF4FF9A), 0.35f), seed + 5);
    return canvas.Finish();
}

static Picture Daisies(const Options& options) {
    const uint32_t seed = uint32_t(options.Number("seed", 0));
    static constexpr uint32_t petals[] = {0xFFFFFF, 0xFFA9CC, 0xFFE05A, 0xC9B2FF};
    // The seed picks the petals' colour as well as the blades' heights, so seeds 1 and 5 share a
    // colour. Yellow petals get an orange heart, since the usual yellow one would hardly show.
    const Color color = Hex(petals[seed % 4]), heart = Hex(seed % 4 == 2 ? 0xE8862B : 0xFFC838);
    Canvas canvas(32, 24);
    Blades(canvas, {16, 19}, 7, Hex(0x6DB035), seed);
    Flower(canvas, {9, 10}, 4, color, heart);
    Flower(canvas, {22, 8}, 3.4f, color, heart);
    Flower(canvas, {18, 17}, 4.4f, color, heart);
    return canvas.Finish();
}

// A low bush, some with flowers.
static Picture Bush(const Options& options) {
    // The first entry, 0, means a bush without flowers, so black can't be used as a flower colour
    // here.
    static constexpr uint32_t petals[] = {0, 0xFFFFFF, 0xFF9CC4, 0xFFE36E};
    const uint32_t flowers = petals[int(options.Number("seed", 0)) % 4];
    Canvas canvas(44, 32);
    canvas.Fill(Oval({23, 26}, 17, 4.6f), Hex(0x2F5A18, 0.34f), 2);
    for (auto [x, y, size] : {std::array{13.f, 20.f, 8.f}, {31.f, 20.f, 7.6f}, {22.f, 16.f, 10.f}}) {
        const Shape leaves = Oval({x, y}, size, size * 0.86f);
        canvas.Fill(leaves, Radial({x - size * 0.3f, y - size * 0.5f}, size * 1.5f, Hex(0xAEE56A), Hex(0x468F2A)));
    }
    if (flowers)
        for (auto [x, y] : {std::array{11.f, 17.f}, {19.f, 10.f}, {27.f, 14.f}, {33.f, 19.f}, {20.f, 20.f}})
            canvas.Fill(Oval({x, y}, 2.1f, 1.9f), Hex(flowers)).Fill(Oval({x, y}, 0.8f, 0.7f), Hex(0xE8862B));
    return canvas.Finish();
}

static Picture Pebbles(const Options&) {
    Canvas canvas(32, 20);
    // Listed from back to front: the stones that stand lower in the picture are drawn over the
    // others.
    for (auto [x, y, size] : {std::array{10.f, 10.f, 5.f}, {20.f, 12.f, 6.5f}, {13.f, 15.f, 3.5f}}) {
        const Shape stone = Oval({x, y}, size, size * 0.66f);
        canvas.Fill(Moved(stone, 0, 1.5f), Hex(0x2F5A18, 0.35f), 1.2f)
            .Fill(stone, Hex(0xC9CED8))
            .Fill(stone, Relief(stone, 4, 0.7f, 0.25f));
    }
    return canvas.Finish();
}

// A piece of road seen from above, that goes on where it ends. Its borders swing a little to both sides.
static constexpr float roadLength = 128, roadWidth = 64;

// The borders swing by two and five whole waves per 128 units, so a piece fits onto its own end.
// `side` shifts the waves, which keeps the two borders from being mirror images; a swing of 0
// gives a straight band.
static Shape Lane(float half, float swing) {
    constexpr float round = 2 * std::numbers::pi_v<float> / roadLength;
    return [=](Point p) {
        const float side = p.y > roadWidth / 2 ? 1 : 0;
        const float border = std::sin(p.x * round * 2 + side * 2) * 0.6f + std::sin(p.x * round * 5 + side) * 0.4f;
        return std::abs(p.y - roadWidth / 2) - half - swing * border;
    };
}

static Picture RoadPiece(const Options& options) {
    const Ground& ground = FindGround(options);
    const Color light = Hex(ground.tones[0]), mark = Hex(ground.mark);
    const Shape lane = Lane(22, 1.2f);
    // The length 128 divided by 12.8 gives exactly 10 columns, the number after which Joint
    // repeats. Change one and the other must follow, or the stones break off at the seam.
    const Paint stones = [=](Point p) { return WithAlpha(mark, Joint({p.x / 12.8f, p.y / 11}, 5, 10) * 0.42f); };
    const Paint worn = [=](Point p) {
        // 0 along the middle and 1 at the mean border, so the lightest, most worn strip runs down
        // the centre.
        const float side = std::abs(p.y - roadWidth / 2) / 22;
        return Hex(0xFFFFFF, 0.34f * std::clamp(1 - side * side, 0.f, 1.f));
    };
    return Canvas(roadLength, roadWidth).Fill(lane, light, 1).Fill(lane, worn).Fill(Grown(lane, -1), stones, 1.5f).Finish();
}

// Uses wider lanes than RoadPiece's 22, so a border stays visible when it is laid below the road.
// The waves run in step with the road's, only swinging farther.
static Picture RoadEdge(const Options& options) {
    const Ground& ground = FindGround(options);
    return Canvas(roadLength, roadWidth)
        .Fill(Lane(25.5f, 1.6f), Hex(0x3F6A1E, 0.34f), 4)
        .Fill(Lane(24.4f, 1.4f), Hex(ground.lip), 0.8f)
        .Finish();
}

// Boards laid across two beams.
static Picture PierPiece(const Options&) {
    // Ten boards to a piece, a whole number, so the joints go on evenly in the next piece.
    constexpr float board = roadLength / 10;
    const Shape deck = Lane(21, 0);
    const Paint boards = [](Point p) {
        const int number = int(p.x / board);
        const float part = p.x / board - float(number), grain = 0.5f + 0.5f * std::sin(p.y * 0.9f + float(number) * 2);
        const Color wood = Mix(Hex(0xE2B27A), Hex(0xC98F55), 0.6f * Chance(number, 9) + 0.3f * grain);
        // The first 0.13 of a board, about 1.7 units, is the dark gap. The stretch up to 0.3 is
        // lightened as the board's lit edge.
        return part < 0.13f ? Hex(0x7A4E2C) : Mix(wood, Hex(0xFFFFFF), part < 0.3f ? 0.18f : 0);
    };
    return Canvas(roadLength, roadWidth)
        .Fill(Lane(22.5f, 0), Hex(0x8A5A30), 0.6f)
        .Fill(deck, boards)
        .Finish();
}

static Picture PierEdge(const Options&) {
    // A post 9 units wide every 64, so two to a piece; between them the colour is only faint.
    const Paint posts = [](Point p) { return std::fmod(p.x, roadLength / 2) < 9 ? Hex(0x5E3A1E) : Hex(0x5E3A1E, 0.35f); };
    return Canvas(roadLength, roadWidth).Fill(Lane(24, 0), Hex(0x1C5F8F, 0.4f), 5).Fill(Lane(22, 0), posts, 0.6f).Finish();
}

namespace {
// Stones in a ring, from one part of the radius to another.
struct Ring {
    // Shares of the plaza's radius. In the table each ring starts where the one before ends and
    // the last ends at 1, because the lookup uses the first ring found without a check.
    float inner, outer;
    int stones;
    uint32_t color;
};
}

// A round square, as wide as five cells: rings of stones about its middle.
static Picture Plaza(const Options&) {
    static constexpr Ring rings[] = {{0, 0.3f, 9, 0xE8B48E},        {0.3f, 0.6f, 16, 0xF6E4C4}, {0.6f, 0.68f, 32, 0xE3A98A},
                                     {0.68f, 0.93f, 26, 0xF3DDB6}, {0.93f, 1, 44, 0xD0A973}};
    constexpr Point middle{172, 98};
    constexpr float radiusX = 166, radiusY = 94;
    const Paint stones = [=](Point p) {
        // Capping at 0.999 makes sure that the last ring, which ends at 1, is found for points on
        // or beyond the rim too.
        const float x = (p.x - middle.x) / radiusX, y = (p.y - middle.y) / radiusY, away = std::min(std::hypot(x, y), 0.999f);
        const auto* ring = std::ranges::find_if(rings, [=](const Ring& r) { return away < r.outer; });
        const float turn = (std::atan2(y, x) / (2 * std::numbers::pi_v<float>) + 0.5f) * float(ring->stones);
        // A point exactly at the end of the turn gives `stones` itself; the remainder makes it 0,
        // the stone on the other side of that joint.
        const int number = int(turn) % ring->stones;
        // The nearer of a stone's two side joints, as an arc length: the share of a turn times
        // 6.28 times the radius.
        const float across = std::min(turn - std::floor(turn), std::ceil(turn) - turn) / float(ring->stones) * 6.28f * away;
        // The ring around the centre has no inner joint, so 1 is added to take that distance out
        // of the minimum.
        const float joint = std::min({across, away - ring->inner + (ring->inner > 0 ? 0 : 1), ring->outer - away}) * radiusX;
        const Color stone = Mix(Hex(ring->color), Hex(0xFFFFFF), 0.3f * Chance(number, uint32_t(ring->stones)));
        return Mix(Hex(0xB98F5E), stone, std::clamp(joint / 1.6f, 0.35f, 1.f));
    };
    const Shape round = Oval(middle, radiusX, radiusY);
    return Canvas(middle.x * 2, middle.y * 2).Fill(round, stones).Fill(round, Relief(round, 5, 0.3f, 0.1f)).Finish();
}

static Picture PlazaEdge(const Options&) {
    // The middle differs from Plaza's by 12 and 10 units. The two pictures therefore have to be
    // laid with their middles together, not their corners; 5 units of rim then show at the sides
    // and 4 above and below.
    constexpr Point middle{184, 108};
    return Canvas(middle.x * 2, middle.y * 2)
        .Fill(Oval(middle, 175, 101), Hex(0x3F6A1E, 0.36f), 5)
        .Fill(Oval(middle, 171, 98), Hex(0xC29C67), 0.6f)
        .Finish();
}

namespace {
// The defaults are those of a cloud. `relief` scales how strongly the place within a lobe decides
// between light and dark.
struct Tones {
    uint32_t light = 0xFFFFFF, dark = 0xC9DBF4;
    float relief = 1;
};
}

// A round part of a cloud, white above and bluish below, or of a treetop; it melts away towards `foot`.
static void Lobe(Canvas& canvas, Point centre, float size, float foot, Tones tones = {}) {
    const Paint shade = [=](Point p) {
        const float low = (p.y - centre.y) / size, side = (p.x - centre.x) / size;
        // 0.26 in the centre, less towards the upper left and more towards the lower right, so
        // lobes look lit from the upper left.
        const float dark = std::clamp((low * 0.46f + side * 0.12f) * tones.relief + 0.26f, 0.f, 1.f);
        // Opaque until 30 units above `foot`, then fading to nothing at it. With the fog's foot at
        // 72 the fade begins at y = 42.
        return WithAlpha(Mix(Hex(tones.light), Hex(tones.dark), dark), std::clamp((foot - p.y) / 30, 0.f, 1.f));
    };
    canvas.Fill(Oval(centre, size, size * 0.86f), shade, 2.2f);
}

// One for each hidden cell, laid from back to front; its foot melts away. The same shapes in green are a wood from above.
static Picture FogCloud(const Options& options) {
    const Tones tones = options.Has("wood") ? Tones{0x5FB384, 0x1E6549, 1.5f} : Tones{};
    const uint32_t seed = uint32_t(options.Number("seed", 0)) * 13 + 1;
    constexpr float middle = cellWidth / 2, foot = 72;
    Canvas canvas(cellWidth, cellHeight, 64);
    for (int i = 0; i < 4; i++) {
        const float x = middle - 48 + float(i) * 32 + Chance(i, seed) * 10 - 5;
        // Lobes farther from the middle sit lower, so that the back row follows the falling upper
        // edges of the cell.
        const float y = std::abs(x - middle) * 0.22f - Chance(i, seed + 2) * 10;
        Lobe(canvas, {x, y}, 24 + Chance(i, seed + 3) * 9, foot, tones);
    }
    // From the outside to the middle, so that the middle lobe lies in front and the cloud looks
    // round.
    for (int i : {0, 4, 1, 3, 2}) {
        const float x = middle - 68 + float(i) * 34 + Chance(i, seed + 5) * 10 - 5;
        const float size = 27 + Chance(i, seed + 8) * 8 - std::abs(x - middle) * 0.06f;
        Lobe(canvas, {x, 30 - Chance(i, seed + 7) * 8}, size, foot, tones);
    }
    return canvas.Finish();
}

// What a cloud in the sky throws over the land
static Picture CloudShadow(const Options&) {
    const Shape cloud = Either(Oval({108, 66}, 78, 27), Oval({168, 48}, 58, 22), 12);
    return Canvas(256, 112, 0, 1).Fill(cloud, Hex(0x35408A, 0.17f), 26).Finish();
}

// A little smoke, as from work or a vanishing thing.
static Picture Puff(const Options&) {
    Canvas canvas(96, 96);
    // The large middle lobe comes last and covers where the others meet. With the foot at 200, far
    // below the canvas, none of them fades.
    for (auto [x, y, size] : {std::array{34.f, 34.f, 20.f},
                              {60.f, 32.f, 22.f},
                              {22.f, 54.f, 17.f},
                              {74.f, 54.f, 18.f},
                              {36.f, 64.f, 21.f},
                              {60.f, 66.f, 20.f},
                              {48.f, 50.f, 24.f}})
        Lobe(canvas, {x, y}, size, 200);
    return canvas.Finish();
}

// These names are how a piece is asked for; the order of rows carries no meaning here.
static constexpr Drawing pieces[] = {
    {"tile", Tile},
    {"rim", Rim},
    {"floor", Floor},
    {"edge", Edge},
    {"water", Water},
    {"sea", OpenSea},
    {"shallows", Shallows},
    {"glint", Glint},
    {"streak", Streak},
    {"tuft", Tuft},
    {"daisies", Daisies},
    {"bush", Bush},
    {"pebbles", Pebbles},
    {"road", RoadPiece},
    {"road_edge", RoadEdge},
    {"pier", PierPiece},
    {"pier_edge", PierEdge},
    {"plaza", Plaza},
    {"plaza_edge", PlazaEdge},
    {"fog_cloud", FogCloud},
    {"puff", Puff},
    {"cloud_shadow", CloudShadow},
};

// The span refers to the static table, so it stays valid for the whole run.
std::span<const Drawing> WorldDrawings() {
    return pieces;
}
