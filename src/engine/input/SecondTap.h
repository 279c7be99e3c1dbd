#pragma once

#include <functional>

#include "engine/core/Math.h"

class Canvas;
class Object;
struct Touch;

// Whoever taps once more than they meant to hits what has just come up, or was covered until then. What costs something ignores
// a touch that begins where something else was tapped a moment ago, and a finger beside the one that presses it already;
// everything else answers at once. Whoever taps on and on is heard soon, but once, until the finger has rested.
class SecondTap {
public:
    static void Spare(std::function<bool(const Object&)> costs);
    // A panel over the map has gone: for a moment a tap there, in the world, was still meant for it, and what lies behind it hears
    // of drags only.
    static void Left(const Canvas& panel, Rect place);
    static bool MeantWhatWasThere(const Touch& touch);
    // The press of this finger has put something away, and that is all that it does on free ground.
    static void HasClosed(const Touch& touch);
    static bool OnlyCloses(const Touch& touch);

    // For the input
    static bool Is(const Object& pressed, const Touch& touch, bool isHeld);
    static void Remember(Object& tapped, const Touch& touch);
    static void Forget();
};
