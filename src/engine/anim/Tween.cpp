#include "engine/anim/Tween.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/draw/Visual.h"

using Four = std::array<float, 4>;

enum class Property { Position, LocalPosition, X, Y, LocalX, LocalY, Scale, Rotation, Alpha, Tint, Size, WholeSize, Path, LocalPath, Jump, Shake, Number, Nothing, Steps };

struct TweenState {
    Ref<Living> life;  // ends with it, when it has one
    bool bound = false;
    Ref<Object> target;
    Ref<Visual> visual;
    Property property = Property::Nothing;
    Four from{}, to{};
    std::vector<Vec3> points;
    std::function<void(float)> set;
    float strength = 0;  // of a jump's height
    int swings = 0;

    float seconds = 0;
    float delay = 0;
    Ease ease = Ease::OutQuad;
    int loops = 1;
    Loop loop = Loop::Again;
    bool bySpeed = false, relative = false, backwards = false;
    std::string id;
    const Object* scope = nullptr;
    std::function<void()> onStart, onStep, onEnd;

    float time = 0;
    int round = 0;
    bool inside = false;  // belongs to a sequence, which moves it
    bool started = false, paused = false, done = false;

    struct Step {
        float start;
        std::shared_ptr<TweenState> tween;  // or a callback
        std::function<void()> call;
        bool passed = false;
    };
    std::vector<Step> steps;
    float lastStart = 0;  // where the last appended step begins
    float reached = 0;    // within the current round, for the sequence's direction

    bool Alive() const { return !bound || life; }
    float Length() const { return loops < 0 ? INFINITY : delay + seconds * float(loops); }
};

static std::vector<std::shared_ptr<TweenState>>& All() {
    static std::vector<std::shared_ptr<TweenState>> tweens;
    return tweens;
}

static float Eased(Ease ease, float t) {
    constexpr float kPi = 3.14159265f, kBack = 1.70158f;
    auto bounce = [](float x) {
        constexpr float n = 7.5625f, d = 2.75f;
        if (x < 1 / d)
            return n * x * x;
        if (x < 2 / d)
            return n * (x - 1.5f / d) * (x - 1.5f / d) + 0.75f;
        if (x < 2.5f / d)
            return n * (x - 2.25f / d) * (x - 2.25f / d) + 0.9375f;
        return n * (x - 2.625f / d) * (x - 2.625f / d) + 0.984375f;
    };
    float r = 1 - t;
    switch (ease) {
        case Ease::Linear:
        case Ease::Flash: return t;
        case Ease::OutQuad: return 1 - r * r;
        case Ease::InQuad: return t * t;
        case Ease::InOutQuad: return t < 0.5f ? 2 * t * t : 1 - 2 * r * r;
        case Ease::InSine: return 1 - std::cos(t * kPi / 2);
        case Ease::OutSine: return std::sin(t * kPi / 2);
        case Ease::InOutSine: return (1 - std::cos(t * kPi)) / 2;
        case Ease::InCubic: return t * t * t;
        case Ease::OutCubic: return 1 - r * r * r;
        case Ease::InOutCubic: return t < 0.5f ? 4 * t * t * t : 1 - 4 * r * r * r;
        case Ease::OutBack: return 1 - r * r * ((kBack + 1) * r - kBack);
        case Ease::InBack: return t * t * ((kBack + 1) * t - kBack);
        case Ease::OutElastic: return t <= 0 ? 0 : t >= 1 ? 1 : std::pow(2.f, -10 * t) * std::sin((t * 10 - 0.75f) * kPi * 2 / 3) + 1;
        case Ease::OutBounce: return bounce(t);
    }
    return t;
}

static Four Of(Vec3 v) { return {v.x, v.y, v.z, 0}; }
static Vec3 ToVec(const Four& v) { return {v[0], v[1], v[2]}; }

