/*
 * Draws pictures in an object's rectangle, pictures standing in the world, and lines, all as quads
 * handed to a Painter. The setters store a value and ask for a repaint, and Paint builds the quads
 * anew from what is stored. Image and Sprite gather theirs in a list first, where they can still
 * be mirrored or cut, and then pass them on. An Image takes its size from the object unless
 * SetNativeSize or Fit is called, while a Sprite sets the object's size from its picture.
 */
#include "engine/draw/Image.h"

#include <set>

#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/draw/MissingPicture.h"
#include "engine/draw/Painter.h"
#include "engine/draw/SeasonLook.h"
#include "engine/draw/View.h"

COMPONENT(Image, Visual, SetPicture, SetFillAmount, SetNativeSize);
SETTINGS(Image, touch);
COMPONENT(Sprite, Visual, SetPicture, SetHeight, SetShadow);
COMPONENT(Line, Visual, SetWidth);

// Paint runs again and again, so each name is logged once only, with the first owner that lacked
// it. An empty name means no picture was wanted and stays silent.
void TellMissing(const std::string& picture, const Object& owner) {
    static std::set<std::string> s_told;
    if (!picture.empty() && s_told.insert(picture).second)
        LogWarn("no picture %s of %s", picture.c_str(), owner.Path().c_str());
}

void Image::SetPicture(const std::string& name) {
    if (m_picture == name)
        return;
    m_picture = name;
    Repaint();
}

void Image::SetNativeSize() {
    if (const Picture* picture = Pictures::Find(m_picture))
        Owner().SetSize(picture->size);
}

// A 200 by 100 picture in a room of 100 by 100 gets the scale 0.5 and becomes 100 by 50. The
// result is the room of the next call, so repeated calls can shrink the object but not let it grow
// back.
void Image::Fit() {
    const Picture* picture = Pictures::Find(m_picture);
    if (!picture)
        return;
    Vec2 room = Owner().Size();
    float scale = std::min({1.f, room.x / picture->size.x, room.y / picture->size.y});
    Owner().SetSize(picture->size * scale);
}

void Image::SetFill(Fill fill, float amount) {
    // Clamped before the comparison, so that going from 1 to 1.2 counts as no change.
    amount = std::clamp(amount, 0.f, 1.f);
    if (m_fill == fill && m_amount == amount)
        return;
    m_fill = fill;
    m_amount = amount;
    Repaint();
}

void Image::SetFlip(bool flip) {
    m_flip = flip;
    Repaint();
}

// Mirrors about the box's middle: with x 10 and width 4, a corner at 10 goes to 14. Only places
// move; each corner keeps its part of the texture.
static void Flip(std::vector<PaintedQuad>& quads, Rect box) {
    for (PaintedQuad& quad : quads)
        for (Vec2& place : quad.places)
            place.x = box.x * 2 + box.w - place.x;
}

// Shadows hang out of the box, and who jumps leaves it.
static Rect Around(Rect box) { return box.Grown(box.w, box.h); }

Rect Image::Reach() const { return Around(Owner().Box()); }

void Image::Paint(Painter& painter) {
    const Picture* picture = Pictures::Find(m_picture, painter.shade);
    if (!picture)
        return TellMissing(m_picture, Owner());
    if (m_amount <= 0)
        return;
    Rect box = Owner().Box();
    std::vector<PaintedQuad> quads;
    Painter own(quads, painter.pixels);
    switch (m_fill) {
        case Fill::Whole: own.Draw(*picture, box); break;
        case Fill::Horizontal: own.DrawPart(*picture, box, {0, 0, m_amount, 1}); break;
        case Fill::Vertical: own.DrawPart(*picture, box, {0, 0, 1, m_amount}); break;
        case Fill::Clock: own.DrawSector(*picture, box, m_amount, true); break;
        case Fill::CounterClock: own.DrawSector(*picture, box, m_amount, false); break;
        case Fill::Tiled: own.DrawTiled(*picture, box); break;
    }
    // Mirrored after the fill was cut, so a flipped horizontal fill grows from the right.
    if (m_flip)
        Flip(quads, box);
    for (const PaintedQuad& quad : quads)
        painter.Put(quad);
}

void Sprite::SetPicture(const std::string& name) {
    if (m_picture == name)
        return;
    m_picture = name;
    Measure();
}

