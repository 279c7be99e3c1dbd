#include <cmath>

#include "engine/anim/TweenState.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"

// What tweens can change, and the ways on which they do it.

static Numbers From(Vec3 v) { return {v.x, v.y, v.z}; }
static Vec3 ToVec3(const Numbers& n) { return {n[0], n[1], n[2]}; }

static const TweenProperty s_place{
    [](const TweenState& s) { return From(s.target->Position()); },
    [](TweenState& s, const Numbers& n) { s.target->SetPosition(ToVec3(n)); },
};
static const TweenProperty s_local{
    [](const TweenState& s) { return From(s.target->LocalPosition()); },
    [](TweenState& s, const Numbers& n) { s.target->SetLocalPosition(ToVec3(n)); },
};
static const TweenProperty s_y{
    [](const TweenState& s) { return Numbers{s.target->Position().y}; },
    [](TweenState& s, const Numbers& n) {
        Vec3 place = s.target->Position();
        s.target->SetPosition({place.x, n[0], place.z});
    },
};
static const TweenProperty s_localX{
    [](const TweenState& s) { return Numbers{s.target->LocalPosition().x}; },
    [](TweenState& s, const Numbers& n) {
        Vec3 place = s.target->LocalPosition();
        s.target->SetLocalPosition({n[0], place.y, place.z});
    },
};
static const TweenProperty s_localY{
    [](const TweenState& s) { return Numbers{s.target->LocalPosition().y}; },
    [](TweenState& s, const Numbers& n) {
        Vec3 place = s.target->LocalPosition();
        s.target->SetLocalPosition({place.x, n[0], place.z});
    },
};
static const TweenProperty s_scale{
    [](const TweenState& s) { return From(s.target->LocalScale()); },
    [](TweenState& s, const Numbers& n) { s.target->SetLocalScale(ToVec3(n)); },
};
static const TweenProperty s_turn{
    [](const TweenState& s) { return Numbers{s.target->LocalRotation()}; },
    [](TweenState& s, const Numbers& n) { s.target->SetLocalRotation(n[0]); },
};
static const TweenProperty s_alpha{
    [](const TweenState& s) { return Numbers{s.target->Alpha()}; },
    [](TweenState& s, const Numbers& n) { s.target->SetAlpha(std::clamp(n[0], 0.f, 1.f)); },
};
static const TweenProperty s_size{
    [](const TweenState& s) { return Numbers{s.target->Size().x, s.target->Size().y}; },
    [](TweenState& s, const Numbers& n) {
        s.target->SetSize(s.wholeUnits ? Vec2(std::round(n[0]), std::round(n[1])) : Vec2(n[0], n[1]));
    },
};
static const TweenProperty s_tint{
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
static const TweenProperty s_number{
    [](const TweenState& s) { return s.from; },
    [](TweenState& s, const Numbers& n) { Guard("number tween", [&] { s.set(n[0]); }); },
};

static void Straight(TweenState& s, float along) {
    Numbers now;
    for (size_t i = 0; i < now.size(); ++i)
        now[i] = s.from[i] + (s.to[i] - s.from[i]) * along;
    // The end is met to the bit.
    s.property->write(s, along == 1 ? s.to : now);
}

static TweenState Change(const TweenProperty& property, Object* target, Numbers to, float seconds) {
    TweenState s;
    s.property = &property;
    s.shape = Straight;
    s.target = target;
    s.owned = true;
    s.to = to;
    s.seconds = seconds;
    return s;
}

static Tween Start(const TweenProperty& property, Object* target, Numbers to, float seconds) {
    return StartTween(Change(property, target, to, seconds));
}

Tween MoveTo(Object* target, Vec3 world, float seconds) { return Start(s_place, target, From(world), seconds); }
Tween MoveLocal(Object* target, Vec3 local, float seconds) { return Start(s_local, target, From(local), seconds); }
Tween MoveY(Object* target, float y, float seconds) { return Start(s_y, target, {y}, seconds); }
Tween MoveLocalX(Object* target, float x, float seconds) { return Start(s_localX, target, {x}, seconds); }
Tween MoveLocalY(Object* target, float y, float seconds) { return Start(s_localY, target, {y}, seconds); }
Tween ScaleTo(Object* target, Vec3 scale, float seconds) { return Start(s_scale, target, From(scale), seconds); }
Tween ScaleTo(Object* target, float scale, float seconds) {
    return ScaleTo(target, Vec3(scale, scale, scale), seconds);
}
Tween RotateTo(Object* target, float degrees, float seconds) { return Start(s_turn, target, {degrees}, seconds); }
Tween Spin(Object* target, float seconds) { return RotateTo(target, 360, seconds).SetEase(Ease::Linear).SetLoops(-1); }
Tween FadeTo(Object* target, float alpha, float seconds) { return Start(s_alpha, target, {alpha}, seconds); }

Tween TintTo(Visual* target, Color tint, float seconds) {
    TweenState s = Change(s_tint, target ? &target->Owner() : nullptr,
                          {float(tint.r), float(tint.g), float(tint.b), float(tint.a)}, seconds);
    s.visual = target;
    return StartTween(std::move(s));
}

Tween SizeTo(Object* target, Vec2 size, float seconds, bool wholeUnits) {
    TweenState s = Change(s_size, target, {size.x, size.y}, seconds);
    s.wholeUnits = wholeUnits;
    return StartTween(std::move(s));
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
    return StartTween(std::move(s));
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
    return StartTween(std::move(s));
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
    return StartTween(std::move(s));
}

// One at a time: a second would take the size in the middle of the first for the one to come back to.
Tween PunchScale(Object* target, float strength, float seconds) {
    Tweens::KillId("punch", target, true);
    TweenState s = Change(s_scale, target, {}, seconds);
    s.ease = Ease::Linear;
    s.strength = {strength, strength};
    s.swings = 2;
    s.shape = [](TweenState& s, float along) {
        float by = 1 + s.strength.x * Swing(s, along);
        s.property->write(s, {s.from[0] * by, s.from[1] * by, s.from[2]});
    };
    return StartTween(std::move(s)).SetId("punch", target);
}

Tween NumberTo(Object* owner, float from, float to, float seconds, std::function<void(float)> set) {
    TweenState s = Change(s_number, owner, {to}, seconds);
    s.owned = owner;
    s.from = {from};
    s.set = std::move(set);
    return StartTween(std::move(s));
}

Tween After(Object* owner, float seconds, std::function<void()> callback) {
    TweenState s;
    s.target = owner;
    s.owned = owner;
    s.seconds = seconds;
    s.onEnd = std::move(callback);
    return StartTween(std::move(s));
}
