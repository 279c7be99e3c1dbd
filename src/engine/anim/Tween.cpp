/*
 * Keeps running tweens in one list, moves them on at each step and runs their callbacks.
 * Tweens::Step gives each its time; Play begins it, puts it in place and ends it, and for a
 * sequence PlayRounds passes the time on to the parts. Place only sets values and runs no start or
 * end callbacks, which is what rewinding relies on. Callbacks may start, kill or complete tweens,
 * so the lists are walked by index, Alive is asked again after calls, and Sweep removes nothing
 * while a TweenWalk exists.
 */
#include "engine/anim/Tween.h"

#include <unordered_map>

#include "engine/anim/Ease.h"
#include "engine/anim/TweenState.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"

namespace {
// Ended tweens leave their memory to the next ones; what many at once have taken goes back.
template <class T>
struct TweenPool {
    using value_type = T;
    // Lies in the freed block itself, so the list of free blocks needs no memory of its own.
    struct Free {
        Free* next;
    };
    static constexpr int kMost = 500;
    static inline Free* s_free = nullptr;
    static inline int s_count = 0;

    TweenPool() = default;
    template <class U>
    TweenPool(const TweenPool<U>&) {}
    // The count is ignored: each block holds a single T, which is what allocate_shared asks for.
    T* allocate(size_t) {
        if (!s_free)
            return static_cast<T*>(::operator new(sizeof(T)));
        --s_count;
        return reinterpret_cast<T*>(std::exchange(s_free, s_free->next));
    }
    void deallocate(T* memory, size_t) {
        if (s_count == kMost)
            return ::operator delete(memory);
        ++s_count;
        s_free = new (memory) Free{s_free};
    }
    // The free list is static, so a block taken through one pool may be given back through
    // another.
    bool operator==(const TweenPool&) const { return true; }
};
}

static std::vector<std::shared_ptr<TweenState>>& All() {
    // Never deleted, so tweens can still be reached while other statics are destroyed.
    static auto* all = new std::vector<std::shared_ptr<TweenState>>;
    return *all;
}

// How many tweens hold an object as target or scope. Kill, KillId and Running look here first and
// skip the walk for objects without any.
static std::unordered_map<const Object*, int>& Counts() {
    static auto* counts = new std::unordered_map<const Object*, int>;
    return *counts;
}

static Noted Note(const Object* object) {
    if (object)
        ++Counts()[object];
    return Noted(object);
}

// The object may be gone by now, so its address is only a key here. It must have been counted by
// Note, which leaves out null.
void NoteEnd::operator()(const Object* object) const {
    auto count = Counts().find(object);
    if (--count->second == 0)
        Counts().erase(count);
}

// While tweens are being walked, none leaves the list.
static int s_walks = 0;
namespace {
struct TweenWalk {
    // A count rather than a flag, because a callback inside Step may call Kill, which walks again.
    TweenWalk() { ++s_walks; }
    ~TweenWalk() { --s_walks; }
};
}

// Moments this near to each other count as one.
static constexpr double kClose = 1e-5;

// Playing

static void Run(const TweenState& s, const std::function<void()>& callback) {
    if (callback)
        Guard(s.target ? s.target->Name() : "tween", callback);
}

