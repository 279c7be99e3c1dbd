#pragma once

#include <vector>

#include "engine/core/Vec2.h"

// How much of each pixel lies inside a shape, from 0 to 1, row by row, downwards.
struct CoverMask {
    int x = 0, y = 0, w = 0, h = 0;  // its part of the picture
    std::vector<float> shares;

    float At(int column, int row) const {
        column -= x, row -= y;
        return column < 0 || row < 0 || column >= w || row >= h ? 0 : shares[size_t(row) * size_t(w) + size_t(column)];
    }
};

// A shape of straight lines and curves. Each outline closes itself; one that runs the other way around cuts a hole.
class Silhouette {
public:
    Silhouette& Move(Vec2 to);
    Silhouette& Line(Vec2 to);
    Silhouette& Curve(Vec2 bend, Vec2 to);
    Silhouette& Curve(Vec2 leaves, Vec2 arrives, Vec2 to);

    // Within a picture of this size.
    CoverMask Fill(int width, int height) const;
    const std::vector<std::vector<Vec2>>& Outlines() const { return m_outlines; }

private:
    std::vector<std::vector<Vec2>> m_outlines;
};
