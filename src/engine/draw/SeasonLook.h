#pragma once

#include <map>
#include <string>

#include "engine/draw/Pictures.h"

// What stands in the world may look otherwise for a while. In the season "snow" HOUSE_snow is drawn in place of HOUSE, in its
// place and size, where there is such a picture; where there is HOUSE_snow2, too, neighbours differ. A ground is seen as another.
class SeasonLook {
public:
    static std::string now;  // usually none
    static std::map<std::string, std::string> grounds;
    static const std::string& GroundOf(const std::string& ground);
    static const Picture* Find(const std::string& name, Shade shade, Vec2 place = {}) { return Pictures::Find(NameOf(name, place), shade); }
    static std::string NameOf(const std::string& name, Vec2 place = {});
};
