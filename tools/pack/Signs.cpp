/*
 * Draws small interface pictures, from a close button and a lock to a ribbon and a panel's tabs,
 * as filled shapes laid over each other on a Canvas. A drawing function builds its shapes in the
 * picture's own units, with y growing downwards, and fills them from back to front, since later
 * fills cover earlier ones. Solid adds the shared look of a rounded body, and Finish yields the
 * picture that is returned. The table at the end ties names to drawings, and SignDrawings hands it
 * out.
 */
#include "Canvas.h"
#include "Drawings.h"

// Signs are small enough to be written out: each is a few shapes over each other, from its shadow to its shine.

static constexpr Color shadow = Hex(0x2A1A10, 0.35f);

// `reach` counts along x and y, not along the stroke: around the centre 32 a reach of 8 puts the
// ends on the corners of the square from 24 to 40.
static Shape Cross(Point centre, float reach, float width) {
    return Either(Stroke({centre.x - reach, centre.y - reach}, {centre.x + reach, centre.y + reach}, width),
                  Stroke({centre.x + reach, centre.y - reach}, {centre.x - reach, centre.y + reach}, width));
}

// A shape with a body: lit above, darker below.
static void Solid(Canvas& canvas, const Shape& shape, const Paint& paint, float width) {
    canvas.Fill(shape, paint).Fill(shape, Relief(shape, width, 0.65f, 0.22f));
}

static Picture Close(const Options&) {
    const Box front{0, 0, 64, 64};
    // The radius shrinks by the same 5 units as the box, from 22 to 17, so that the white rim
    // keeps its width around the corners.
    const Shape fill = RoundBox(front.Inset(5), 17), cross = Cross({32, 32}, 8, 7);
    Canvas canvas(64, 69, 12);
    // The front's box moved down by 5 gives the button its visible side, which is why a front of
    // 64 needs a canvas 69 high.
    canvas.Fill(RoundBox(front.Moved(0, 8), 22), shadow, 9)
        .Fill(RoundBox(front.Moved(0, 5), 22), Vertical(52, Hex(0xA82D1C), 69, Hex(0x8C2213)))
        .Fill(RoundBox(front, 22), Vertical(30, Hex(0xFFFFFF), 64, Hex(0xFBE9E4)));
    Solid(canvas, fill, Vertical(5, Hex(0xFF9D8A), 59, Hex(0xE8452F)), 8);
    canvas.Fill(Moved(cross, 0, 2), Hex(0xA82D1C, 0.7f), 1).Fill(cross, Hex(0xFFFFFF));
    return canvas.Finish();
}

static Picture Plus(const Options&) {
    const Shape fill = Disc({16, 16}, 13);
    const Shape plus = Either(Stroke({10.5f, 16}, {21.5f, 16}, 4.5f), Stroke({16, 10.5f}, {16, 21.5f}, 4.5f));
    Canvas canvas(32, 32, 2);
    canvas.Fill(Disc({16, 16}, 16), Hex(0x3A8A1B));
    Solid(canvas, fill, Vertical(3, Hex(0xA4E95B), 29, Hex(0x4FB52A)), 4);
    canvas.Fill(Moved(plus, 0, 1), Hex(0x2F7714, 0.6f), 0.8f).Fill(plus, Hex(0xFFFFFF));
    return canvas.Finish();
}

static Picture RedDot(const Options&) {
    const Shape fill = Disc({13, 13}, 9.5f);
    Canvas canvas(26, 26, 5);
    canvas.Fill(Disc({13, 15}, 12), shadow, 4).Fill(Disc({13, 13}, 13), Hex(0xFFFFFF));
    Solid(canvas, fill, Vertical(3, Hex(0xF5514B), 23, Hex(0xDB1F1F)), 5);
    canvas.Fill(Oval({11, 8.5f}, 3.5f, 2.2f), Hex(0xFFFFFF, 0.6f), 1.2f);
    return canvas.Finish();
}

static Picture Check(const Options&) {
    // Both strokes share the point (21.5, 30.5), which closes the corner of the mark.
    const Shape disc = Disc({24, 24}, 19), mark = Either(Stroke({15.5f, 24.5f}, {21.5f, 30.5f}, 5.5f), Stroke({21.5f, 30.5f}, {32.5f, 17.5f}, 5.5f));
    Canvas canvas(48, 48, 4);
    canvas.Fill(Moved(Grown(disc, 2), 0, 2), shadow, 4).Fill(Grown(disc, 3.5f), Hex(0xFFFFFF));
    Solid(canvas, disc, Vertical(6, Hex(0x7FDB3F), 42, Hex(0x43A91F)), 4);
    canvas.Fill(mark, Hex(0xFFFFFF));
    return canvas.Finish();
}

