#include "engine/anim/Tween.h"

#include <array>
#include <limits>

#include "engine/anim/Ease.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Visual.h"

using Numbers = std::array<float, 4>;

// What a tween changes, as up to four numbers.
struct Property {
    Numbers (*read)(const TweenState&);
    void (*write)(TweenState&, const Numbers&);
};

// A step of a sequence: it plays from this second on.
struct Part {
    double at;
    std::shared_ptr<TweenState> tween;
};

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
    const Property* property = nullptr;
    void (*shape)(TweenState&, float along) = nullptr;
    Numbers from{}, to{};
    std::function<void()> onStep, onStart, onEnd;

    bool bySpeed = false;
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

    std::vector<Vec3> points;    // of a path, with
    std::vector<float> lengths;  // the way up to each
    bool smooth = false;
    Vec2 strength;  // of a jump or shake
    int swings = 0;

    std::vector<Part> parts;  // of a sequence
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

// Ended tweens leave their memory to the next ones.
template <class T>
struct Pool {
    using value_type = T;
    struct Free {
        Free* next;
    };
    static inline Free* s_free = nullptr;

    Pool() = default;
    template <class U>
    Pool(const Pool<U>&) {}
    T* allocate(size_t) {
        if (!s_free)
            return static_cast<T*>(::operator new(sizeof(T)));
        return reinterpret_cast<T*>(std::exchange(s_free, s_free->next));
    }
    void deallocate(T* memory, size_t) { s_free = new (memory) Free{s_free}; }
    bool operator==(const Pool&) const { return true; }
};

static std::vector<std::shared_ptr<TweenState>>& All() {
    static auto* all = new std::vector<std::shared_ptr<TweenState>>;
    return *all;
}

// While tweens are being walked, none leaves the list.
static int s_walks = 0;
struct Walk {
    Walk() { ++s_walks; }
    ~Walk() { --s_walks; }
};

// Moments this near to each other count as one.
static constexpr double Close = 1e-5;

// Playing

static void Run(const TweenState& s, const std::function<void()>& callback) {
    if (callback)
        Guard(s.target ? s.target->Name() : "tween", callback);
}

static float Distance(const Numbers& a, const Numbers& b) {
    float sum = 0;
    for (size_t i = 0; i < a.size(); ++i)
        sum += (a[i] - b[i]) * (a[i] - b[i]);
    return std::sqrt(sum);
}

static void Straight(TweenState& s, float along) {
    Numbers now;
    for (size_t i = 0; i < now.size(); ++i)
        now[i] = s.from[i] + (s.to[i] - s.from[i]) * along;
    // The end is met to the bit.
    s.property->write(s, along == 1 ? s.to : now);
}

// From a way at a certain speed to the time that it takes.
static void Measure(TweenState& s) {
    if (!std::exchange(s.bySpeed, false) || s.Lost())
        return;
    Numbers from = s.property ? s.property->read(s) : s.to;
    float way = s.points.empty() ? Distance(s.relative ? Numbers{} : from, s.to) : 0;
    Vec2 last = s.relative ? Vec2() : Vec2(from[0], from[1]);
    for (Vec3 point : s.points)
        way += (std::exchange(last, point.XY()) - point.XY()).Length();
    s.seconds = s.seconds > 0 ? way / s.seconds : 0;
}

static void LayPath(TweenState& s) {
    std::vector<Vec3> through{{s.from[0], s.from[1], s.from[2]}};
    for (Vec3 point : s.points) {
        if (s.relative)
            point += through[0];
        if (!(point.XY() == through.back().XY()))
            through.push_back(point);
    }
    s.points = {through[0]};
    for (int i = 1; i < int(through.size()); ++i) {
        Vec3 a = through[size_t(std::max(i - 2, 0))], b = through[size_t(i - 1)], c = through[size_t(i)];
        Vec3 d = through[std::min(size_t(i + 1), through.size() - 1)];
        for (float t = 0.1f; s.smooth && t < 0.95f; t += 0.1f)
            s.points.push_back((b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) +
                                (b * 3 - a - c * 3 + d) * (t * t * t)) * 0.5f);
        s.points.push_back(c);
    }
    s.lengths = {0};
    for (size_t i = 1; i < s.points.size(); ++i)
        s.lengths.push_back(s.lengths.back() + (s.points[i] - s.points[i - 1]).Length());
}

