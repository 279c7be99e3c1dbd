#pragma once

#include <functional>
#include <string>

#include "game/core/MagnetInfo.h"

// A map on which the magnet gathers equal items. Each that has one adds it, and shows the button "magnetbtn":
//     static const bool s_magnet = Magnet::Add({.scene = "ZoomScene", .info = ZooMagnet, .use = LiftAnimals});
struct Magnet {
    std::string scene;
    std::function<MagnetInfo*()> info;
    std::function<void(bool on)> use;  // what could come together stands out, and the display makes room

    static bool Add(Magnet magnet);
    // Who has just worked hard may like some help.
    static void Offer();
    // That of a map, or none.
    static const Magnet* Of(const std::string& scene);
};
