/*
 * Moves, turns and fades parts of a picture with tweens that repeat; only Passing runs a task,
 * which starts new tweens for each pass. Passing and Hourglass start at each show and kill their
 * tweens on hiding, while the others are set up once, on the first frame.
 */
#include "engine/widgets/Motions.h"

#include <algorithm>
#include <cmath>

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"

COMPONENT(Passing, Component);
SETTINGS(Passing, way, seconds, pause, first, from, to, steady);
COMPONENT(Turning, Component);
SETTINGS(Turning, seconds);
COMPONENT(Hourglass, Component);
COMPONENT(Rippling, Component);
SETTINGS(Rippling, lift, seconds, lag);
COMPONENT(Flickering, Component);
SETTINGS(Flickering, low, seconds);

void Passing::OnCreate() {
    m_home = Owner().LocalPosition();
    m_alpha = Owner().Alpha();
    for (const std::string& stop : Split(way, ' ')) {
        auto place = Split(stop, ',');
        m_way.push_back(m_home + Vec3(float(ToDouble(place.front())), float(ToDouble(place.back()))));
    }
}

void Passing::OnHide() { Tweens::Kill(&Owner()); }

Task Passing::Pass() {
    constexpr float kComes = 0.15f, kGoes = 0.3f;  // parts of its time
    Object* thing = &Owner();
    // A negative first starts the first pass partway: -2 of 4 seconds gives 0.5. With three stops
    // that is index 1, so it sets out from the first stop towards the second.
    float done = std::max(0.f, -first / seconds);
    thing->SetAlpha(done > 0 ? m_alpha : 0);
    co_await Seconds(std::max(0.f, first));
    for (;; done = 0) {
        const auto passed = m_way.begin() + int(done * float(m_way.size()));
        const float left = seconds * (1 - done);
        Tweens::Kill(thing);  // the last step of the way before would take it back there
        thing->SetLocalPosition(passed == m_way.begin() ? m_home : *(passed - 1));
        thing->SetLocalScale(std::lerp(from, to, done));
        ScaleTo(thing, to, left).SetEase(Ease::OutQuad);
        if (!m_way.empty())
            PathTo(thing, {passed, m_way.end()}, left, true, true).SetEase(steady ? Ease::Linear : Ease::InOutSine);
        FadeTo(thing, m_alpha, seconds * kComes);
        // Of 3 seconds, the first 0.45 fade in and the last 0.9 fade out. A first pass with less
        // than that left begins fading out at once.
        FadeTo(thing, 0, seconds * kGoes).SetDelay(std::max(0.f, left - seconds * kGoes));
        co_await Seconds(left + Random::Range(pause, 2 * pause));
    }
}

void Turning::OnFirstFrame() { RotateTo(&Owner(), seconds < 0 ? -360.f : 360.f, std::abs(seconds)).SetEase(Ease::Linear).SetLoops(-1); }

void Hourglass::OnShow() {
    // Hiding may have stopped it halfway through a turn.
    Owner().SetLocalRotation(0);
    Sequence::On(&Owner()).Append(RotateTo(&Owner(), -180, 2).SetEase(Ease::InOutCubic)).Wait(1).SetLoops(-1);
}

void Hourglass::OnHide() { Tweens::Kill(&Owner()); }

void Rippling::OnFirstFrame() {
    float wait = 0;
    for (Object* part : Owner().Children()) {
        // The delay grows by lag for each child: at 0.12 the third starts 0.24 seconds after the
        // first.
        MoveLocalY(part, part->LocalPosition().y + lift, seconds).Sway().SetDelay(wait);
        wait += lag;
    }
}

// Steps of the golden ratio keep neighbours apart.
void Flickering::OnFirstFrame() {
    // Shared by all flickering objects: they draw 0.618, 0.236, 0.854 and so on, which sets both
    // their delay and a pace between 0.8 and 1.2 of seconds.
    static float next = 0;
    next = std::fmod(next + 0.618034f, 1.f);
    FadeTo(&Owner(), Owner().Alpha() * low, seconds * (0.8f + 0.4f * next)).Sway().SetDelay(seconds * next);
}