static void Begin(TweenState& s) {
    if (std::exchange(s.begun, true))
        return;
    Measure(s);
    if (s.property) {
        s.from = s.property->read(s);
        if (!s.points.empty())
            LayPath(s);
        else if (s.relative)
            for (size_t i = 0; i < s.to.size(); ++i)
                s.to[i] += s.from[i];
        if (s.backwards)
            std::swap(s.from, s.to);
    }
    Run(s, s.onStart);
}

// Puts everything where it stands at this moment of the movement, without callbacks; before 0 is the start.
static void Place(TweenState& s, double time);

static void PlaceParts(TweenState& s, double at) {
    // What comes later goes back to its start, then what has been reached takes its place.
    for (size_t i = s.parts.size(); i-- > 0;)
        if (s.parts[i].at > at && s.parts[i].tween->begun)
            Place(*s.parts[i].tween, -1);
    for (Part& part : s.parts)
        if (part.at <= at && part.tween->begun)
            Place(*part.tween, at - part.at);
}

static void Place(TweenState& s, double time) {
    if (s.killed || s.Lost())
        return;
    int round = 0;
    double at = time;
    if (time >= s.Total() - Close) {
        round = std::max(s.loops, 1) - 1;
        at = s.seconds;
    } else if (time > 0) {
        round = int(time / s.seconds);
        at = time - double(round) * s.seconds;
    }
    if (time < 0)
        at = s.sequence ? -1 : 0;
    if (s.loop == Loop::BackAndForth && round % 2)
        at = s.seconds - at;
    if (s.sequence)
        return PlaceParts(s, at);
    if (!s.shape)
        return;
    float part = s.seconds > 0 ? float(at / s.seconds) : time < 0 ? 0 : 1;
    s.shape(s, Eased(s.ease, part) + (s.loop == Loop::AddUp ? float(round) : 0));
}

static void Reset(TweenState& s) {
    s.over = false;
    s.round = 0;
    for (Part& part : s.parts)
        Reset(*part.tween);
}

// The next round goes on from where the target has come to.
static void GoOn(TweenState& s) {
    for (Part& part : s.parts)
        GoOn(*part.tween);
    if (!s.property || !s.begun)
        return;
    Numbers end = s.to;
    for (size_t i = 0; i < s.to.size(); ++i)
        s.to[i] -= s.from[i];
    s.from = end;
    s.relative = true;
    s.backwards = s.begun = false;
}

static void Play(TweenState& s, double time);

static void PlayParts(TweenState& s, double at) {
    for (size_t i = 0; i < s.parts.size() && s.parts[i].at <= at + Close; ++i) {
        TweenState& part = *s.parts[i].tween;
        if (part.Lost())
            part.killed = true;
        if (part.Alive())
            Play(part, std::max(0.0, at - s.parts[i].at));
        if (!s.Alive())
            return;
    }
}

static void PlayBack(TweenState& s, double at) {
    PlaceParts(s, at);
    for (size_t i = s.parts.size(); i-- > 0 && s.parts[i].at >= at - Close && s.Alive();) {
        TweenState& part = *s.parts[i].tween;
        if (part.call && std::exchange(part.over, false))
            Run(part, part.onEnd);
    }
}

static void PlayRounds(TweenState& s, double time) {
    for (;;) {
        double at = std::min<double>(time - double(s.round) * s.seconds, s.seconds);
        bool back = s.loop == Loop::BackAndForth && s.round % 2;
        if (back)
            PlayBack(s, s.seconds - at);
        else
            PlayParts(s, at);
        bool last = s.seconds <= 0 || (s.loops >= 0 && s.round + 1 >= s.loops);
        if (!s.Alive() || last || time < (s.round + 1.0) * s.seconds - Close)
            return;
        ++s.round;
        if (s.loop == Loop::BackAndForth && s.round % 2)
            continue;
        if (s.loop == Loop::Again)
            PlaceParts(s, -1);
        for (Part& part : s.parts) {
            Reset(*part.tween);
            if (s.loop == Loop::AddUp)
                GoOn(*part.tween);
        }
    }
}

