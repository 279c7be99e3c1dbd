/*
 * Turns requests for pictures, fills, lines and shadows into coloured quads and appends them to a
 * list that the caller owns. The drawing methods end in Put, which applies the shade, tint and
 * blend of that moment, so a setting has to be made before the drawing it is meant for. Partial
 * pictures and cast shadows are first painted into a list of their own by a second Painter, then
 * cut or bent there, and only then put into the real one.
 */
#include "engine/draw/Painter.h"

static Color InShade(Color color, Shade shade) {
    if (shade == Shade::None)
        return color;
    // The weights add up to 256, so the shift divides them away and grey keeps its value: 255 in
    // all three gives 255, pure red 255 gives 76.
    int grey = shade == Shade::White ? 255 : (color.r * 77 + color.g * 151 + color.b * 28) >> 8;
    return {grey, grey, grey, color.a};
}

// The shade comes before the tint, so a tint still colours what was made grey or white. Blend and
// ground mark are overwritten, whatever the quad brought along from another painter.
void Painter::Put(PaintedQuad quad) {
    for (Color& color : quad.colors)
        color = InShade(color, shade) * tint;
    quad.blend = blend;
    quad.onGround = m_onGround;
    m_quads.push_back(quad);
}

// v runs downwards on a texture, y upwards in the box.
void Painter::Draw(const TexturePlace& place, Rect box, Color color) {
    // Nine-slicing relies on this: cells without width or height simply vanish, so a picture with
    // borders only left and right gives three quads.
    if (box.w <= 0 || box.h <= 0 || place.texture < 0)
        return;
    float right = box.x + box.w, top = box.y + box.h;
    Put({{{box.x, box.y}, {box.x, top}, {right, top}, {right, box.y}},
         {{place.u0, place.v1}, {place.u0, place.v0}, {place.u1, place.v0}, {place.u1, place.v1}},
         {color, color, color, color},
         place.texture});
}

void Painter::Draw(const Picture& picture, Rect box, Color color) {
    if (picture.plain)
        return Fill(box, *picture.plain * color);
    // Box units for each unit of the picture. Trimmed pixels move along with it: size 100 in a box
    // 200 wide gives 2, so a trimLeft of 5 starts 10 units inside the box.
    Vec2 stretch{box.w / picture.size.x, box.h / picture.size.y};
    if (!picture.IsSliced()) {
        Vec2 drawn = picture.drawn * stretch;
        float top = box.y + box.h - picture.trimTop * stretch.y;
        // The larger stretch decides which size is asked for, so that neither direction gets too
        // few pixels.
        Draw(picture.Place(pixels * std::max(std::abs(stretch.x), std::abs(stretch.y))),
             {box.x + picture.trimLeft * stretch.x, top - drawn.y, drawn.x, drawn.y}, color);
        return;
    }
    // The overhang keeps its size around the box, and the borders theirs inside it.
    float scale = picture.BorderScale({box.w, box.h});
    const TexturePlace& place = picture.Place(pixels * scale);
    // How far the pixels reach past the native size at the right and below; negative where they
    // were trimmed. With size 100, drawn 110 and trimLeft -4 it is 6: 4 hang out at the left, 6 at
    // the right.
    float overRight = picture.drawn.x + picture.trimLeft - picture.size.x;
    float overBottom = picture.drawn.y + picture.trimTop - picture.size.y;
    float x[4] = {box.x + picture.trimLeft * scale, 0, 0, box.x + box.w + overRight * scale};
    // These run from top to bottom, against the y axis, so that a row has the same index here and
    // in v.
    float y[4] = {box.y + box.h - picture.trimTop * scale, 0, 0, box.y - overBottom * scale};
    x[1] = x[0] + picture.left * scale;
    x[2] = x[3] - picture.right * scale;
    y[1] = y[0] - picture.top * scale;
    y[2] = y[3] + picture.bottom * scale;
    // Texture pixels for each unit of the picture. Borders are cut from the texture at their
    // native size, while x and y above hold them scaled.
    float du = (place.u1 - place.u0) / picture.drawn.x, dv = (place.v1 - place.v0) / picture.drawn.y;
    float u[4] = {place.u0, place.u0 + picture.left * du, place.u1 - picture.right * du, place.u1};
    float v[4] = {place.v0, place.v0 + picture.top * dv, place.v1 - picture.bottom * dv, place.v1};
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            Draw({place.texture, u[column], v[row], u[column + 1], v[row + 1]},
                 {x[column], y[row + 1], x[column + 1] - x[column], y[row] - y[row + 1]}, color);
}

namespace {
struct CutCorner {
    Vec2 place, uv;
};
}

