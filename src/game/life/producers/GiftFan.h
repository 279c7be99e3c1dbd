#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Object.h"

// What a statue gives, in bubbles around it.
struct GiftFan {
    struct Gift {
        std::string itemId;
        int count = 0;  // of animals; things come as they like
        int more = 0;   // than with the star before
        bool isNew = false;
        bool isLocked = false;  // comes with a later star
    };
    // What one of its stars gives: things, then animals. What every star gives is left out.
    static std::vector<Gift> Of(int statueType, int star);
    static std::vector<std::string> Always(int statueType);
    // The same with what the star before didn't give marked, or that alone
    static std::vector<Gift> Compared(int statueType, int star);
    static std::vector<Gift> News(int statueType, int star);

    // Copies the hidden "fangift" that is the first child for each of them, and shows it where "placeOf" says.
    using PlaceOf = std::function<Vec3(int index)>;
    static void Show(Object& bubbles, const std::vector<Gift>& gifts, float size, const PlaceOf& placeOf);
    // Places on half an ellipse, from left to right
    static PlaceOf Arc(int count, Vec2 radius, Vec2 middle = {});
};
