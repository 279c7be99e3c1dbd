#pragma once

#include <cstdint>
#include <functional>

#include "Picture.h"
#include "Shape.h"

// The colour at a point, not premultiplied.
using Paint = std::function<Color(Point)>;

Paint Flat(Color color);
Paint Vertical(float top, Color above, float bottom, Color below);
Paint Radial(Point centre, float radius, Color middle, Color rim);
// Light from above on a soft edge `width` wide: white on the sides that face up, dark on those that face down.
Paint Relief(Shape shape, float width, float light, float shade);

// Soft random hills from 0 to 1, about `size` units wide; the same place always gives the same height.
float Hills(Point p, float size, uint32_t seed = 0);

// A picture being drawn, in units, from its native top left. Shadows may hang out of the native size by `overhang`.
class Canvas {
public:
    Canvas(float width, float height, float overhang = 0, float scale = 2);

    // `soft` is how far the edge fades, to both sides; 0 is a smooth but sharp edge.
    Canvas& Fill(const Shape& shape, const Paint& paint, float soft = 0);
    Canvas& Fill(const Shape& shape, Color color, float soft = 0) { return Fill(shape, Flat(color), soft); }
    // Everywhere, as the paint says.
    Canvas& Cover(const Paint& paint);
    // Makes the picture a nine-slice: the borders keep their size, from the native edges.
    Canvas& Sliced(float left, float top, float right, float bottom);

    Picture Finish() { return std::move(m_picture); }

private:
    float m_overhang;
    Picture m_picture;
};
