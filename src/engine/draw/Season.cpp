/*
 * Gives the name of a picture's look for the current season, chosen by place among numbered
 * variants, or the plain name when there is none.
 */
#include "engine/draw/Season.h"

#include <cmath>
#include <vector>

std::string Season::now;

std::string Season::NameOf(const std::string& name, Vec2 place) {
    if (now.empty())
        return name;
    const std::string first = name + "_" + now;
    std::vector<std::string> looks;
    for (std::string look = first; Pictures::Find(look); look = first + std::to_string(looks.size() + 1))
        looks.push_back(look);
    return looks.empty() ? name : looks[size_t(std::abs(std::lround(place.x * 7 + place.y * 11))) % looks.size()];
}
