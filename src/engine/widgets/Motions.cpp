#include "engine/widgets/Motions.h"

#include <cmath>

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"

COMPONENT(Passing, Component);
SETTINGS(Passing, way, seconds, pause, first, from, to, steady);
COMPONENT(Turning, Component);
SETTINGS(Turning, seconds);
COMPONENT(Rippling, Component);
SETTINGS(Rippling, lift, seconds, lag);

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
    thing->SetAlpha(0);
    co_await Seconds(first);
    for (;;) {
        Tweens::Kill(thing);  // the last step of the way before would take it back there
        thing->SetLocalPosition(m_home);
        thing->SetLocalScale(from);
        ScaleTo(thing, to, seconds).SetEase(Ease::OutQuad);
        if (!m_way.empty())
            PathTo(thing, m_way, seconds, true, true).SetEase(steady ? Ease::Linear : Ease::InOutSine);
        FadeTo(thing, m_alpha, seconds * kComes);
        FadeTo(thing, 0, seconds * kGoes).SetDelay(seconds * (1 - kGoes));
        co_await Seconds(seconds + Random::Range(pause, 2 * pause));
    }
}

void Turning::OnFirstFrame() { RotateTo(&Owner(), seconds < 0 ? -360.f : 360.f, std::abs(seconds)).SetEase(Ease::Linear).SetLoops(-1); }

void Rippling::OnFirstFrame() {
    float wait = 0;
    for (Object* part : Owner().Children()) {
        MoveLocalY(part, part->LocalPosition().y + lift, seconds).Sway().SetDelay(wait);
        wait += lag;
    }
}