// Moves on to this moment and runs the callbacks on the way.
static void Play(TweenState& s, double time) {
    Begin(s);
    if (!s.Alive())
        return;
    if (s.sequence)
        PlayRounds(s, time);
    else
        Place(s, time);
    if (s.Alive())
        Run(s, s.onStep);
    if (!s.Alive() || time < s.Total() - Close)
        return;
    s.over = true;
    Run(s, s.onEnd);
}

static void Finish(TweenState& s) {
    if (!s.Alive() || std::exchange(s.finishing, true))
        return;
    if (s.Lost() || std::isinf(s.Total()))
        s.killed = true;
    else
        Play(s, s.Total());
}

// All tweens

static Tween Start(TweenState&& state) {
    auto added = std::allocate_shared<TweenState>(Pool<TweenState>(), std::move(state));
    added->born = Clock::Frame();
    All().push_back(added);
    return Tween(std::move(added));
}

static void Sweep() {
    if (s_walks > 0)
        return;
    std::erase_if(All(), [](const std::shared_ptr<TweenState>& s) {
        if (s->nested)
            return true;
        if (s->Alive())
            return false;
        // Callbacks may hold the tween's own handle.
        s->onStart = s->onStep = s->onEnd = nullptr;
        s->parts.clear();
        return true;
    });
}

static void Step(TweenState& s, float seconds) {
    if (s.Lost())
        s.killed = true;
    if (!s.Alive() || s.paused || s.nested)
        return;
    // In the frame of its creation a tween shows its start; it ends in a later one.
    bool fresh = s.born == Clock::Frame();
    if (!fresh)
        s.time += seconds;
    if (s.time >= s.delay - Close && !(fresh && s.Total() <= Close))
        Play(s, s.time - s.delay);
}

void Tweens::Step(float seconds) {
    {
        Walk walk;
        for (size_t i = 0; i < All().size(); ++i)
            ::Step(*All()[i], seconds);
    }
    Sweep();
}

// Those that run on their own and the steps of sequences.
template <class F>
static void Visit(TweenState& s, const F& visit) {
    if (!s.Alive())
        return;
    visit(s);
    for (size_t i = 0; i < s.parts.size(); ++i)
        Visit(*s.parts[i].tween, visit);
}

template <class F>
static void Stop(const F& wanted, bool complete) {
    Walk walk;
    for (size_t i = 0, count = All().size(); i < count; ++i) {
        if (All()[i]->nested)
            continue;
        Visit(*All()[i], [&](TweenState& s) {
            if (!wanted(s))
                return;
            if (complete)
                Finish(s);
            s.killed = true;
        });
    }
}

void Tweens::Kill(const Object* target, bool complete) {
    if (target)
        Stop([=](const TweenState& s) { return s.target == target; }, complete);
}

void Tweens::KillId(const std::string& id, const Object* scope, bool complete) {
    Stop([&](const TweenState& s) { return s.id == id && s.scoped == (scope != nullptr) && s.scope == scope; }, complete);
}

void Tweens::KillId(int id, bool complete) { KillId(ToText(id), nullptr, complete); }

bool Tweens::Running(const Object* target) {
    bool found = false;
    for (const auto& s : All())
        if (!s->nested && !found)
            Visit(*s, [&](const TweenState& at) { found = found || (target && at.target == target); });
    return found;
}

int Tweens::Count() {
    const auto& all = All();
    return int(std::count_if(all.begin(), all.end(), [](const auto& s) { return s->Alive() && !s->nested; }));
}

void Tweens::Clear() {
    for (const auto& s : All())
        s->killed = true;
    Sweep();
}

// Settings

Tween::Tween(const Tween& other) : m_state(CopyingTree::Now() ? nullptr : other.m_state) {}

