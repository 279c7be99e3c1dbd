#pragma once

#include <vector>

class Component;
class Object;
struct Touch;

// What a finger means when others are on the screen, too. They are compared once a frame, and nowhere else.
//
// 1. A finger that is alone taps, or carries what it has hit.
// 2. Two mean the map. Both may tap, as two thumbs do in turn, until one of them moves: then they let go, and the map moves.
// 3. Who carries something when another one comes goes on, and the other one waits. But two that come at once are two.
// 4. Who lay still when another one came lets go. If it had been there for long, too, it rests: a palm, or the thumb that holds
//    the phone. To all others it isn't there until it moves; if the other one has only just begun to carry then, both mean the map.
//    What it has dragged by no more than a slip is put down.
// 5. No finger lies quite still, least of all a quick one, or while it is lifted. As long as it hasn't strayed it pushes nothing, and
//    means what it came down on.
class Fingers {
public:
    static constexpr double kLetsGo = 0.4;     // lain still for so long: lets go when another one comes
    static constexpr double kRests = 5;        // there for so long: rests. Many people pinch slowly.
    static constexpr double kAtOnce = 0.15;    // come at once
    static constexpr double kJustBegun = 0.5;  // moves so soon after the other one has begun to carry: hasn't rested
    static constexpr double kTaps = 2;         // lain there for so long: doesn't tap
    static constexpr double kIsQuick = 0.2;    // there for no longer: its tap slips
    static constexpr float kTrembles = 10;     // canvas units by which a finger trembles on a map,
    static constexpr float kRolls = 15;        // by which one rolls on a page or a button,
    static constexpr float kSlips = 20;        // and by which one slips that is quick on a map, or rests

    // For a thing under it: if not, it puts down what it has only touched.
    static bool IsAlone(const Touch& finger);
    // A thing on a map comes along. The finger looks like a palm when it pauses.
    static void Carries(const Touch& finger, Component* thing);

    // For the input, which takes the press away from who lets go, and shows nobody who rests
    static bool Strays(const Touch& finger);
    static void Compare(const std::vector<Touch>& fingers);
    static bool HasLetGo(const Touch& finger);
    static bool Rests(const Touch& finger);
    static void Forget();
};

// It has just been lifted, and that was a tap. Nothing else clicks what lies on a map.
bool IsTap(const Touch& finger);
// It came only a moment ago.
bool IsQuick(const Touch& finger);
// It has lain there for so long that nobody means anything by lifting it.
bool HasLain(const Touch& finger);
// It pulls what it has taken hold of. One that only lies there slips by less.
bool Pulls(const Touch& finger);
// The one that has come last, or none: whatever is done just now is done with it.
const Touch* NewestTouch();
// What was under it when it came down, before that moved or made way; or none
Object* HitBy(const Touch& finger);
