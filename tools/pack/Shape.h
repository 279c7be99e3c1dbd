#pragma once

#include <functional>
#include <vector>

struct Point {
    float x = 0, y = 0;
};

struct Box {
    float left = 0, top = 0, right = 0, bottom = 0;
    Box Inset(float by) const { return {left + by, top + by, right - by, bottom - by}; }
    Box Moved(float x, float y) const { return {left + x, top + y, right + x, bottom + y}; }
};

// A shape tells how far a point lies from its edge: below 0 inside, above 0 outside. Everything that is drawn by code
// comes from combining such distances: a rim is a grown shape, a highlight the part that a moved copy doesn't cover.
using Shape = std::function<float(Point)>;

Shape RoundBox(Box box, float radius);
Shape Disc(Point centre, float radius);
Shape Oval(Point centre, float radiusX, float radiusY);
Shape Stroke(Point from, Point to, float width);
Shape Polygon(std::vector<Point> corners, float rounding = 0);
Shape Star(Point centre, int points, float outer, float inner, float rounding = 0);

Shape Grown(Shape shape, float by);
Shape Moved(Shape shape, float x, float y);
Shape Turned(Shape shape, Point around, float degrees);
Shape Outline(Shape shape, float width);  // as wide inside as outside
Shape Both(Shape a, Shape b);             // where both are
Shape Either(Shape a, Shape b, float melt = 0);
Shape Without(Shape shape, Shape hole);
