#include "engine/draw/Painter.h"

static Color InShade(Color color, Shade shade) {
    if (shade == Shade::None)
        return color;
    int grey = shade == Shade::White ? 255 : (color.r * 77 + color.g * 151 + color.b * 28) >> 8;
    return {grey, grey, grey, color.a};
}

void Painter::Put(PaintedQuad quad) {
    for (Color& color : quad.colors)
        color = InShade(color, shade) * tint;
    quad.blend = blend;
    quad.onGround = m_onGround;
    m_quads.push_back(quad);
}

// v runs downwards on a texture, y upwards in the box.
void Painter::Piece(const Picture& picture, Rect box, float u0, float v0, float u1, float v1, Color color) {
    if (box.w <= 0 || box.h <= 0)
        return;
    float right = box.x + box.w, top = box.y + box.h;
    Put({{{box.x, box.y}, {box.x, top}, {right, top}, {right, box.y}},
         {{u0, v1}, {u0, v0}, {u1, v0}, {u1, v1}},
         {color, color, color, color},
         picture.texture});
}

void Painter::Draw(const Picture& picture, Rect box, Color color) {
    if (!picture.IsSliced()) {
        Vec2 scale{box.w / picture.size.x, box.h / picture.size.y};
        Vec2 drawn = picture.drawn * scale;
        float top = box.y + box.h - picture.trimTop * scale.y;
        Piece(picture, {box.x + picture.trimLeft * scale.x, top - drawn.y, drawn.x, drawn.y}, picture.u0, picture.v0,
              picture.u1, picture.v1, color);
        return;
    }
    // The overhang keeps its size around the box, and the borders theirs inside it.
    float scale = picture.BorderScale({box.w, box.h});
    float overRight = picture.drawn.x + picture.trimLeft - picture.size.x;
    float overBottom = picture.drawn.y + picture.trimTop - picture.size.y;
    float x[4] = {box.x + picture.trimLeft * scale, 0, 0, box.x + box.w + overRight * scale};
    float y[4] = {box.y + box.h - picture.trimTop * scale, 0, 0, box.y - overBottom * scale};
    x[1] = x[0] + picture.left * scale;
    x[2] = x[3] - picture.right * scale;
    y[1] = y[0] - picture.top * scale;
    y[2] = y[3] + picture.bottom * scale;
    float du = (picture.u1 - picture.u0) / picture.drawn.x, dv = (picture.v1 - picture.v0) / picture.drawn.y;
    float u[4] = {picture.u0, picture.u0 + picture.left * du, picture.u1 - picture.right * du, picture.u1};
    float v[4] = {picture.v0, picture.v0 + picture.top * dv, picture.v1 - picture.bottom * dv, picture.v1};
    for (int row = 0; row < 3; ++row)
        for (int column = 0; column < 3; ++column)
            Piece(picture, {x[column], y[row + 1], x[column + 1] - x[column], y[row] - y[row + 1]}, u[column], v[row],
                  u[column + 1], v[row + 1], color);
}

void Painter::DrawPart(const Picture& picture, Rect box, Rect part, Color color) {
    if (picture.IsSliced()) {
        // A bar that fills keeps its round ends: the box itself grows.
        Draw(picture, {box.x + box.w * part.x, box.y + box.h * part.y, box.w * part.w, box.h * part.h}, color);
        return;
    }
    float du = picture.u1 - picture.u0, dv = picture.v1 - picture.v0;
    Piece(picture, {box.x + box.w * part.x, box.y + box.h * part.y, box.w * part.w, box.h * part.h},
          picture.u0 + du * part.x, picture.v1 - dv * (part.y + part.h), picture.u0 + du * (part.x + part.w),
          picture.v1 - dv * part.y, color);
}

void Painter::DrawSector(const Picture& picture, Rect box, float part, bool clockwise, Color color) {
    if (part >= 1)
        return Draw(picture, box, color);
    constexpr int kSteps = 32;
    Vec2 centre = box.Centre();
    // Where the hand meets the box's edge.
    auto edge = [&](float turn) {
        float angle = turn * 6.2831853f * (clockwise ? 1 : -1);
        Vec2 way{std::sin(angle), std::cos(angle)};
        float reach = std::min(box.w / 2 / std::max(std::abs(way.x), 1e-6f), box.h / 2 / std::max(std::abs(way.y), 1e-6f));
        return centre + way * reach;
    };
    auto uv = [&](Vec2 place) {
        return Vec2(picture.u0 + (picture.u1 - picture.u0) * (place.x - box.x) / box.w,
                    picture.v1 - (picture.v1 - picture.v0) * (place.y - box.y) / box.h);
    };
    // An eighth of a turn falls on a step, so that the box's corners are kept.
    for (int step = 0; step < kSteps && part * kSteps > step; ++step) {
        Vec2 a = edge(float(step) / kSteps), b = edge(std::min(part, float(step + 1) / kSteps));
        Put({{centre, a, b, b}, {uv(centre), uv(a), uv(b), uv(b)}, {color, color, color, color}, picture.texture});
    }
}

void Painter::DrawTiled(const Picture& picture, Rect box, Color color) {
    if (picture.size.x <= 0 || picture.size.y <= 0)
        return;
    float du = picture.u1 - picture.u0, dv = picture.v1 - picture.v0;
    for (float y = 0; y < box.h; y += picture.size.y)
        for (float x = 0; x < box.w; x += picture.size.x) {
            float w = std::min(picture.size.x, box.w - x), h = std::min(picture.size.y, box.h - y);
            Piece(picture, {box.x + x, box.y + box.h - y - h, w, h}, picture.u0, picture.v0,
                  picture.u0 + du * w / picture.size.x, picture.v0 + dv * h / picture.size.y, color);
        }
}

void Painter::DrawShadow(Vec2 feet, float width, float alpha) {
    const Picture* shadow = Pictures::Find("skin/shadow");
    if (!shadow || shade == Shade::White || blend != Blend::Normal)
        return;
    float height = width * shadow->size.y / shadow->size.x;
    m_onGround = true;
    Draw(*shadow, {feet.x - width / 2, feet.y - height * 0.3f, width, height}, Color().WithAlpha(alpha));
    m_onGround = false;
}

void Painter::Fill(Rect box, Color color) { Fill(box, {color, color, color, color}); }

void Painter::Fill(Rect box, const Color (&colors)[4]) {
    float right = box.x + box.w, top = box.y + box.h;
    PaintedQuad quad{{{box.x, box.y}, {box.x, top}, {right, top}, {right, box.y}}};
    std::copy(colors, colors + 4, quad.colors);
    Put(quad);
}

void Painter::Triangle(Vec2 a, Vec2 b, Vec2 c, Color colorA, Color colorB, Color colorC) {
    Put({{a, b, c, c}, {}, {colorA, colorB, colorC, colorC}});
}

void Painter::Line(Vec2 from, Vec2 to, float width, Color color) {
    Vec2 way = to - from;
    float length = way.Length();
    if (length == 0)
        return;
    Vec2 side = Vec2(-way.y, way.x) * (width / 2 / length);
    Put({{from - side, from + side, to + side, to - side}, {}, {color, color, color, color}});
}
