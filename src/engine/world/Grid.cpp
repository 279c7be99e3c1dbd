#include "engine/world/Grid.h"

#include "engine/core/Strings.h"

std::string Cell::Key() const { return ToText(x) + "," + ToText(y) + "," + ToText(z); }

bool Cell::IsKey(std::string_view key) {
    auto parts = Split(key, ',');
    return parts.size() == 3 && IsInt(parts[0]) && IsInt(parts[1]) && IsInt(parts[2]);
}

Cell Cell::Of(std::string_view key) {
    if (!IsKey(key))
        return {};
    auto parts = Split(key, ',');
    return {ToInt(parts[0]), ToInt(parts[1]), ToInt(parts[2])};
}

Cell Grid::At(Vec3 world) {
    constexpr float kRounding = 1e-4f;  // the lower edges belong to the cell, also after rounding
    float across = world.x / (width / 2), up = world.y / (height / 2);
    return {int(std::floor((up + across) / 2 + kRounding)), int(std::floor((up - across) / 2 + kRounding)), 0};
}

std::string Grid::Write(Vec3 point) { return ToText(point.x) + "," + ToText(point.y) + "," + ToText(point.z); }

Vec3 Grid::Read(std::string_view text) {
    auto parts = Split(text, ',');
    parts.resize(3);
    return {float(ToDouble(parts[0])), float(ToDouble(parts[1])), float(ToDouble(parts[2]))};
}
