#pragma once

#include <string>

#include "game/events/stars/StarEvent.h"

// What is sold beside a star event. Its panel comes once, when a level is reached and all is quiet; then a button beside the map leads to it
// for a day.
class StarOffers {
public:
    static void Show(const StarEvent& event);
    static bool Stands(const StarEvent& event);
    static int64_t EndOf(const StarEvent& event);
    static void Open(const StarEvent& event);
    static std::string PictureOf(const StarEvent& event);
    static void Bought(StarEvent& event);
};