static Four Read(const TweenState& tween) {
    const Object* object = tween.target.Get();
    switch (tween.property) {
        case Property::Position:
        case Property::Path:
        case Property::Jump: return Of(object->Position());
        case Property::LocalPosition:
        case Property::LocalPath:
        case Property::Shake: return Of(object->LocalPosition());
        case Property::X: return {object->Position().x};
        case Property::Y: return {object->Position().y};
        case Property::LocalX: return {object->LocalPosition().x};
        case Property::LocalY: return {object->LocalPosition().y};
        case Property::Scale: return Of(object->LocalScale());
        case Property::Rotation: return {object->LocalRotation()};
        case Property::Alpha: return {object->Alpha()};
        case Property::Size:
        case Property::WholeSize: return {object->Size().x, object->Size().y};
        case Property::Tint: {
            Color tint = tween.visual->Tint();
            return {float(tint.r), float(tint.g), float(tint.b), float(tint.a)};
        }
        default: return tween.from;
    }
}

// A smooth curve through the points, the first and last counted twice.
static Vec3 OnPath(const std::vector<Vec3>& points, float part, bool smooth) {
    float at = part * float(points.size() - 1);
    int i = std::clamp(int(at), 0, int(points.size()) - 2);
    float t = at - float(i);
    auto point = [&](int n) { return points[size_t(std::clamp(n, 0, int(points.size()) - 1))]; };
    Vec3 a = point(i - 1), b = point(i), c = point(i + 1), d = point(i + 2);
    if (!smooth)
        return b + (c - b) * t;
    return (b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) + (b * 3 - a - c * 3 + d) * (t * t * t)) * 0.5f;
}

static void Write(TweenState& tween, float part, float added) {
    Four value;
    for (size_t i = 0; i < 4; ++i)
        value[i] = tween.from[i] + (tween.to[i] - tween.from[i]) * (part + added);
    Object* object = tween.target.Get();
    auto place = [&](Vec3 world) { object->SetPosition(world); };
    switch (tween.property) {
        case Property::Position: place(ToVec(value)); break;
        case Property::LocalPosition: object->SetLocalPosition(ToVec(value)); break;
        case Property::X: place({value[0], object->Position().y, object->Position().z}); break;
        case Property::Y: place({object->Position().x, value[0], object->Position().z}); break;
        case Property::LocalX: object->SetLocalPosition({value[0], object->LocalPosition().y, object->LocalPosition().z}); break;
        case Property::LocalY: object->SetLocalPosition({object->LocalPosition().x, value[0], object->LocalPosition().z}); break;
        case Property::Scale: object->SetLocalScale(ToVec(value)); break;
        case Property::Rotation: object->SetLocalRotation(value[0]); break;
        case Property::Alpha: object->SetAlpha(std::clamp(value[0], 0.f, 1.f)); break;
        case Property::Size: object->SetSize({value[0], value[1]}); break;
        case Property::WholeSize: object->SetSize({std::round(value[0]), std::round(value[1])}); break;
        case Property::Tint: {
            auto byte = [](float v) { return int(std::clamp(v, 0.f, 255.f)); };
            tween.visual->SetTint({byte(value[0]), byte(value[1]), byte(value[2]), byte(value[3])});
            break;
        }
        case Property::Path: place(OnPath(tween.points, part, tween.swings)); break;
        case Property::LocalPath: object->SetLocalPosition(OnPath(tween.points, part, tween.swings)); break;
        case Property::Jump: {
            float hop = std::fmod(part * float(tween.swings), 1.f);
            place(ToVec(value) + Vec3(0, part >= 1 ? 0 : tween.strength * 4 * hop * (1 - hop)));
            break;
        }
        case Property::Shake: {
            float swing = std::sin(part * float(tween.swings) * 6.2831853f) * (1 - part);
            object->SetLocalPosition(ToVec(tween.from) + Vec3(tween.to[0] * swing, tween.to[1] * swing));
            break;
        }
        case Property::Number: tween.set(value[0]); break;
        case Property::Nothing:
        case Property::Steps: break;
    }
}

static void Call(const std::function<void()>& callback) {
    if (!callback)
        return;
    auto copy = callback;  // it may end the tween that holds it
    Guard("tween", copy);
}

