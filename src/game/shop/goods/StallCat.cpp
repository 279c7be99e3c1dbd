/*
 * Shows the cat awake or asleep by switching child objects, with timers tied to her body that send
 * her back to sleep.
 */
#include "game/shop/goods/StallCat.h"

#include "engine/anim/Tween.h"

COMPONENT(StallCat, Component, ClickCat);

void StallCat::OnFirstFrame() { ScaleTo(m_body->Find("asleep"), {1, 1.025f, 1}, 1.8f).Sway(); }

void StallCat::Wake(bool awake) {
    m_body->Find("awake")->SetActive(awake);
    m_body->Find("asleep")->SetActive(!awake);
    m_dreams->SetActive(!awake);
}

void StallCat::ClickCat() {
    constexpr float kLooks = 1.4f;
    // Ends what still runs on the body before the new punch. The sway from OnFirstFrame belongs to
    // the child "asleep" instead.
    Tweens::Kill(m_body, true);
    Wake(true);
    PunchScale(m_body, 0.08f, 0.35f);
    After(m_body, kLooks, [this] { Wake(false); });
}

void StallCat::Arrive() {
    constexpr float kGoodsFly = 0.5f, kLooks = 0.9f;
    Wake(true);
    m_body->SetLocalScale(0);
    ScaleTo(m_body, 1, 0.35f).SetEase(Ease::OutBack).SetDelay(kGoodsFly);
    // She sleeps 1.4 seconds after the call: 0.5 of waiting plus 0.9 of looking.
    After(m_body, kGoodsFly + kLooks, [this] { Wake(false); });
}

void StallCat::Leave() {
    constexpr float kSeconds = 0.5f;
    Tweens::Kill(m_body, true);
    Wake(true);
    JumpTo(&Owner(), Owner().ToWorld({260, -70}), 0.9f, 1, kSeconds);
    // The fade starts at 0.3 seconds and so ends together with the jump, just when the object is
    // destroyed.
    FadeTo(&Owner(), 0, 0.2f).SetDelay(kSeconds - 0.2f);
    Owner().Destroy(kSeconds);
}