static void LayPath(TweenState& s) {
    std::vector<Vec3> through{{s.from[0], s.from[1], s.from[2]}};
    for (Vec3 point : s.points) {
        if (s.relative)
            point += through[0];
        // A point at the same XY as the one before would add a section without length, so it is
        // dropped.
        if (!(point.XY() == through.back().XY()))
            through.push_back(point);
    }
    s.points = {through[0]};
    for (int i = 1; i < int(through.size()); ++i) {
        // A Catmull-Rom curve runs from b to c, with a and d as neighbours; at both ends the
        // outermost point stands in for the missing one. Smooth sections get nine points between
        // and then c, straight ones just c.
        Vec3 a = through[size_t(std::max(i - 2, 0))], b = through[size_t(i - 1)], c = through[size_t(i)];
        Vec3 d = through[std::min(size_t(i + 1), through.size() - 1)];
        for (float t = 0.1f; s.smooth && t < 0.95f; t += 0.1f)
            s.points.push_back((b * 2 + (c - a) * t + (a * 2 - b * 5 + c * 4 - d) * (t * t) +
                                (b * 3 - a - c * 3 + d) * (t * t * t)) * 0.5f);
        s.points.push_back(c);
    }
    // Running sums, one for each point: (0, 0), (3, 4), (3, 10) give 0, 5, 11.
    s.lengths = {0};
    for (size_t i = 1; i < s.points.size(); ++i)
        s.lengths.push_back(s.lengths.back() + (s.points[i] - s.points[i - 1]).Length());
}

