#pragma once

#include <compare>
#include <functional>
#include <string>
#include <string_view>

#include "engine/core/Math.h"
#include "engine/draw/View.h"

// A cell of a map. Boards write it as text: "-2,6,0".
struct Cell {
    int x = 0, y = 0, z = 0;

    auto operator<=>(const Cell&) const = default;
    std::string Key() const;
    // The cell behind a key; (0, 0, 0) when it is none.
    static Cell Of(std::string_view key);
    static bool IsKey(std::string_view key);
    Cell operator+(Cell o) const { return {x + o.x, y + o.y, z + o.z}; }
};

template <>
struct std::hash<Cell> {
    size_t operator()(const Cell& cell) const {
        return size_t(cell.x) * 73856093u ^ size_t(cell.y) * 19349663u ^ size_t(cell.z);
    }
};

// The one grid of diamonds on which every map lies, 92 by 52 canvas units a cell at the normal view. x grows to the
// upper right, y to the upper left. Saved world points rely on it: its measures never change.
class Grid {
public:
    static constexpr float width = 92 * View::unit;
    static constexpr float height = 52 * View::unit;

    // The cell's lower corner
    static Vec3 ToWorld(Cell cell) { return {float(cell.x - cell.y) * width / 2, float(cell.x + cell.y) * height / 2}; }
    static Vec3 Centre(Cell cell) { return ToWorld(cell) + Vec3(0, height / 2); }
    // The place of what stands on a cell
    static constexpr Vec3 stand{0, 0.53f};
    static Vec3 Stand(Cell cell) { return ToWorld(cell) + stand; }
    static Cell At(Vec3 world);
    // A point as boards save it: "1.3,0.7349,0".
    static std::string Write(Vec3 point);
    static Vec3 Read(std::string_view text);
};