static TweenState& Settings(const std::shared_ptr<TweenState>& state) {
    static TweenState nobody;
    return state ? *state : nobody = {};
}

Tween& Tween::SetEase(Ease ease) {
    Settings(m_state).ease = ease;
    return *this;
}

Tween& Tween::SetDelay(float seconds) {
    Settings(m_state).delay = seconds;
    return *this;
}

Tween& Tween::SetLoops(int count, Loop kind) {
    Settings(m_state).loops = count;
    Settings(m_state).loop = kind;
    return *this;
}

Tween& Tween::SetId(std::string id, const Object* scope) {
    TweenState& s = Settings(m_state);
    s.id = std::move(id);
    s.scope = const_cast<Object*>(scope);
    s.scoped = scope;
    return *this;
}

Tween& Tween::SetId(int id) { return SetId(ToText(id)); }

Tween& Tween::BySpeed() {
    Settings(m_state).bySpeed = true;
    return *this;
}

Tween& Tween::Relative() {
    Settings(m_state).relative = true;
    return *this;
}

Tween& Tween::From() {
    Settings(m_state).backwards = true;
    return *this;
}

Tween& Tween::OnStart(std::function<void()> callback) {
    Settings(m_state).onStart = std::move(callback);
    return *this;
}

Tween& Tween::OnStep(std::function<void()> callback) {
    Settings(m_state).onStep = std::move(callback);
    return *this;
}

Tween& Tween::OnEnd(std::function<void()> callback) {
    Settings(m_state).onEnd = std::move(callback);
    return *this;
}

bool Tween::Running() const { return m_state && m_state->Alive() && !m_state->Lost(); }
void Tween::Pause() { Settings(m_state).paused = true; }
void Tween::Resume() { Settings(m_state).paused = false; }
void Tween::Kill() { Settings(m_state).killed = true; }

void Tween::Complete() {
    Walk walk;
    if (auto state = m_state)
        Finish(*state);
}

// Sequences

Sequence Sequence::On(Object* target) {
    TweenState s;
    s.target = target;
    s.owned = target;
    s.sequence = true;
    return Sequence(Start(std::move(s)).m_state);
}

void Sequence::Put(const Tween& tween, double at) {
    TweenState& s = Settings(m_state);
    if (!tween.m_state || tween.m_state == m_state)
        return;
    TweenState& part = *tween.m_state;
    part.nested = true;
    Measure(part);
    s.joinAt = at + part.delay;
    s.parts.push_back({s.joinAt, tween.m_state});
    s.seconds = std::max(s.seconds, float(s.joinAt + part.Total()));
}

Sequence& Sequence::Append(Tween tween) {
    Put(tween, Settings(m_state).seconds);
    return *this;
}

Sequence& Sequence::Join(Tween tween) {
    Put(tween, Settings(m_state).joinAt);
    return *this;
}

Sequence& Sequence::Wait(float seconds) {
    TweenState& s = Settings(m_state);
    s.joinAt = s.seconds;
    s.seconds += seconds;
    return *this;
}

Sequence& Sequence::Call(std::function<void()> callback) {
    Tween call = After(nullptr, 0, std::move(callback));
    Settings(call.m_state).call = true;
    return Append(call);
}

// What can change

static Numbers From(Vec3 v) { return {v.x, v.y, v.z}; }
static Vec3 ToVec3(const Numbers& n) { return {n[0], n[1], n[2]}; }