static void Begin(TweenState& tween) {
    tween.started = true;
    tween.from = Read(tween);
    if (tween.property == Property::Path || tween.property == Property::LocalPath) {
        tween.points.insert(tween.points.begin(), ToVec(tween.from));
        tween.to = Of(tween.points.back());
    }
    if (tween.relative)
        for (size_t i = 0; i < 4; ++i)
            tween.to[i] += tween.from[i];
    if (tween.backwards)
        std::swap(tween.from, tween.to);
    if (tween.bySpeed) {
        float distance = 0;
        for (size_t i = 1; i < tween.points.size(); ++i)
            distance += (tween.points[i] - tween.points[i - 1]).Length();
        if (tween.points.empty())
            for (size_t i = 0; i < 4; ++i)
                distance = std::hypot(distance, tween.to[i] - tween.from[i]);
        tween.seconds = tween.seconds > 0 ? distance / tween.seconds : 0;
    }
    Call(tween.onStart);
}

static void Move(TweenState& tween, float time);

// Brings a sequence to a moment of its round, forwards or backwards, passing every step on the way.
static void MoveSteps(TweenState& tween, float moment) {
    bool forwards = moment >= tween.reached;
    tween.reached = moment;
    for (size_t n = 0; n < tween.steps.size() && !tween.done; ++n) {
        auto& step = tween.steps[forwards ? n : tween.steps.size() - 1 - n];
        if (step.tween) {
            if (!step.tween->Alive())
                continue;
            if (moment >= step.start || step.tween->started)
                Move(*step.tween, std::max(0.f, moment - step.start));
        } else if (forwards ? !step.passed && moment >= step.start : step.passed && moment <= step.start) {
            step.passed = forwards;
            auto call = step.call;
            Call(call);
        }
    }
}

static void Rewind(TweenState& tween) {
    for (size_t n = tween.steps.size(); n-- > 0;) {
        auto& step = tween.steps[n];
        step.passed = false;
        if (step.tween && step.tween->started && step.tween->Alive()) {
            step.tween->done = false;
            Move(*step.tween, step.tween->delay);
            step.tween->done = false;
        }
    }
    tween.reached = 0;
}

// Shows the tween as it is so many seconds after its making.
static void Move(TweenState& tween, float time) {
    if (time < tween.delay && !tween.started)
        return;
    if (!tween.started)
        Begin(tween);
    float length = tween.seconds;
    float played = std::max(0.f, time - tween.delay);
    int round = length > 0 ? int(std::min(played / length, 1e9f)) : tween.loops < 0 ? 0 : tween.loops;
    bool over = tween.loops >= 0 && round >= tween.loops;
    if (over)
        round = std::max(0, tween.loops - 1);
    float part = over ? 1 : length > 0 ? (played - float(round) * length) / length : 0;
    bool back = tween.loop == Loop::BackAndForth && round % 2 == 1;
    if (tween.property == Property::Steps) {
        for (; tween.round < round && !tween.done; ++tween.round) {
            bool endsBack = tween.loop == Loop::BackAndForth && tween.round % 2 == 1;
            MoveSteps(tween, endsBack ? 0 : length);
            if (tween.loop != Loop::BackAndForth)
                Rewind(tween);
        }
        if (!tween.done)
            MoveSteps(tween, (back ? 1 - part : part) * length);
    } else {
        float eased = Eased(tween.ease, back ? 1 - part : part);
        Guard("tween", [&] { Write(tween, eased, tween.loop == Loop::AddUp ? float(round) : 0); });
    }
    if (tween.done)
        return;
    Call(tween.onStep);
    if (over && !tween.done) {
        tween.done = true;
        Call(tween.onEnd);
    }
}

Tween::Tween(const Tween& other) : m_state(CopyingTree::Now() ? nullptr : other.m_state) {}