static Picture Lock(const Options&) {
    // The bow is a whole ring. Its lower part is hidden only because the body and the body's rim
    // are filled after it.
    const Shape bow = Outline(RoundBox({13, 6, 31, 34}, 9), 3), body = RoundBox({4, 20, 40, 48}, 8);
    // The wedge has its tip in the disc's centre, so the two join without a gap.
    const Shape hole = Either(Disc({22, 31}, 4), Polygon({{22, 31}, {25, 40}, {19, 40}}, 0.6f));
    Canvas canvas(44, 52, 6);
    canvas.Fill(RoundBox({4, 8, 40, 52}, 10), shadow, 5).Fill(Grown(bow, 1.5f), Hex(0x6E7486));
    Solid(canvas, bow, Vertical(4, Hex(0xF4F7FC), 30, Hex(0xB4BCCB)), 3);
    canvas.Fill(Grown(body, 2.5f), Hex(0x9A5A12));
    Solid(canvas, body, Vertical(20, Hex(0xFFDF7A), 48, Hex(0xF59E1C)), 6);
    canvas.Fill(Moved(hole, 0, 1), Hex(0xFFF0B0, 0.8f)).Fill(hole, Hex(0x6B3F1D));
    return canvas.Finish();
}

// Points down, as over something that wants a tap; turn it for other ways.
static Picture Arrow(const Options&) {
    const Shape arrow = Either(RoundBox({24, 8, 48, 44}, 6), Polygon({{12, 38}, {60, 38}, {36, 64}}, 5), 4);
    Canvas canvas(72, 76, 6);
    canvas.Fill(Moved(arrow, 0, 7), shadow, 7)
        .Fill(Moved(Grown(arrow, 4), 0, 3), Hex(0x9A5208))
        .Fill(Grown(arrow, 4), Hex(0xFFFFFF));
    Solid(canvas, arrow, Vertical(8, Hex(0xFFE36E), 66, Hex(0xFF9F1F)), 7);
    return canvas.Finish();
}

// Hangs from a bubble's lower edge and opens its rim: its upper 11 units lie over the bubble.
static Picture BubbleTail(const Options&) {
    // The polygon starts above the picture, and the boxes with radius 0 cut it straight: the rim
    // begins at 5, its darker side at 11. The light middle isn't cut, so it runs on to the
    // picture's top and covers the bubble's rim there.
    const Shape tail = Polygon({{4, -8}, {40, -8}, {22, 22}}, 4);
    return Canvas(44, 34)
        .Fill(Both(Moved(tail, 0, 5), RoundBox({0, 11, 44, 40}, 0)), Hex(0x7D4E22))
        .Fill(Both(tail, RoundBox({0, 5, 44, 40}, 0)), Hex(0xA9713A))
        .Fill(Grown(tail, -5), Hex(0xFFE9C6))
        .Finish();
}

// A quiet light ground behind goods on a card.
static Picture Halo(const Options&) {
    return Canvas(112, 112).Fill(Disc({56, 56}, 56), Radial({56, 56}, 62, Hex(0xFFF6DF), Hex(0xFFE5B4))).Finish();
}

// Lies around a reward that is ready to be taken: a white rim, and light that falls off outwards.
static Picture CellLight(const Options&) {
    constexpr float width = 104, height = 96;
    const Shape cell = RoundBox({0, 0, width, height}, 24);
    Canvas canvas(width, height, 16);
    // Taking out the shrunk cell leaves a ring from 2 units inside the edge to 9 outside, so the
    // reward itself stays uncovered.
    canvas.Fill(Without(Grown(cell, 9), Grown(cell, -2)), Hex(0xE9FF9E, 0.85f), 7)
        .Fill(Without(Grown(cell, 4.5f), cell), Hex(0xFFFFFF));
    return canvas.Sliced(28, 28, 28, 34).Finish();
}

// The left page of an open book, which bends down towards its middle.
static Picture Page(const Options&) {
    constexpr float size = 200, bend = 70;
    const Paint paper = [](Point p) {
        // This is 0 up to x = 130 and grows to 1 at 200. Squaring it lets the bend start gently:
        // at 165 it is 0.5, which mixes in a quarter of the darker tone.
        const float down = std::max(0.f, (p.x - (size - bend)) / bend);
        return Mix(Hex(0xFFF9EA), Hex(0xD9B27A), down * down);
    };
    return Canvas(size, size).Fill(RoundBox({0, 0, size, size}, 14), paper).Sliced(24, 24, bend + 4, 24).Finish();
}

