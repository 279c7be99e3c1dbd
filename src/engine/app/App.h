#pragma once

#include <functional>
#include <string>

#include "engine/core/Math.h"
#include "engine/core/Signal.h"

struct AppOptions {
    std::string title;
    std::string content = "content";
    std::string assets = "assets";
    std::string store;        // the progress file; empty keeps all in memory
    std::string script;       // lines to play; see Script.h
    int width = 1334, height = 750;
    bool headless = false;
    bool plain = false;       // headless without the graphics library
    bool blind = false;       // frames aren't drawn, for tests that only play
    bool silent = false;
};

// The frame loop and everything that hangs on it. A frame runs: input, first-frame steps, updates, waiting tasks,
// tweens, late updates, layout, removals, drawing; what has changed in the store is written at its end.
class App {
public:
    static bool Open(const AppOptions& options);
    static void Close();

    // Runs until somebody quits. With a script, time is stepped by the script and the result is 1 when a line failed.
    static int Run();
    // One frame of so many seconds.
    static void Frame(float seconds);
    // Whether the network, the disk or a thread works on something that frames wait for. That takes real time: who makes frames
    // faster than a clock does gives it some.
    static bool Awaits();
    static void SetBlind(bool blind);
    static void Draw();
    static void Quit();
    static bool Quitting();

    // What the game wants to do at these moments. Pausing may be the last that an app on a phone hears. Nobody sees a paused
    // game: only its requests and its saving go on. A computer that slept with the game open tells of both when it wakes.
    static Signal<> paused, resumed, focused, quitting;
    // The moment of the last frame, by Clock::Now(): who comes back was away since then.
    static int64_t LastSeen();
    // Work that belongs to every frame but to no object; runs before the updates.
    static void EachFrame(std::function<void()> work);

    static Color background;
    static void CopyToClipboard(const std::string& text);
    static bool OpenLink(const std::string& url);  // https, or this machine's own pages
};