Tween& Tween::SetEase(Ease ease) {
    m_state->ease = ease;
    return *this;
}
Tween& Tween::SetDelay(float seconds) {
    m_state->delay = seconds;
    return *this;
}
Tween& Tween::SetLoops(int count, Loop kind) {
    m_state->loops = count;
    m_state->loop = kind;
    return *this;
}
Tween& Tween::SetId(std::string id, const Object* scope) {
    m_state->id = std::move(id);
    m_state->scope = scope;
    return *this;
}
Tween& Tween::SetId(int id) { return SetId("#" + std::to_string(id)); }
Tween& Tween::BySpeed() {
    m_state->bySpeed = true;
    return *this;
}
Tween& Tween::Relative() {
    m_state->relative = true;
    return *this;
}
Tween& Tween::From() {
    m_state->backwards = true;
    return *this;
}
Tween& Tween::OnStart(std::function<void()> callback) {
    m_state->onStart = std::move(callback);
    return *this;
}
Tween& Tween::OnStep(std::function<void()> callback) {
    m_state->onStep = std::move(callback);
    return *this;
}
Tween& Tween::OnEnd(std::function<void()> callback) {
    m_state->onEnd = std::move(callback);
    return *this;
}

bool Tween::Running() const { return m_state && !m_state->done && m_state->Alive(); }
void Tween::Pause() {
    if (m_state)
        m_state->paused = true;
}
void Tween::Resume() {
    if (m_state)
        m_state->paused = false;
}
void Tween::Kill() {
    if (m_state)
        m_state->done = true;
}

static void Finish(const std::shared_ptr<TweenState>& tween) {
    if (tween->done || !tween->Alive())
        return;
    if (tween->loops < 0)
        tween->loops = tween->round + 1;  // an endless one ends with the round it is in
    if (!tween->started)
        Begin(*tween);
    tween->onStep = nullptr;  // which may be the one that asks for the end
    Move(*tween, tween->Length() + 1);
}

void Tween::Complete() {
    if (m_state)
        Finish(m_state);
}

static void Bind(TweenState& state, Object* target) {
    state.target = target;
    state.life = target;
    state.bound = true;
}

Tween MakeTween(Object* target, TweenState made) {
    auto state = std::make_shared<TweenState>(std::move(made));
    Bind(*state, target);
    All().push_back(state);
    Tween tween;
    tween.m_state = state;
    return tween;
}

static Tween Make(Object* target, Property property, Four to, float seconds) {
    TweenState state;
    state.property = property;
    state.to = to;
    state.seconds = seconds;
    return MakeTween(target, std::move(state));
}

Tween MoveTo(Object* target, Vec3 world, float seconds) { return Make(target, Property::Position, Of(world), seconds); }
Tween MoveLocal(Object* target, Vec3 local, float seconds) { return Make(target, Property::LocalPosition, Of(local), seconds); }
Tween MoveX(Object* target, float x, float seconds) { return Make(target, Property::X, {x}, seconds); }
Tween MoveY(Object* target, float y, float seconds) { return Make(target, Property::Y, {y}, seconds); }
Tween MoveLocalX(Object* target, float x, float seconds) { return Make(target, Property::LocalX, {x}, seconds); }
Tween MoveLocalY(Object* target, float y, float seconds) { return Make(target, Property::LocalY, {y}, seconds); }
Tween ScaleTo(Object* target, Vec3 scale, float seconds) { return Make(target, Property::Scale, Of(scale), seconds); }
Tween ScaleTo(Object* target, float scale, float seconds) { return ScaleTo(target, Vec3(scale, scale, scale), seconds); }
Tween RotateTo(Object* target, float degrees, float seconds) { return Make(target, Property::Rotation, {degrees}, seconds); }
Tween FadeTo(Object* target, float alpha, float seconds) { return Make(target, Property::Alpha, {alpha}, seconds); }
Tween SizeTo(Object* target, Vec2 size, float seconds, bool wholeUnits) {
    return Make(target, wholeUnits ? Property::WholeSize : Property::Size, {size.x, size.y}, seconds);
}

Tween TintTo(Visual* target, Color tint, float seconds) {
    TweenState state;
    state.property = Property::Tint;
    state.to = {float(tint.r), float(tint.g), float(tint.b), float(tint.a)};
    state.seconds = seconds;
    state.visual = target;
    return MakeTween(target ? &target->Owner() : nullptr, std::move(state));
}

Tween PathTo(Object* target, std::vector<Vec3> points, float seconds, bool smooth, bool local) {
    TweenState state;
    state.property = points.empty() ? Property::Nothing : local ? Property::LocalPath : Property::Path;
    state.points = std::move(points);
    state.seconds = seconds;
    state.swings = smooth;
    return MakeTween(target, std::move(state));
}

