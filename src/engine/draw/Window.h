#pragma once

#include <functional>
#include <optional>
#include <string>

#include "engine/core/Math.h"

union SDL_Event;

// The one window of the game, or its unseen stand-in on a machine without a display.
class Window {
public:
    struct Options {
        std::string title;
        int width = 1334;
        int height = 750;
        bool headless = false;
        // Without the graphics library: slower and plainer, but it needs nothing of the machine.
        bool plain = false;
    };

    static bool Open(const Options& options);
    static void Close();
    // In pixels.
    static Vec2 Size();
    static void Resize(int width, int height);
    // Pixels a unit: 750 of them are the window's height. A canvas has smaller ones on screens narrower than 4:3.
    static float Scale() { return Size().y / 750; }

    // Out of the row where it was put away: there is something to see.
    static void ComeUp();

    static void HandleEvents(const std::function<void(const SDL_Event&)>& handler);
    // Until something happens, or for so many seconds.
    static void WaitForEvent(float seconds);
    // Whether a phone's screen stays on though nobody touches it
    static void KeepAwake(bool awake);
    // Somebody writes at this place, in pixels from the lower left corner: a phone's keyboard comes, and doesn't lie over it. Without
    // one nobody does.
    static void TakeText(std::optional<Rect> place);
    // Shows what was drawn, 60 times a second or as near to it as the screen allows.
    static void Present();
    // After each call that draws
    static void HandOn();
    static bool Screenshot(const std::string& file);
};
