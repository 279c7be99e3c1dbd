#include "engine/draw/Season.h"

#include <cmath>
#include <vector>

std::string Season::now;

const Picture* Season::Find(const std::string& name, Shade shade, Vec2 place) {
    if (now.empty())
        return Pictures::Find(name, shade);
    const std::string first = name + "_" + now;
    std::vector<const Picture*> looks;
    for (std::string look = first; const Picture* picture = Pictures::Find(look, shade); look = first + std::to_string(looks.size() + 1))
        looks.push_back(picture);
    if (looks.empty())
        return Pictures::Find(name, shade);
    return looks[size_t(std::abs(std::lround(place.x * 7 + place.y * 11))) % looks.size()];
}
