#pragma once

#include <array>
#include <functional>
#include <limits>
#include <memory>
#include <string>
#include <vector>

#include "engine/anim/Tween.h"
#include "engine/draw/Visual.h"

// For those that make kinds of tweens; all others use Tween.h.

using Numbers = std::array<float, 4>;

// What a tween changes, as up to four numbers.
struct TweenProperty {
    Numbers (*read)(const TweenState&);
    void (*write)(TweenState&, const Numbers&);
};

// A step of a sequence: it plays from this second on.
struct TweenPart {
    double at;
    std::shared_ptr<TweenState> tween;
};

// Counts the tweens that act on an object, or are named for it: what has none is stopped at once.
struct NoteEnd {
    void operator()(const Object* object) const;
};
using Noted = std::unique_ptr<const Object, NoteEnd>;

// A tween, or a sequence of them, as it runs.
struct TweenState {
    // What every frame needs stands first.
    double time = 0;  // since its creation
    long born = 0;
    float seconds = 0;  // of one round
    float delay = 0;
    int loops = 1;
    int round = 0;
    Loop loop = Loop::Again;
    Ease ease = Ease::OutQuad;
    bool begun = false;
    bool over = false;
    bool killed = false;
    bool paused = false;
    bool nested = false;
    bool owned = false;  // ends with its target
    bool sequence = false;
    Ref<Object> target;
    // What it changes, and how. A tween without a property passes time, or is a sequence.
    const TweenProperty* property = nullptr;
    void (*shape)(TweenState&, float along) = nullptr;
    Numbers from{}, to{};
    std::function<void()> onStart, onEnd;

    bool relative = false;
    bool backwards = false;
    bool wholeUnits = false;
    bool call = false;  // a sequence's own callback
    bool finishing = false;  // on the way to its end: its callbacks may ask for that again
    Ref<Visual> visual;
    std::function<void(float)> set;
    std::string id;
    Ref<Object> scope;
    bool scoped = false;
    Noted onTarget, onScope;

    std::vector<Vec3> points;    // of a path, with
    std::vector<float> lengths;  // the way up to each
    bool smooth = false;
    Vec2 strength;  // of a jump or shake
    int swings = 0;

    std::vector<TweenPart> parts;  // of a sequence
    double joinAt = 0;

    bool Alive() const { return !over && !killed; }
    bool Lost() const { return owned && !target; }
    // Without the delay.
    double Total() const {
        if (loops < 0 && seconds > 0)
            return std::numeric_limits<double>::infinity();
        return double(seconds) * std::max(loops, 1);
    }
};

Tween StartTween(TweenState&& state);
