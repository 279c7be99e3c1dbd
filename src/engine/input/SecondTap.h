#pragma once

#include <functional>

class Object;
struct Touch;

// Whoever taps once more than they meant to hits what has just come up, or was covered until then. What costs something ignores
// a touch that begins where something else was tapped a moment ago, and a finger beside the one that presses it already;
// everything else answers at once. Whoever taps on and on is heard soon, but once, until the finger has rested.
class SecondTap {
public:
    static void Spare(std::function<bool(const Object&)> costs);

    // For the input
    static bool Is(const Object& pressed, const Touch& touch, bool isHeld);
    static void Remember(Object& tapped, const Touch& touch);
    static void Forget();
};