static const Property s_place{
    [](const TweenState& s) { return From(s.target->Position()); },
    [](TweenState& s, const Numbers& n) { s.target->SetPosition(ToVec3(n)); },
};
static const Property s_local{
    [](const TweenState& s) { return From(s.target->LocalPosition()); },
    [](TweenState& s, const Numbers& n) { s.target->SetLocalPosition(ToVec3(n)); },
};
static const Property s_x{
    [](const TweenState& s) { return Numbers{s.target->Position().x}; },
    [](TweenState& s, const Numbers& n) {
        Vec3 place = s.target->Position();
        s.target->SetPosition({n[0], place.y, place.z});
    },
};
static const Property s_y{
    [](const TweenState& s) { return Numbers{s.target->Position().y}; },
    [](TweenState& s, const Numbers& n) {
        Vec3 place = s.target->Position();
        s.target->SetPosition({place.x, n[0], place.z});
    },
};
static const Property s_localX{
    [](const TweenState& s) { return Numbers{s.target->LocalPosition().x}; },
    [](TweenState& s, const Numbers& n) {
        Vec3 place = s.target->LocalPosition();
        s.target->SetLocalPosition({n[0], place.y, place.z});
    },
};
static const Property s_localY{
    [](const TweenState& s) { return Numbers{s.target->LocalPosition().y}; },
    [](TweenState& s, const Numbers& n) {
        Vec3 place = s.target->LocalPosition();
        s.target->SetLocalPosition({place.x, n[0], place.z});
    },
};
static const Property s_scale{
    [](const TweenState& s) { return From(s.target->LocalScale()); },
    [](TweenState& s, const Numbers& n) { s.target->SetLocalScale(ToVec3(n)); },
};
static const Property s_turn{
    [](const TweenState& s) { return Numbers{s.target->LocalRotation()}; },
    [](TweenState& s, const Numbers& n) { s.target->SetLocalRotation(n[0]); },
};
static const Property s_alpha{
    [](const TweenState& s) { return Numbers{s.target->Alpha()}; },
    [](TweenState& s, const Numbers& n) { s.target->SetAlpha(std::clamp(n[0], 0.f, 1.f)); },
};
static const Property s_size{
    [](const TweenState& s) { return Numbers{s.target->Size().x, s.target->Size().y}; },
    [](TweenState& s, const Numbers& n) {
        s.target->SetSize(s.wholeUnits ? Vec2(std::round(n[0]), std::round(n[1])) : Vec2(n[0], n[1]));
    },
};
static const Property s_tint{
    [](const TweenState& s) {
        Color c = s.visual ? s.visual->Tint() : Color();
        return Numbers{float(c.r), float(c.g), float(c.b), float(c.a)};
    },
    [](TweenState& s, const Numbers& n) {
        auto part = [](float x) { return int(std::clamp(x, 0.f, 255.f) + 0.5f); };
        if (s.visual)
            s.visual->SetTint({part(n[0]), part(n[1]), part(n[2]), part(n[3])});
    },
};
static const Property s_number{
    [](const TweenState& s) { return s.from; },
    [](TweenState& s, const Numbers& n) { Guard("number tween", [&] { s.set(n[0]); }); },
};

static TweenState Change(const Property& property, Object* target, Numbers to, float seconds) {
    TweenState s;
    s.property = &property;
    s.shape = Straight;
    s.target = target;
    s.owned = true;
    s.to = to;
    s.seconds = seconds;
    return s;
}

Tween MoveTo(Object* target, Vec3 world, float seconds) { return Start(Change(s_place, target, From(world), seconds)); }
Tween MoveLocal(Object* target, Vec3 local, float seconds) {
    return Start(Change(s_local, target, From(local), seconds));
}
Tween MoveX(Object* target, float x, float seconds) { return Start(Change(s_x, target, {x}, seconds)); }
Tween MoveY(Object* target, float y, float seconds) { return Start(Change(s_y, target, {y}, seconds)); }
Tween MoveLocalX(Object* target, float x, float seconds) { return Start(Change(s_localX, target, {x}, seconds)); }
Tween MoveLocalY(Object* target, float y, float seconds) { return Start(Change(s_localY, target, {y}, seconds)); }
Tween ScaleTo(Object* target, Vec3 scale, float seconds) {
    return Start(Change(s_scale, target, From(scale), seconds));
}
Tween ScaleTo(Object* target, float scale, float seconds) {
    return ScaleTo(target, Vec3(scale, scale, scale), seconds);
}
Tween RotateTo(Object* target, float degrees, float seconds) {
    return Start(Change(s_turn, target, {degrees}, seconds));
}
Tween FadeTo(Object* target, float alpha, float seconds) { return Start(Change(s_alpha, target, {alpha}, seconds)); }

