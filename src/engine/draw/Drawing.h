#pragma once

#include <vector>

#include "engine/core/Math.h"

class Visual;

// Brings all visuals onto the screen, in the order that DrawOrder.h tells. It keeps what they have painted, so a frame in which
// little has changed costs little.
class Drawing {
public:
    // Clears the window and draws everything that is shown. False while a new scene isn't complete: the window keeps what
    // it shows. The frame has worked for so many seconds before.
    static bool Draw(Color background, float worked = 0);
    // What stands in the world, as it was prepared last, into a canvas of the atlas: neither widgets nor texts.
    static void DrawWorld(int canvas);
    // What is on the screen now goes over softly into whatever comes next: another map, a story. Nothing cuts.
    static void GoOver(float seconds);
    // Seconds since a new scene was complete and on the screen
    static double SceneSeenFor();
    // While one plays, a frame paints what is new for so many seconds and leaves the rest to the next ones, and what must be
    // read first comes in softly. 0 for pictures that must be complete.
    static inline float patience = 0;
    static constexpr float usualPatience = 0.5f / 60;  // in play, with what the frame has worked before: the rest is for drawing

    // Seconds by which all this is measured. A test may have a clock of its own.
    static double MachineTime();
    static inline double (*now)() = MachineTime;

    // Somebody is still putting things into a new scene: it isn't complete while one of these lives.
    class Filling {
    public:
        Filling() { ++count; }
        Filling(const Filling&) = delete;
        ~Filling() { --count; }
        static inline int count = 0;
    };

    struct Counts {
        int visuals = 0;  // known
        int painted = 0;  // painted anew in the last frame
        int resized = 0;  // of these, only because they appear in another size
        int quads = 0;    // drawn in the last frame
        int calls = 0;
        int switches = 0;  // from one texture to another
    };
    static const Counts& LastFrame();

    struct Entry;

private:
    friend class Visual;
    static void Add(Visual& visual);
    static void Remove(Visual& visual);
    static void Repaint(Visual& visual);
    static bool PaintQuads(Entry& entry, float pixels, std::vector<struct PaintedQuad>& quads);  // whether it stays as it is
    static void Paint(Entry& entry, float pixels, float shown);
    static bool Complete(float zoom, const Rect& shown);
    static void Foresee(Entry& entry, float pixels, const Rect& shown);
    static bool Prepare(Entry& entry, float zoom, const Rect& shown);
    static size_t TopCover(const Rect& shown);
    static void KeepBelow(const class OnePicture& coming);
    static void DrawLayers(size_t first, size_t last, const OnePicture* coming);
    static void DrawLeaving();
    static void DrawQuads(class Batch& batch, Entry& entry, bool onGround, float seen = 1);
};
