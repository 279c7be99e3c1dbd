/*
 * Moves, scales and animates the owners of these components in small loops that need no further
 * calls once started. Endless tweens carry the floating, while hovering and twinkling are tasks
 * that wait between steps. Only the hover is switched from outside, through SetInEffect, and its
 * task handle doubles as its on/off state.
 */
#include "game/ui/Effects.h"

#include <cmath>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"

COMPONENT(FloatingAnimation, Component);
SETTINGS(FloatingAnimation, floatHeight, floatDuration);
COMPONENT(XuanFuEffect, Component, SetInEffect);
SETTINGS(XuanFuEffect, radius);
COMPONENT(StarBuLiBuLi, Component);
SETTINGS(StarBuLiBuLi, scaleTime1, scaleTime2, minTime, maxTime);
COMPONENT(QieAni, Component);
SETTINGS(QieAni, num);
COMPONENT(StopParticleScript, Component, OnParticleStop);

void FloatingAnimation::OnFirstFrame() {
    After(&Owner(), Random::Range(1.f, 3.f), [this] {
        // Read after the wait, so the bob starts from wherever the owner is by then. The second
        // half returns to this same y, so the loop repeats without a jump.
        float y = Owner().Position().y;
        Sequence bob = Sequence::On(&Owner());
        bob.Append(MoveY(&Owner(), y + floatHeight, floatDuration / 2).SetEase(Ease::OutQuad));
        bob.Append(MoveY(&Owner(), y, floatDuration / 2).SetEase(Ease::InQuad));
        bob.SetLoops(-1);
    });
}

void XuanFuEffect::SetInEffect(bool inEffect) {
    // Asking twice for the same state changes nothing, so two Hover tasks never move one owner.
    if (inEffect == m_hovering.Running())
        return;
    if (inEffect) {
        m_hovering = Start(Hover());
    } else {
        m_hovering.Stop();
        Owner().SetLocalPosition(oldPos);
    }
}

Task XuanFuEffect::Hover() {
    constexpr float kSpeed = 1.8f;  // radians a second
    for (;;) {
        radian += kSpeed * Clock::Delta();
        Owner().SetLocalPosition(oldPos + Vec3(0, std::cos(radian) * radius));
        co_await NextFrame();
    }
}

void StarBuLiBuLi::OnShow() {
    for (Object* star : Owner().Children())
        star->SetLocalScale(0);
    Start(Twinkle());
}

Task StarBuLiBuLi::Twinkle() {
    while (Owner().ChildCount() > 0) {
        Object* star = Owner().ChildAt(Random::Range(0, Owner().ChildCount()));
        // A star still in its sequence is left alone, and the pause below follows all the same.
        if (!Tweens::Running(star))
            Sequence::On(star).Append(ScaleTo(star, 1, scaleTime1)).Append(ScaleTo(star, 0, scaleTime2));
        co_await Seconds(Random::Range(minTime, maxTime));
    }
}

void QieAni::OnFirstFrame() {
    auto* figure = Owner().Get<Figure>();
    const char *one = num == 1 ? "a1" : "a3", *other = num == 1 ? "a2" : "a4";
    figure->Play(0, one, false);
    // No clip loops, so each end chooses the next: a1 or a2 when num is 1, else a3 or a4.
    figure->OnClipEnd(this, [=](const std::string&) {
        figure->Play(0, Random::Range(0, 100) < 50 ? one : other, false);
    });
}
