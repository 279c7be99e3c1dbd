#pragma once

#include <string>
#include <vector>

#include "engine/draw/Plate.h"
#include "game/games/jigsaw/JigsawPieces.h"

// Cuts a picture into wooden pieces with knobs, all on one sheet. Their edges catch the light from the upper right.
class JigsawCut {
public:
    explicit JigsawCut(const JigsawGrid& grid);

    // A piece's picture is larger than its cell by this, on each side.
    Vec2 Size() const { return m_grid.cell + Vec2(m_margin, m_margin) * 2; }
    // Around its middle
    std::vector<Vec2> Outline(int piece) const;
    // Where it lies on the sheet, in pixels from the upper left corner.
    Rect PlaceOnSheet(int piece) const;

    PixelSheet Cut(const PixelSheet& picture) const;

private:
    struct Wood {
        std::vector<float> cover, light;  // how much of each pixel it fills, and how its edges shine
    };
    int Shape(int piece) const;
    Wood Carve(int piece) const;
    void CutPiece(int piece, const Wood& wood, const PixelSheet& picture, PixelSheet& sheet) const;

    JigsawGrid m_grid;
    float m_knob;    // half the width of a knob's head
    float m_margin;
    int m_width, m_height;  // of a piece's picture
};