Tween TintTo(Visual* target, Color tint, float seconds) {
    TweenState s = Change(s_tint, target ? &target->Owner() : nullptr,
                          {float(tint.r), float(tint.g), float(tint.b), float(tint.a)}, seconds);
    s.visual = target;
    return Start(std::move(s));
}

Tween SizeTo(Object* target, Vec2 size, float seconds, bool wholeUnits) {
    TweenState s = Change(s_size, target, {size.x, size.y}, seconds);
    s.wholeUnits = wholeUnits;
    return Start(std::move(s));
}

static void AlongPath(TweenState& s, float along) {
    float way = std::clamp(along, 0.f, 1.f) * s.lengths.back();
    size_t next = size_t(std::upper_bound(s.lengths.begin(), s.lengths.end(), way) - s.lengths.begin());
    if (next == s.lengths.size())
        return s.property->write(s, From(s.points.back()));
    Vec3 a = s.points[next - 1], b = s.points[next];
    float part = (way - s.lengths[next - 1]) / (s.lengths[next] - s.lengths[next - 1]);
    s.property->write(s, From(a + (b - a) * part));
}

Tween PathTo(Object* target, std::vector<Vec3> points, float seconds, bool smooth, bool local) {
    if (points.empty())
        return After(target, seconds, nullptr);
    TweenState s = Change(local ? s_local : s_place, target, {}, seconds);
    s.shape = AlongPath;
    s.points = std::move(points);
    s.smooth = smooth;
    return Start(std::move(s));
}

Tween JumpTo(Object* target, Vec3 world, float height, int jumps, float seconds) {
    TweenState s = Change(s_place, target, From(world), seconds);
    s.ease = Ease::Linear;
    s.strength = {0, height};
    s.swings = std::max(jumps, 1);
    s.shape = [](TweenState& s, float along) {
        Numbers now = s.to;
        if (along < 1) {
            float up = along * float(s.swings);
            up -= std::floor(up);
            for (size_t i = 0; i < now.size(); ++i)
                now[i] = s.from[i] + (s.to[i] - s.from[i]) * along;
            now[1] += s.strength.y * 4 * up * (1 - up);
        }
        s.property->write(s, now);
    };
    return Start(std::move(s));
}

// Swings that die away; the target ends exactly where it began.
static float Swing(const TweenState& s, float along, int more = 0) {
    return along >= 1 ? 0 : (1 - along) * std::sin(6.2831853f * float(s.swings + more) * along);
}

Tween Shake(Object* target, Vec2 strength, int swings, float seconds) {
    TweenState s = Change(s_local, target, {}, seconds);
    s.ease = Ease::Linear;
    s.strength = strength;
    s.swings = std::max(swings, 1);
    s.shape = [](TweenState& s, float along) {
        Numbers now = s.from;
        now[0] += s.strength.x * Swing(s, along);
        now[1] += s.strength.y * Swing(s, along, 1);
        s.property->write(s, now);
    };
    return Start(std::move(s));
}

Tween PunchScale(Object* target, float strength, float seconds) {
    TweenState s = Change(s_scale, target, {}, seconds);
    s.ease = Ease::Linear;
    s.strength = {strength, strength};
    s.swings = 2;
    s.shape = [](TweenState& s, float along) {
        float by = 1 + s.strength.x * Swing(s, along);
        s.property->write(s, {s.from[0] * by, s.from[1] * by, s.from[2]});
    };
    return Start(std::move(s));
}

Tween NumberTo(Object* owner, float from, float to, float seconds, std::function<void(float)> set) {
    TweenState s = Change(s_number, owner, {to}, seconds);
    s.owned = owner;
    s.from = {from};
    s.set = std::move(set);
    return Start(std::move(s));
}

Tween After(Object* owner, float seconds, std::function<void()> callback) {
    TweenState s;
    s.target = owner;
    s.owned = owner;
    s.seconds = seconds;
    s.onEnd = std::move(callback);
    return Start(std::move(s));
}
