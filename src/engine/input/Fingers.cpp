/*
 * Follows each finger from frame to frame, to tell one that carries something from one that moves
 * the map or merely rests on the screen. Compare takes in the current touches: it drops fingers
 * that are gone, follows those it knows, and lets the others react when a new one comes. Carries,
 * HasLetGo, Rests and IsAlone work on the same list, so they know a touch only after Compare has
 * seen it.
 */
#include "engine/input/Fingers.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Component.h"
#include "engine/draw/Window.h"
#include "engine/input/Touch.h"

namespace {
struct Finger {
    Touch touch;              // of this frame
    Vec2 lay;                 // where it was seen to lie,
    double moved;             // and when it left such a place, or came
    Ref<Component> carries;
    double carriesSince = 0;
    bool pulls = false;       // it has been further away than a palm slides
    // Letting go is for good, until the finger leaves the list; resting ends when the finger
    // moves.
    bool hasLetGo = false, rests = false;

    bool IsThere() const { return !rests && touch.phase != Phase::Ended && touch.phase != Phase::Cancelled; }
    bool Carries() const { return carries && pulls; }
    void LetGo() {
        hasLetGo = true;
        carries = nullptr;
    }
};
}

static std::vector<Finger> s_fingers;

// The start time belongs to it, so that a later touch with the same id counts as another finger.
static bool IsSame(const Touch& one, const Touch& other) { return one.id == other.id && one.since == other.since; }

static Finger* Of(const Touch& touch) {
    auto found = std::ranges::find_if(s_fingers, [&](const Finger& finger) { return IsSame(finger.touch, touch); });
    return found == s_fingers.end() ? nullptr : &*found;
}

// In units, not pixels, so that the limits mean the same on every screen: 20 pixels in a window
// 1500 high are 10 units.
static float Apart(Vec2 one, Vec2 other) { return (one - other).Length() / Window::Scale(); }

// By how much one moves that means to keep still
static float RoomOf(const Touch& finger) {
    return finger.fromWidget ? Fingers::kRolls : IsQuick(finger) ? Fingers::kSlips : Fingers::kTrembles;
}

bool Fingers::Strays(const Touch& finger) { return Apart(finger.screen, finger.start) > RoomOf(finger); }

// It may have meant the map all the time.
static void Wake(Finger& finger) {
    finger.rests = false;
    // What another finger has only just taken up is dropped, as the two may be about to move the
    // map together.
    for (Finger& other : s_fingers)
        if (other.carries && Clock::Time() - other.carriesSince < Fingers::kJustBegun)
            other.LetGo();
}

static void Follow(Finger& finger, const Touch& touch) {
    finger.touch = touch;
    finger.pulls |= Pulls(touch);
    // The distance is from the last place where it lay, not from the last frame, so slow drifting
    // adds up until it counts as a move.
    if (Apart(touch.screen, finger.lay) <= (finger.rests ? Fingers::kSlips : RoomOf(touch)))
        return;
    finger.lay = touch.screen;
    finger.moved = Clock::Time();
    if (finger.rests)
        Wake(finger);
}

// Another one comes.
static void Meet(Finger& finger) {
    const double there = Clock::Time() - finger.touch.since;
    // A finger that has been pulling its thing for long enough keeps it, whoever else comes.
    if (!finger.IsThere() || (finger.Carries() && there >= Fingers::kAtOnce))
        return;
    const bool isStill = Clock::Time() - finger.moved >= Fingers::kLetsGo;
    if (isStill || finger.carries)
        finger.LetGo();
    // Only a still finger comes to rest, and that one has let go just above: a resting finger
    // never carries.
    finger.rests = isStill && there >= Fingers::kRests;
}

// Both were on the map when one of them moved.
static bool MoveTheMap(const Finger& one, const Finger& other) {
    auto isFree = [](const Finger& finger) { return finger.IsThere() && !finger.touch.fromWidget && !finger.Carries(); };
    // A finger's move time begins as its start time, so the comparison must be strict. Starts at
    // 1.0 and 1.2 without a move give 1.2 > 1.2, false; a move at 1.5 makes it true, one at 1.1
    // does not.
    return isFree(one) && isFree(other) && std::max(one.moved, other.moved) > std::max(one.touch.since, other.touch.since);
}

void Fingers::Compare(const std::vector<Touch>& touches) {
    std::erase_if(s_fingers, [&](const Finger& finger) {
        return std::ranges::none_of(touches, [&](const Touch& touch) { return IsSame(finger.touch, touch); });
    });
    for (const Touch& touch : touches)
        if (Finger* finger = Of(touch))
            Follow(*finger, touch);
        else {
            // The others meet the new finger before it joins the list, or it would meet itself.
            std::ranges::for_each(s_fingers, Meet);
            s_fingers.push_back({touch, touch.screen, touch.since});
        }
    for (Finger& one : s_fingers)
        for (Finger& other : s_fingers)
            if (&one != &other && MoveTheMap(one, other)) {
                one.LetGo();
                other.LetGo();
            }
}

bool Fingers::IsAlone(const Touch& finger) {
    // Fingers that rest or have ended don't count. If this one isn't in the list, any finger that
    // is there makes it not alone.
    return std::ranges::none_of(s_fingers, [own = Of(finger)](const Finger& other) { return &other != own && other.IsThere(); });
}

void Fingers::Carries(const Touch& touch, Component* thing) {
    if (Finger* finger = Of(touch); finger && !finger->hasLetGo) {
        finger->carries = thing;
        finger->carriesSince = Clock::Time();
    }
}

bool Fingers::HasLetGo(const Touch& touch) {
    const Finger* finger = Of(touch);
    return finger && finger->hasLetGo;
}

bool Fingers::Rests(const Touch& touch) {
    const Finger* finger = Of(touch);
    return finger && finger->rests;
}

// A finger still down counts as new at the next Compare, and may carry again.
void Fingers::Forget() { s_fingers.clear(); }

bool IsQuick(const Touch& finger) { return Clock::Time() - finger.since < Fingers::kIsQuick; }
bool HasLain(const Touch& finger) { return Clock::Time() - finger.since > Fingers::kTaps; }
bool IsTap(const Touch& finger) { return finger.phase == Phase::Ended && !finger.strayed && !HasLain(finger) && !finger.tooMany; }
// Goes by the present distance from the start; the finger's own record stays set even when it
// comes back.
bool Pulls(const Touch& finger) { return Apart(finger.screen, finger.start) > Fingers::kSlips; }