void Sprite::SetHeight(float units) {
    m_height = units;
    Measure();
}

// The object's rectangle is the picture's, in world units.
void Sprite::Measure() {
    // An unknown picture leaves the object at its former size. With a height of 50, a 200 by 100
    // picture is scaled by 0.5, to 100 by 50 before the view's unit.
    if (const Picture* picture = Pictures::Find(m_picture)) {
        float scale = m_height > 0 ? m_height / picture->size.y : 1;
        Owner().SetSize(picture->size * (scale * View::unit));
    }
    Repaint();
}

void Sprite::SetShadow(bool shadow) {
    m_shadow = shadow;
    Repaint();
}

void Sprite::SetFlip(bool flip) {
    m_flip = flip;
    Repaint();
}

Rect Sprite::Reach() const { return Around(Owner().Box()); }

// What stands in the world lies in many layers: the clear corners of a large picture would take as long as the rest.
void Sprite::Paint(Painter& painter) {
    constexpr float kWorthIt = 600;  // pixels at two corners
    // The box was measured from the plain picture, so whichever look is found here is drawn into
    // that same box.
    const Picture* picture = SeasonLook::Find(m_picture, painter.shade, Owner().Position().XY());
    if (!picture)
        return TellMissing(m_picture, Owner());
    Rect box = Owner().Box();
    // Goes straight to the painter, ahead of the picture's quads, so it must be told of the flip
    // itself.
    if (m_shadow)
        painter.CastShadow(m_picture, box, m_flip);
    std::vector<PaintedQuad> quads, pieces;
    Painter own(quads, painter.pixels);
    own.Draw(*picture, box);
    const float corner = picture->ClearCorner();
    // A box of 200 by 100 with a corner of 0.1 gives 40 by 20, or 800, at two pixels a unit and is
    // cut; at one pixel it gives 200 and stays whole.
    if (const Vec2 cut = Vec2(box.w, box.h) * (corner * painter.pixels); cut.x * cut.y > kWorthIt) {
        for (const PaintedQuad& quad : quads)
            CutCorners(quad, corner, pieces);
        quads.swap(pieces);
    }
    if (m_flip)
        Flip(quads, box);
    for (const PaintedQuad& quad : quads)
        painter.Put(quad);
}

void Line::SetPoints(std::vector<Vec2> points) {
    m_points = std::move(points);
    Repaint();
}

void Line::AddPoint(Vec2 point) {
    m_points.push_back(point);
    Repaint();
}

void Line::SetWidth(float width) {
    m_width = width;
    Repaint();
}

// One band: its pieces share their corners, so that no seam shows where it turns. Its edges fade over a pixel.
void Line::Paint(Painter& painter) {
    std::vector<Vec2> points = m_points;
    // Equal neighbours would give a way of no length, by which side would divide.
    points.erase(std::unique(points.begin(), points.end()), points.end());
    // The unit vector across the line at a point, taken from the neighbours on both sides, or from
    // the one there is at an end. Needs two points or more, which the loop below ensures.
    auto side = [&](size_t at) {
        Vec2 way = points[std::min(at + 1, points.size() - 1)] - points[at > 0 ? at - 1 : 0];
        if (way == Vec2())  // straight back
            way = points[at] - points[at - 1];
        return Vec2(-way.y, way.x) / way.Length();
    };
    // The fade straddles the nominal edge: width 4 at one pixel a unit is full to 1.5 from the
    // middle and gone at 2.5. Capping it at half the width keeps a full core in thin lines.
    float soft = std::min(1 / painter.pixels, m_width / 2), inner = (m_width - soft) / 2, outer = (m_width + soft) / 2;
    Color full, clear = full.WithAlpha(0);
    for (size_t i = 1; i < points.size(); ++i) {
        Vec2 from = points[i - 1], to = points[i], a = side(i - 1), b = side(i);
        painter.Put({{from - a * inner, from + a * inner, to + b * inner, to - b * inner}, {}, {full, full, full, full}});
        for (float edge : {1.f, -1.f})
            painter.Put({{from + a * inner * edge, from + a * outer * edge, to + b * outer * edge, to + b * inner * edge},
                         {}, {full, clear, clear, full}});
    }
}