// Walks around a convex shape and keeps the corners inside one edge, adding a new corner wherever
// a side crosses it. Distances of 3 and -1 put it at 3/4 of the side, with the uv mixed alike. The
// normal needs no unit length, since only signs and ratios count.
static std::vector<CutCorner> Keep(const std::vector<CutCorner>& shape, const CutEdge& edge) {
    std::vector<CutCorner> kept;
    for (size_t i = 0; i < shape.size(); ++i) {
        const CutCorner &from = shape[i], &to = shape[(i + 1) % shape.size()];
        float a = edge.Inside(from.place), b = edge.Inside(to.place);
        if (a >= 0)
            kept.push_back(from);
        if ((a >= 0) != (b >= 0)) {
            // The signs differ here, so a - b can't be 0.
            float part = a / (a - b);
            kept.push_back({from.place + (to.place - from.place) * part, from.uv + (to.uv - from.uv) * part});
        }
    }
    return kept;
}

// Each edge cuts what the one before it left, and a shape with nothing left yields no pieces.
void Cut(const PaintedQuad& quad, std::initializer_list<CutEdge> edges, std::vector<PaintedQuad>& pieces) {
    std::vector<CutCorner> shape;
    for (int i = 0; i < 4; ++i)
        shape.push_back({quad.places[i], quad.uvs[i]});
    for (const CutEdge& edge : edges)
        shape = Keep(shape, edge);
    // A fan of quads from the first corner; the last may be a triangle.
    for (size_t i = 1; i + 1 < shape.size(); i += 2) {
        PaintedQuad& piece = pieces.emplace_back(quad);
        // Four corners give one quad. Five give 0 1 2 3 and then 0 3 4 4, where the repeated
        // corner makes a triangle.
        size_t corners[4] = {0, i, i + 1, std::min(i + 2, shape.size() - 1)};
        for (int corner = 0; corner < 4; ++corner) {
            piece.places[corner] = shape[corners[corner]].place;
            piece.uvs[corner] = shape[corners[corner]].uv;
            piece.colors[corner] = quad.colors[0];
        }
    }
}

// Each cut runs parallel to a diagonal and takes the same part of width and height: 0.1 of a quad
// 100 by 40 goes from 10 along the bottom to 4 up the side. It relies on corner 0 being the lower
// left and corner 2 the upper right.
void CutCorners(const PaintedQuad& quad, float part, std::vector<PaintedQuad>& pieces) {
    const Vec2 low = quad.places[0], high = quad.places[2], size = high - low;
    const float off = part * size.x;
    Cut(quad, {{{low.x + off, low.y}, {size.y, size.x}}, {{low.x + off, high.y}, {size.y, -size.x}},
               {{high.x - off, high.y}, {-size.y, -size.x}}, {{high.x - off, low.y}, {-size.y, size.x}}}, pieces);
}

void Painter::DrawWithin(const Picture& picture, Rect box, std::initializer_list<CutEdge> edges, Color color) {
    std::vector<PaintedQuad> quads, pieces;
    // This painter has default tint, shade and blend; those of the real one are applied once, by
    // Put below.
    Painter(quads, pixels).Draw(picture, box, color);
    for (const PaintedQuad& quad : quads)
        Cut(quad, edges, pieces);
    for (const PaintedQuad& piece : pieces)
        Put(piece);
}

void Painter::DrawPart(const Picture& picture, Rect box, Rect part, Color color) {
    Rect shown{box.x + box.w * part.x, box.y + box.h * part.y, box.w * part.w, box.h * part.h};
    // A bar that fills keeps its round ends: the box itself grows.
    if (picture.IsSliced())
        return Draw(picture, shown, color);
    // What hangs out of the box stays with its side.
    constexpr float kFar = 1e6f;
    // An edge is put far away on each side where the part reaches the end of the box. The left
    // half of a box from 0 to 200 is cut at 100 only.
    float left = part.x > 0 ? shown.x : -kFar, right = part.x + part.w < 1 ? shown.x + shown.w : kFar;
    float bottom = part.y > 0 ? shown.y : -kFar, top = part.y + part.h < 1 ? shown.y + shown.h : kFar;
    DrawWithin(picture, box, {{{left, 0}, {1, 0}}, {{right, 0}, {-1, 0}}, {{0, bottom}, {0, 1}}, {{0, top}, {0, -1}}},
               color);
}

void Painter::DrawSector(const Picture& picture, Rect box, float part, bool clockwise, Color color) {
    if (part <= 0)
        return;
    if (part >= 1)
        return Draw(picture, box, color);
    Vec2 centre = box.Centre();
    float side = clockwise ? 1 : -1;
    // On the hand's side of the vertical, and behind the hand. The second half of the turn is a piece of its own.
    float angle = part * 6.2831853f;
    // The hand points to (sin, cos) of the angle, mirrored when it turns the other way. At a
    // quarter clockwise the normal is (0, 1): what is above the centre stays, and with the right
    // half that is the upper right quarter.
    CutEdge hand{centre, {-std::cos(angle) * side, std::sin(angle)}};
    if (part <= 0.5f)
        return DrawWithin(picture, box, {{centre, {side, 0}}, hand}, color);
    // Edges together keep only what is inside all of them, which can't be more than half a turn.
    // So the first half is drawn whole and the hand cuts the second.
    DrawWithin(picture, box, {{centre, {side, 0}}}, color);
    DrawWithin(picture, box, {{centre, {-side, 0}}, hand}, color);
}

