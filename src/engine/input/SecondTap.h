#pragma once

#include <functional>

#include "engine/core/Math.h"

class Canvas;
class Object;
struct Touch;

// Nobody can mean what they haven't seen yet: a button that is new where the finger tapped last feels a tap, but doesn't answer it
// until there has been a pause without taps. Whoever taps on all the same is heard in the end. How long that takes depends on what
// hangs on the button.
class SecondTap {
public:
    enum class Stakes {
        None,   // no button: whoever hits it has changed nothing
        Leads,  // it only says something, or leads on: it is new in a panel that has just come to where the last tap was
        Acts,   // it is new where something else lay when that was tapped
        Costs,  // and in each panel that has just come
        Dear,   // and after each purchase
    };
    static void Weigh(std::function<Stakes(const Object&)> stakes);
    static Stakes Of(const Object& pressed);
    // A dialog, or a thing's panel, is there from now on.
    static void Came(const Object& panel);
    // A panel has gone: for a moment a tap there, in the world, was still meant for it, and what lies behind it hears of drags only.
    static void Left(const Canvas& panel, Rect place);
    // The same, where it was tapped. A dialog's moment is longer, and the display, which shares its canvas, lies behind it.
    static void Left(const Object& tapped, const Object* display = nullptr);
    static bool MeantWhatWasThere(const Touch& touch);
    // The press of this finger has put something away, and that is all that it does on free ground.
    static void HasClosed(const Touch& touch);
    static bool OnlyCloses(const Touch& touch);

    // For the input, which tells what can be touched at a place on the screen
    using Finder = std::function<Object*(Vec2 screen)>;
    static bool Is(const Object& pressed, const Touch& touch, bool isHeld, const Finder& at);
    static void Remember(const Object* tapped, const Touch& touch, bool isHeard);
    static void Forget();
};
