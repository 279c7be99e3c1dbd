/*
 * Turns cells and points into text and back, and finds the cell under a world point. IsKey and Of
 * share one strict reader, while Read is lenient: missing parts count as empty text and further
 * ones are dropped.
 */
#include "engine/world/Grid.h"

#include <charconv>

#include "engine/core/Strings.h"

std::string Cell::Key() const { return ToText(x) + "," + ToText(y) + "," + ToText(z); }

// Many thousand are read while a land is looked over.
static bool ReadKey(std::string_view key, Cell& cell) {
    const char *at = key.data(), *end = at + key.size();
    for (int* part : {&cell.x, &cell.y, &cell.z}) {
        auto [next, error] = std::from_chars(at, end, *part);
        if (error != std::errc() || (part == &cell.z ? next != end : next == end || *next != ','))
            return false;
        at = next + 1;
    }
    return true;
}

bool Cell::IsKey(std::string_view key) {
    Cell cell;
    return ReadKey(key, cell);
}

Cell Cell::Of(std::string_view key) {
    Cell cell;
    return ReadKey(key, cell) ? cell : Cell();
}

Cell Grid::At(Vec3 world) {
    constexpr float kRounding = 1e-4f;  // the lower edges belong to the cell, also after rounding
    float across = world.x / (width / 2), up = world.y / (height / 2);
    // Undoes ToWorld, in half cells. The centre of cell (2, 1) has across 1 and up 4, which gives
    // 2.5 and 1.5, so 2 and 1. Floor keeps this right below zero too.
    return {int(std::floor((up + across) / 2 + kRounding)), int(std::floor((up - across) / 2 + kRounding)), 0};
}

std::string Grid::Write(Vec3 point) { return ToText(point.x) + "," + ToText(point.y) + "," + ToText(point.z); }

Vec3 Grid::Read(std::string_view text) {
    auto parts = Split(text, ',');
    parts.resize(3);
    return {float(ToDouble(parts[0])), float(ToDouble(parts[1])), float(ToDouble(parts[2]))};
}
