#pragma once

#include <functional>

#include "engine/core/Math.h"

class Canvas;
class Object;
struct Touch;

// Nobody can mean what they haven't seen yet: a button that has just come to where the finger tapped last feels a tap, but doesn't
// answer it. How long that lasts depends on what hangs on the button.
class SecondTap {
public:
    enum class Stakes {
        None,   // a story: it answers at once
        Acts,   // it answers when it has lain there for a moment, a longer one if it says something else since it was tapped
        Costs,  // and neither soon after a tap on anything else there, nor soon after its price has changed
        Dear,   // and one double or triple tap buys one only; whoever taps on gets more
    };
    static void Weigh(std::function<Stakes(const Object&)> stakes);
    static Stakes Of(const Object& pressed);
    // A panel has gone: for a moment a tap there, in the world, was still meant for it, and what lies behind it hears of drags only.
    static void Left(const Canvas& panel, Rect place);
    // The same, where it was tapped
    static void Left(const Object& tapped);
    static bool MeantWhatWasThere(const Touch& touch);
    // The press of this finger has put something away, and that is all that it does on free ground.
    static void HasClosed(const Touch& touch);
    static bool OnlyCloses(const Touch& touch);

    // For the input, which tells what can be touched at a place on the screen
    using Finder = std::function<Object*(Vec2 screen)>;
    static void Watch(const Finder& at);
    static bool Is(const Object& pressed, const Touch& touch, bool isHeld);
    static void Remember(const Object* tapped, const Touch& touch, bool isHeard, const Finder& at);
    static void Forget();
};