static void Begin(TweenState& s) {
    // Set before anything runs, so the start value is read once and a callback that comes back
    // here doesn't begin it again.
    if (std::exchange(s.begun, true))
        return;
    if (s.property) {
        s.from = s.property->read(s);
        if (!s.points.empty())
            LayPath(s);
        else if (s.relative)
            for (size_t i = 0; i < s.to.size(); ++i)
                s.to[i] += s.from[i];
        // Relative ends are worked out first: from 10 by 3 gives 10 to 13, and the swap makes it
        // 13 to 10.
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
    for (TweenPart& part : s.parts)
        if (part.at <= at && part.tween->begun)
            Place(*part.tween, at - part.at);
}

static void Place(TweenState& s, double time) {
    if (s.killed || s.Lost())
        return;
    int round = 0;
    double at = time;
    // The end is the full last round, not the start of one more. Otherwise, with rounds of 2
    // seconds, time 5 is round 2 at 1 second; back and forth, 2.5 is round 1 at 0.5, turned into
    // 1.5.
    if (time >= s.Total() - kClose) {
        round = std::max(s.loops, 1) - 1;
        at = s.seconds;
    } else if (time > 0) {
        round = int(time / s.seconds);
        at = time - double(round) * s.seconds;
    }
    // A sequence passes on -1, so that parts starting at 0 count as later ones and go back too.
    if (time < 0)
        at = s.sequence ? -1 : 0;
    if (s.loop == Loop::BackAndForth && round % 2)
        at = s.seconds - at;
    if (s.sequence)
        return PlaceParts(s, at);
    if (!s.shape)
        return;
    float part = s.seconds > 0 ? float(at / s.seconds) : time < 0 ? 0 : 1;
    // With AddUp the shape gets values beyond 1: half way through round 2, a linear ease gives
    // 2.5.
    s.shape(s, Eased(s.ease, part) + (s.loop == Loop::AddUp ? float(round) : 0));
}

// Leaves begun and the start values alone, so a repeated round moves between the same ends as
// before.
static void Reset(TweenState& s) {
    s.over = false;
    s.round = 0;
    for (TweenPart& part : s.parts)
        Reset(*part.tween);
}

// The next round goes on from where the target has come to.
static void GoOn(TweenState& s) {
    for (TweenPart& part : s.parts)
        GoOn(*part.tween);
    if (!s.property || !s.begun)
        return;
    // A move from 2 to 5 keeps its distance of 3. Begin then reads where the target stands, 5, and
    // makes the end 8.
    Numbers end = s.to;
    for (size_t i = 0; i < s.to.size(); ++i)
        s.to[i] -= s.from[i];
    s.from = end;
    s.relative = true;
    s.backwards = s.begun = false;
}

static void Play(TweenState& s, double time);

static void PlayParts(TweenState& s, double at) {
    // Stopping at the first later part needs the list in order of at. Put sees to that as long as
    // delays and waits aren't negative.
    for (size_t i = 0; i < s.parts.size() && s.parts[i].at <= at + kClose; ++i) {
        TweenState& part = *s.parts[i].tween;
        if (part.Lost())
            part.killed = true;
        if (part.Alive())
            Play(part, std::max(0.0, at - s.parts[i].at));
        // A callback of the part may have killed the whole sequence.
        if (!s.Alive())
            return;
    }
}

static void PlayBack(TweenState& s, double at) {
    PlaceParts(s, at);
    for (size_t i = s.parts.size(); i-- > 0 && s.parts[i].at >= at - kClose && s.Alive();) {
        TweenState& part = *s.parts[i].tween;
        // Only calls that ran on the way out have over set. Clearing it makes each run once on the
        // way back.
        if (part.call && std::exchange(part.over, false))
            Run(part, part.onEnd);
    }
}

static void PlayRounds(TweenState& s, double time) {
    for (;;) {
        // One long step may cover several rounds. With rounds of 2 seconds, time 5 plays rounds 0
        // and 1 to their ends and round 2 up to 1 second.
        double at = std::min<double>(time - double(s.round) * s.seconds, s.seconds);
        bool back = s.loop == Loop::BackAndForth && s.round % 2;
        if (back)
            PlayBack(s, s.seconds - at);
        else
            PlayParts(s, at);
        // A sequence without length counts as done after one round, or an endless one would never
        // leave this loop.
        bool last = s.seconds <= 0 || (s.loops >= 0 && s.round + 1 >= s.loops);
        if (!s.Alive() || last || time < (s.round + 1.0) * s.seconds - kClose)
            return;
        ++s.round;
        // The way back needs over still set on the calls for PlayBack, so Reset waits until the
        // next way out.
        if (s.loop == Loop::BackAndForth && s.round % 2)
            continue;
        if (s.loop == Loop::Again)
            PlaceParts(s, -1);
        for (TweenPart& part : s.parts) {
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
    if (!s.Alive() || time < s.Total() - kClose)
        return;
    // Set before the callback, so that Complete called from inside it doesn't end the tween twice.
    s.over = true;
    Run(s, s.onEnd);
}

static void Finish(TweenState& s) {
    // The flag stops callbacks on the way to the end from entering here again through Complete.
    if (!s.Alive() || std::exchange(s.finishing, true))
        return;
    if (s.Lost() || std::isinf(s.Total()))
        s.killed = true;
    else
        Play(s, s.Total());
}

// All tweens

Tween StartTween(TweenState&& state) {
    // State and reference count share one block from the pool.
    auto added = std::allocate_shared<TweenState>(TweenPool<TweenState>(), std::move(state));
    added->born = Clock::Frame();
    added->onTarget = Note(added->target);
    All().push_back(added);
    return Tween(std::move(added));
}

static void Sweep() {
    if (s_walks > 0)
        return;
    std::erase_if(All(), [](const std::shared_ptr<TweenState>& s) {
        // A step of a sequence is held by the parts of that sequence and moved by it, so it leaves
        // the list.
        if (s->nested)
            return true;
        if (s->Alive())
            return false;
        // Callbacks may hold the tween's own handle.
        s->onStart = s->onEnd = nullptr;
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
    // Play counts from the end of the delay: with a delay of 0.5, time 0.7 plays moment 0.2. A
    // tween without length waits for the next frame, which leaves time to set its callbacks.
    if (s.time >= s.delay - kClose && !(fresh && s.Total() <= kClose))
        Play(s, s.time - s.delay);
}

void Tweens::Step(float seconds) {
    {
        TweenWalk walk;
        // Callbacks may add to the list, which would break iterators; the added tweens still get
        // their first step in this round.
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
    TweenWalk walk;
    // The count is taken beforehand, so tweens that callbacks start during the walk are spared.
    for (size_t i = 0, count = All().size(); i < count; ++i) {
        if (All()[i]->nested)
            continue;
        Visit(*All()[i], [&](TweenState& s) {
            if (!wanted(s))
                return;
            if (complete)
                Finish(s);
            // Killing a step leaves its sequence running: PlayParts passes over it, and its time
            // still counts.
            s.killed = true;
        });
    }
}

void Tweens::Kill(const Object* target, bool complete) {
    // Null is never counted, so this does nothing for it.
    if (Counts().contains(target))
        Stop([=](const TweenState& s) { return s.target == target; }, complete);
}

void Tweens::KillId(const std::string& id, const Object* scope, bool complete) {
    auto wanted = [&](const TweenState& s) {
        // The flag keeps a call without a scope from matching a tween that was given one, even if
        // that scope now reads as null.
        return s.scope == scope && s.scoped == (scope != nullptr) && s.id == id;
    };
    if (!scope || Counts().contains(scope))
        Stop(wanted, complete);
}

void Tweens::KillId(int id, bool complete) { KillId(ToText(id), nullptr, complete); }

bool Tweens::Running(const Object* target) {
    if (!Counts().contains(target))
        return false;
    bool found = false;
    for (const auto& s : All())
        if (!s->nested && !found)
            Visit(*s, [&](const TweenState& at) { found = found || at.target == target; });
    return found;
}

int Tweens::Count() {
    const auto& all = All();
    return int(std::count_if(all.begin(), all.end(), [](const auto& s) { return s->Alive() && !s->nested; }));
}

void Tweens::Clear() {
    for (const auto& s : All())
        s->killed = true;
    // From inside a callback this removes nothing yet; the killed tweens then go at the end of
    // Tweens::Step.
    Sweep();
}

// Settings

Tween::Tween(const Tween& other) : m_state(CopyingTree::Now() ? nullptr : other.m_state) {}

static TweenState& Settings(const std::shared_ptr<TweenState>& state) {
    static TweenState nobody;
    // An empty handle writes to a spare state that is wiped at each use, so chained settings still
    // work and have no effect.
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
    // Counted like a target, since KillId skips scopes that aren't in Counts.
    s.onScope = Note(scope);
    return *this;
}

Tween& Tween::SetId(int id) { return SetId(ToText(id)); }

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

Tween& Tween::OnEnd(std::function<void()> callback) {
    Settings(m_state).onEnd = std::move(callback);
    return *this;
}

// Lost is asked as well, because the target may have gone since the last step marked such tweens
// as killed.
bool Tween::Running() const { return m_state && m_state->Alive() && !m_state->Lost(); }
void Tween::Pause() { Settings(m_state).paused = true; }
void Tween::Resume() { Settings(m_state).paused = false; }
void Tween::Kill() { Settings(m_state).killed = true; }

void Tween::Complete() {
    TweenWalk walk;
    // The copy keeps the state alive if a callback replaces this handle.
    if (auto state = m_state)
        Finish(*state);
}

// Sequences

Sequence Sequence::On(Object* target) {
    TweenState s;
    s.target = target;
    s.owned = target;
    s.sequence = true;
    return Sequence(StartTween(std::move(s)).m_state);
}

void Sequence::Put(const Tween& tween, double at) {
    TweenState& s = Settings(m_state);
    if (!tween.m_state || tween.m_state == m_state)
        return;
    TweenState& part = *tween.m_state;
    part.nested = true;
    // Delay and length are read now, so set them before adding the tween. In a sequence of 1
    // second, one with delay 0.5 and length 2 starts at 1.5 and makes the sequence 3.5 long.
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
    // A tween joined after this starts together with the wait, an appended one after it.
    s.joinAt = s.seconds;
    s.seconds += seconds;
    return *this;
}

Sequence& Sequence::Call(std::function<void()> callback) {
    Tween call = After(nullptr, 0, std::move(callback));
    // Marks it for PlayBack, which runs calls on the way back but no callbacks of other steps.
    Settings(call.m_state).call = true;
    return Append(call);
}
