#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Ref.h"

class Object;
class Visual;

enum class Ease {
    OutQuad,  // the default
    Linear, InQuad, InOutQuad, InSine, OutSine, InOutSine, InCubic, OutCubic, InOutCubic,
    OutBack, InBack, OutElastic, OutBounce, Flash,
};

enum class Loop { Again, BackAndForth, AddUp };

struct TweenState;

// A change over time: a move, a fade, a number, or a sequence of such. It belongs to its target and ends silently with
// it; without a target it runs until it is over. The start value is read when it starts to move, after its delay.
// Settings chain:
//     MoveTo(icon, counter, 0.6f).SetEase(Ease::InCubic).OnEnd([=] { ... });
class Tween {
public:
    Tween() = default;
    // A copied component has no tweens yet.
    Tween(const Tween& other);
    Tween& operator=(const Tween& other) = default;

    Tween& SetEase(Ease ease);
    Tween& SetDelay(float seconds);
    // So many rounds in all, each way of BackAndForth counted; -1 never ends.
    Tween& SetLoops(int count, Loop kind = Loop::Again);
    // Gently there and back, for ever
    Tween& Sway() { return SetEase(Ease::InOutSine).SetLoops(-1, Loop::BackAndForth); }
    Tween& SetId(std::string id, const Object* scope = nullptr);
    Tween& SetId(int id);
    Tween& Relative();  // the end is counted from the start value
    Tween& From();      // jumps to the end value and comes back to where it stood
    Tween& OnStart(std::function<void()> callback);
    Tween& OnEnd(std::function<void()> callback);

    bool Running() const;
    void Pause();
    void Resume();
    void Kill();
    // Jumps to the end and runs what is left to run, also from inside one of its callbacks. Endless ones just stop.
    void Complete();

    explicit Tween(std::shared_ptr<TweenState> state) : m_state(std::move(state)) {}

protected:
    friend class Sequence;

    std::shared_ptr<TweenState> m_state;
};

// Steps one after another or side by side. An empty sequence still completes. On the way back of
// BackAndForth only its own calls run again, not the callbacks of its steps.
class Sequence : public Tween {
public:
    static Sequence On(Object* target);
    Sequence& Append(Tween tween);
    Sequence& Join(Tween tween);    // starts together with the last one appended
    Sequence& Wait(float seconds);
    Sequence& Call(std::function<void()> callback);

private:
    using Tween::Tween;
    void Put(const Tween& tween, double at);
};

Tween MoveTo(Object* target, Vec3 world, float seconds);
Tween MoveLocal(Object* target, Vec3 local, float seconds);
Tween MoveY(Object* target, float y, float seconds);
Tween MoveLocalX(Object* target, float x, float seconds);
Tween MoveLocalY(Object* target, float y, float seconds);
Tween ScaleTo(Object* target, Vec3 scale, float seconds);
Tween ScaleTo(Object* target, float scale, float seconds);
Tween RotateTo(Object* target, float degrees, float seconds);  // also beyond half a turn
Tween Spin(Object* target, float seconds);                     // round and round
Tween FadeTo(Object* target, float alpha, float seconds);      // the object with all below it
Tween TintTo(Visual* target, Color tint, float seconds);
Tween SizeTo(Object* target, Vec2 size, float seconds, bool wholeUnits = false);
// From where the target stands through all these points, evenly fast but for the ease.
Tween PathTo(Object* target, std::vector<Vec3> points, float seconds, bool smooth = true, bool local = false);
Tween JumpTo(Object* target, Vec3 world, float height, int jumps, float seconds);
Tween Shake(Object* target, Vec2 strength, int swings, float seconds);
Tween PunchScale(Object* target, float strength, float seconds);
// Any number; it ends with its owner.
Tween NumberTo(Object* owner, float from, float to, float seconds, std::function<void(float)> set);
// Nothing but time.
Tween After(Object* owner, float seconds, std::function<void()> callback);

// All tweens.
class Tweens {
public:
    static void Step(float seconds);
    // Stops everything on a target without callbacks; with complete, jumps to the ends and runs them.
    static void Kill(const Object* target, bool complete = false);
    static void KillId(const std::string& id, const Object* scope = nullptr, bool complete = false);
    static void KillId(int id, bool complete = false);
    static bool Running(const Object* target);
    static int Count();
    static void Clear();
};
