#include "game/events/coast/SeaboardGround.h"

#include <iterator>

COMPONENT(SeaboardGround, Component);
SETTINGS(SeaboardGround, land, lane, shore, tint);

// Cells on the map have neighbours there. These lie where none can be.
constexpr Cell kAway{2000, -2000};
constexpr float kNear = 1.185f / View::unit;  // what stands on a coast is as much larger in its dialog
constexpr int kBack = 15, kPlanks = -2;       // rows of cells: the last one behind, and the one below the planks

// Where the water begins, from left to right. The friend of the coast stands on the left.
constexpr int kWater[] = {-13, -13, -13, -13, -13, -13, -13, -12, -11, -10, -9, -8, -7, -6, -5, -6, -5,
                          -4,  -5,  -6,  -5,  -4,  -5,  -4,  -5,  -6,  -5, -4, -3, -4, -5, -4, -3};
constexpr int kSide = int(std::size(kWater)) / 2;

std::string SeaboardGround::TileOf(Cell cell, const SeaboardView& coast, int built) const {
    constexpr int kLane = 1, kFarFromRuins = 3;
    const int row = cell.x + cell.y;
    const Vec3 place = Owner().ToWorld(Grid::Centre(cell).XY() * kNear);
    if (row < kFarFromRuins && coast.PartAt(place) > built + 1)
        return "stone";
    return row <= kPlanks ? shore : cell.x == kLane ? lane : land;
}

void SeaboardGround::Show(const SeaboardView& coast, int built) {
    if (!m_tiles) {
        m_tiles = &Object::Create("tiles", &Owner())->Add<TileMap>();
        m_tiles->Owner().SetLocalScale(kNear);
        m_tiles->Owner().SetLocalPosition(Grid::ToWorld(kAway) * -kNear);
        m_tiles->SetTint(Color::Hex(tint));
    }
    for (int row = kBack; row >= kWater[0]; --row)
        for (int column = -kSide; column <= kSide; ++column)
            if (Cell cell{(row + column) / 2, (row - column) / 2}; cell.x + cell.y == row && cell.x - cell.y == column && row >= kWater[column + kSide])
                m_tiles->Set(kAway + cell, TileOf(cell, coast, built));
}