Tween JumpTo(Object* target, Vec3 world, float height, int jumps, float seconds) {
    TweenState state;
    state.property = Property::Jump;
    state.to = Of(world);
    state.strength = height;
    state.swings = std::max(1, jumps);
    state.seconds = seconds;
    return MakeTween(target, std::move(state)).SetEase(Ease::Linear);
}

Tween Shake(Object* target, Vec2 strength, int swings, float seconds) {
    TweenState state;
    state.property = Property::Shake;
    state.to = {strength.x, strength.y};
    state.swings = swings;
    state.seconds = seconds;
    return MakeTween(target, std::move(state)).SetEase(Ease::Linear);
}

Tween PunchScale(Object* target, float strength, float seconds) {
    Vec3 scale = target->LocalScale();
    return ScaleTo(target, scale * (1 + strength), seconds / 2).SetLoops(2, Loop::BackAndForth);
}

Tween NumberTo(Object* owner, float from, float to, float seconds, std::function<void(float)> set) {
    TweenState state;
    state.property = Property::Number;
    state.from = {from};
    state.to = {to};
    state.seconds = seconds;
    state.set = std::move(set);
    return MakeTween(owner, std::move(state));
}

Tween After(Object* owner, float seconds, std::function<void()> callback) {
    return Make(owner, Property::Nothing, {}, seconds).OnEnd(std::move(callback));
}

Sequence Sequence::On(Object* target) {
    Sequence sequence;
    TweenState state;
    state.property = Property::Steps;
    sequence.m_state = MakeTween(target, std::move(state)).m_state;
    return sequence;
}

Sequence& Sequence::Append(Tween tween) {
    m_state->lastStart = m_state->seconds;
    return Join(std::move(tween));
}

Sequence& Sequence::Join(Tween tween) {
    if (!tween.m_state)
        return *this;
    tween.m_state->inside = true;
    float start = m_state->lastStart;
    m_state->steps.push_back({start, tween.m_state, nullptr});
    m_state->seconds = std::max(m_state->seconds, start + tween.m_state->Length());
    return *this;
}

Sequence& Sequence::Wait(float seconds) {
    m_state->seconds += seconds;
    m_state->lastStart = m_state->seconds;
    return *this;
}

Sequence& Sequence::Call(std::function<void()> callback) {
    m_state->lastStart = m_state->seconds;
    m_state->steps.push_back({m_state->seconds, nullptr, std::move(callback)});
    return *this;
}

void Tweens::Step(float seconds) {
    auto& all = All();
    for (size_t i = 0, count = all.size(); i < count; ++i) {
        TweenState& tween = *all[i];
        if (tween.done || tween.paused || tween.inside)
            continue;
        if (!tween.Alive()) {
            tween.done = true;
            continue;
        }
        auto keep = all[i];
        tween.time += seconds;
        Move(tween, tween.time);
    }
    std::erase_if(all, [](const auto& tween) { return tween->done || tween->inside; });
}

template <class F>
static void ForEach(F&& wanted, bool complete) {
    auto& all = All();
    for (size_t i = 0, count = all.size(); i < count; ++i) {
        auto tween = all[i];
        if (tween->done || tween->inside || !wanted(*tween))
            continue;
        if (complete)
            Finish(tween);
        tween->done = true;
    }
}

void Tweens::Kill(const Object* target, bool complete) {
    ForEach([=](const TweenState& tween) { return tween.bound && tween.target == target; }, complete);
}

void Tweens::KillId(const std::string& id, const Object* scope, bool complete) {
    ForEach([&](const TweenState& tween) { return tween.id == id && tween.scope == scope; }, complete);
}

void Tweens::KillId(int id, bool complete) { KillId("#" + std::to_string(id), nullptr, complete); }

bool Tweens::Running(const Object* target) {
    return std::any_of(All().begin(), All().end(), [=](const auto& tween) {
        return !tween->done && !tween->inside && tween->bound && tween->target == target;
    });
}

int Tweens::Count() {
    return int(std::count_if(All().begin(), All().end(), [](const auto& tween) { return !tween->done && !tween->inside; }));
}

void Tweens::Clear() { All().clear(); }