void Painter::DrawTiled(const Picture& picture, Rect box, Color color) {
    // A step of 0 would never reach the end of the loops below.
    if (picture.size.x <= 0 || picture.size.y <= 0)
        return;
    TexturePlace place = picture.Place(pixels);
    float du = place.u1 - place.u0, dv = place.v1 - place.v0;
    for (float y = 0; y < box.h; y += picture.size.y)
        for (float x = 0; x < box.w; x += picture.size.x) {
            // The last tile of a row or column is cut off, not squeezed: in a box 80 wide, tiles
            // of 32 are 32, 32 and 16 wide, and the last shows half of its texture. Rows are
            // counted from the top.
            float w = std::min(picture.size.x, box.w - x), h = std::min(picture.size.y, box.h - y);
            float u1 = place.u0 + du * w / picture.size.x, v1 = place.v0 + dv * h / picture.size.y;
            Draw({place.texture, place.u0, place.v0, u1, v1}, {box.x + x, box.y + box.h - y - h, w, h}, color);
        }
}

void Painter::DrawShadow(Vec2 feet, float width, float alpha) {
    const Picture* shadow = Pictures::Find("skin/shadow");
    if (!shadow || shade == Shade::White || blend != Blend::Normal)
        return;
    float height = width * shadow->size.y / shadow->size.x;
    // Put copies this mark into each quad, so it must be taken back right after, or whatever
    // follows would count as ground too.
    m_onGround = true;
    // The shadow lies a little to the left: with width 100 it goes from 58 left of the feet to 42
    // right of them.
    Draw(*shadow, {feet.x - width * 0.58f, feet.y - height * 0.3f, width, height}, Color().WithAlpha(alpha));
    m_onGround = false;
}

void Painter::CastShadow(const std::string& name, Rect box, bool flipped) {
    if (shade == Shade::White || blend != Blend::Normal)
        return;
    constexpr float kSoft = 0.3f;  // of the pixels are enough for something without sharp edges
    std::vector<PaintedQuad> quads;
    // The quads are gathered apart because their corners may still be moved before they are put.
    Painter own(quads, pixels * kSoft);
    if (const Picture* drawn = Pictures::Find(name + "_shadow")) {
        own.Draw(*drawn, box.Grown(box.w / 2, box.h / 2));
    } else if (const Picture* outline = Pictures::Find(name, Shade::White)) {
        constexpr float kLeft = 0.5f, kUp = 0.28f;  // for each unit of height
        own.Draw(*outline, box, Color(0x2E, 0x28, 0x56).WithAlpha(0.26f));
        // Begins at the top of the box and sinks to the lowest quad, so the shadow starts where
        // the picture's pixels end.
        float foot = box.y + box.h;  // a picture may be empty below
        for (const PaintedQuad& quad : quads)
            foot = std::min(foot, quad.places[0].y);
        for (PaintedQuad& quad : quads)
            for (Vec2& place : quad.places) {
                // Flipping mirrors around the middle of the box: in one from 10 to 110, x 30
                // becomes 90.
                float height = place.y - foot, x = flipped ? box.x * 2 + box.w - place.x : place.x;
                // What is at the foot stays there, and a point 100 above it lands 50 to the left
                // and 28 up.
                place = {x - height * kLeft, foot + height * kUp};
            }
    }
    m_onGround = true;
    for (const PaintedQuad& quad : quads)
        Put(quad);
    m_onGround = false;
}

void Painter::Fill(Rect box, Color color) { Fill(box, {color, color, color, color}); }

void Painter::Fill(Rect box, const Color (&colors)[4]) {
    float right = box.x + box.w, top = box.y + box.h;
    // The texture stays at -1, which marks a plain colour.
    PaintedQuad quad{{{box.x, box.y}, {box.x, top}, {right, top}, {right, box.y}}};
    std::copy(colors, colors + 4, quad.colors);
    Put(quad);
}

void Painter::Line(Vec2 from, Vec2 to, float width, Color color) {
    Vec2 way = to - from;
    float length = way.Length();
    // There is no direction to go by, and the division below would be by 0.
    if (length == 0)
        return;
    Vec2 side = Vec2(-way.y, way.x) / length;
    // Its long edges fade over a pixel.
    float soft = std::min(1 / pixels, width / 2);
    // The fade lies half inside and half outside the nominal edge. Width 4 at 2 pixels a unit is
    // full up to 1.75 from the middle and clear at 2.25. For thin lines the fade is held to half
    // the width, so a solid core remains.
    Vec2 inner = side * ((width - soft) / 2), outer = side * ((width + soft) / 2);
    Color clear = color.WithAlpha(0);
    Put({{from - inner, from + inner, to + inner, to - inner}, {}, {color, color, color, color}});
    Put({{from + inner, from + outer, to + outer, to + inner}, {}, {color, clear, clear, color}});
    Put({{from - inner, from - outer, to - outer, to - inner}, {}, {color, clear, clear, color}});
}
