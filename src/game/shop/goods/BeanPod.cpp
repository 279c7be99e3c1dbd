/*
 * Draws the time that has passed in a period as beans that grow one after another. Grow takes the
 * period's start and length, and Ripen redraws the beans every 20 seconds from the clock, so a pod
 * that was hidden catches up when OnShow starts it again. If a new period replaces an earlier one,
 * Burst plays first and then starts Ripen.
 */
#include "game/shop/goods/BeanPod.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/draw/Image.h"

COMPONENT(BeanPod, Component);

void BeanPod::OnShow() {
    if (m_since)
        m_ripening = Start(Ripen());
}

void BeanPod::Grow(int64_t since, int seconds) {
    // Neither the first period nor the same one given again lets the pod burst; ripening just
    // starts afresh.
    const bool before = m_since && m_since != since;
    m_since = since;
    m_seconds = seconds;
    m_ripening.Stop();
    if (!Running())
        return;
    if (before)
        Burst();
    else
        m_ripening = Start(Ripen());
}

float BeanPod::Ripe() const {
    // Kept within the period. With 6 beans and 1500 of 3600 seconds gone the result is 2.5: two
    // beans are ripe, and the third is drawn at 0.55 + 0.45 * 0.5 = 0.775 of its size.
    const auto passed = float(std::clamp<int64_t>(Clock::Since(int64_t(m_since)), 0, m_seconds));
    return passed / float(m_seconds) * float(Owner().ChildCount());
}

void BeanPod::Show(int bean, float ripe) const {
    constexpr float kSeed = 0.55f, kGreen = 0.1f;
    Object* shown = Owner().ChildAt(bean);
    shown->Get<Image>()->SetPicture(ripe > kGreen ? "stall/bean" : "stall/seed");
    shown->SetLocalScale(kSeed + (1 - kSeed) * ripe);
}

Task BeanPod::Ripen() {
    constexpr float kLook = 20;
    for (;;) {
        for (int bean = 0; bean < Owner().ChildCount(); ++bean)
            Show(bean, std::clamp(Ripe() - float(bean), 0.f, 1.f));
        co_await Seconds(kLook);
    }
}

void BeanPod::Burst() {
    for (int i = 0; i < Owner().ChildCount(); ++i) {
        Object* bean = Owner().ChildAt(i);
        Tweens::Kill(bean);
        Sequence pops = Sequence::On(bean);
        pops.Wait(0.07f * float(i)).Call([this, i] { Show(i, 1); });
        pops.Append(ScaleTo(bean, 1.35f, 0.12f).SetEase(Ease::OutQuad)).Append(ScaleTo(bean, 0, 0.2f).SetEase(Ease::InQuad));
        // The last bean waits longest, so its end is the end of the whole burst.
        if (i + 1 == Owner().ChildCount())
            pops.OnEnd([this] { m_ripening = Start(Ripen()); });
    }
}
