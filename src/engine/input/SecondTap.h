#pragma once

#include <functional>

class Object;
struct Touch;

// Quick taps at one place are one tap: a row of them. What its first tap has hit hears the others, too, and so does what lay
// beside it. Anything else hears them only while that is still there; what has only just come there, or what lay behind, isn't meant.
// A pause ends the row, and whoever taps on without one is heard after three times as long. Only taps are lost: a swipe is one all the
// same.
class SecondTap {
public:
    enum class Stakes {
        None,   // no button: whoever hits it has changed nothing
        Acts,
        Leads,  // a picture or a tab: it wants a longer pause
        Once,   // and hears only the first tap of a row, too
        Costs,  // a price: only the first one, too, and none where it has only just come under the finger
        Dear,   // and wants the longer pause, too
    };
    // What hangs on a button
    static void Weigh(std::function<Stakes(const Object&)> stakes);
    static Stakes Of(const Object& pressed);

    // The press of this finger has put something away, and that is all that it does on free ground.
    static void HasClosed(const Touch& touch);
    static bool OnlyCloses(const Touch& touch);

    // As long as this is there, a tap on it is meant for what lay there before: neither the map nor its display hears it.
    static void Cover(const Object& place);

    // For the input, which asks once, when the finger comes down, and writes the answer on its touch
    static bool Is(const Object* pressed, const Touch& touch, bool isHeld);
    static void Remember(const Object* tapped, const Touch& touch);
    static void Forget();
};
