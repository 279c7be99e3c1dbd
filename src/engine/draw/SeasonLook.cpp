/*
 * Swaps names of pictures and grounds for those of the current season; a component does so once
 * for the Image beside it, which its object must have.
 */
#include "engine/draw/SeasonLook.h"

#include <cmath>
#include <vector>

#include "engine/core/Object.h"
#include "engine/draw/Image.h"

namespace {
// Pictures on a screen look the same all year, but for those that are part of the world outside.
class Seasonal : public Component {
public:
    void OnFirstFrame() override {
        auto& image = *Owner().Get<Image>();
        image.SetPicture(SeasonLook::NameOf(image.PictureName()));
    }
};
}
COMPONENT(Seasonal, Component);

std::string SeasonLook::now;
std::map<std::string, std::string> SeasonLook::grounds;

// Without an entry the argument itself is returned, so it must outlive the result.
const std::string& SeasonLook::GroundOf(const std::string& ground) {
    auto seen = grounds.find(ground);
    return seen == grounds.end() ? ground : seen->second;
}

std::string SeasonLook::NameOf(const std::string& name, Vec2 place) {
    if (now.empty())
        return name;
    const std::string first = name + "_" + now;
    std::vector<std::string> looks;
    // Counts NAME_snow, NAME_snow2, NAME_snow3 and stops at the first gap.
    for (std::string look = first; Pictures::Find(look); look = first + std::to_string(looks.size() + 1))
        looks.push_back(look);
    // A place keeps its look: with two looks, (10, 3) gives 103 % 2 = 1, the second.
    return looks.empty() ? name : looks[size_t(std::abs(std::lround(place.x * 7 + place.y * 11))) % looks.size()];
}