// Shows that a talk goes on.
static Picture Next(const Options&) {
    const Shape mark = Polygon({{5, 5}, {27, 5}, {16, 17}}, 3);
    Canvas canvas(32, 24, 2);
    canvas.Fill(Moved(mark, 0, 2), Hex(0xB63A5C));
    Solid(canvas, mark, Vertical(2, Hex(0xFF86A8), 20, Hex(0xEF5F86)), 3);
    return canvas.Finish();
}

// The band in front, its ends folded back behind it.
static Picture Ribbon(const Options&) {
    constexpr float width = 360, ends = 40, bottom = 80, low = 94;
    const Box band{ends, 0, width - ends, bottom};
    const Shape fill = RoundBox(band.Inset(5), 13);
    Canvas canvas(width, low, 12);
    canvas.Fill(RoundBox(band.Moved(0, 9), 18), shadow, 10);
    for (float side : {0.f, 1.f}) {
        // The right end is the left one mirrored, x becoming 360 - x. Its corners then run the
        // other way round, so Polygon has to take both directions.
        auto at = [&](float x, float y) { return Point{side > 0 ? width - x : x, y}; };
        // The notch at y = 58 lies midway between 24 and 92. The end reaches in to 56 while the
        // band starts at 40, and the band, filled later, hides the overlap.
        const Shape end = Polygon({at(2, 24), at(56, 24), at(56, low - 2), at(2, low - 2), at(24, 58)}, 2);
        canvas.Fill(end, Vertical(20, Hex(0xB63A5C), low, Hex(0xD24B72)))
            .Fill(end, Relief(end, 3, 0.25f, 0.15f))
            .Fill(Polygon({at(ends + 1, bottom - 4), at(58, bottom - 4), at(58, low)}), Hex(0x842440));
    }
    canvas.Fill(RoundBox(band, 18), Vertical(0, Hex(0xC4456A), bottom, Hex(0xA83253)))
        .Fill(fill, Vertical(5, Hex(0xF97799), bottom - 5, Hex(0xE9517B)))
        .Fill(fill, Relief(fill, 8, 0.3f, 0.14f))
        .Fill(RoundBox({ends + 11, 10, width - ends - 11, 31}, 9),
              Vertical(10, Hex(0xFFFFFF, 0.42f), 31, Hex(0xFFFFFF, 0.16f)));
    return canvas.Sliced(80, low / 2 - 2, 80, low / 2 - 2).Finish();
}

// Stands on a panel's upper edge and reaches 12 units into it: the open one breaks through both rims.
static Picture Tab(bool open) {
    constexpr float width = 120, height = 68, rim = 6;
    // The box ends 40 units below the picture, which keeps its lower round corners out of sight;
    // the second box makes the straight cut at `bottom`. The radius shrinks with the inset, so the
    // corners of all layers share one centre.
    auto layer = [&](float inset, float bottom) {
        const Box box{inset, inset, width - inset, height + 40};
        return Both(RoundBox(box, 24 - inset), RoundBox({0, 0, width, bottom}, 0));
    };
    Canvas canvas(width, height);
    // Each layer of the open tab ends lower than the one around it, at 62, 68 and 69, so the light
    // middle passes over both rims. The closed tab stops at 56, where the panel's edge lies.
    if (open) {
        canvas.Fill(layer(0, height - rim), Hex(0xA9713A))
            .Fill(layer(rim, height), Hex(0xFFD98A))
            .Fill(layer(rim * 2, height + 1), Hex(0xFFF8E9));
    } else {
        const Shape fill = layer(rim, height - rim * 2);
        canvas.Fill(layer(0, height - rim * 2), Hex(0xA9713A))
            .Fill(fill, Vertical(rim, Hex(0xEDBD78), height - 12, Hex(0xCB8F45)))
            .Fill(Without(fill, Moved(fill, 0, 3)), Hex(0xFFFFFF, 0.5f), 0.8f);
    }
    return canvas.Sliced(30, 32, 30, 16).Finish();
}

// Tab takes a bool instead of Options, so two small lambdas give it the form the table needs.
static constexpr Drawing signs[] = {
    {"close", Close},
    {"plus", Plus},
    {"red_dot", RedDot},
    {"check", Check},
    {"lock", Lock},
    {"arrow", Arrow},
    {"next", Next},
    {"bubble_tail", BubbleTail},
    {"halo", Halo},
    {"cell_light", CellLight},
    {"book_page", Page},
    {"ribbon", Ribbon},
    {"tab_on", [](const Options&) { return Tab(true); }},
    {"tab_off", [](const Options&) { return Tab(false); }},
};

std::span<const Drawing> SignDrawings() {
    return signs;
}
