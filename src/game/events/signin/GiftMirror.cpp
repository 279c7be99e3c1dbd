/*
 * Shows a mirror that lights a stone for each gift taken and, while the costume can still be won,
 * swaps between the day's look and the costume. Show sets the day and starts Mean, which swaps by
 * itself; a tap swaps at once and starts the waiting anew. Both go through Dress, which also
 * changes the spoken line, the laugh and the girl's pose.
 */
#include "game/events/signin/GiftMirror.h"

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/core/Texts.h"
#include "game/events/signin/SignInEvent.h"

COMPONENT(GiftMirror, Component, ClickMirror, ClickRed);

constexpr int kOpinions = 151221;  // one for each day's look
constexpr int kPromise = 151228;   // what it says of the costume before its day

void GiftMirror::Show(int taken, int day, bool waits) {
    Object& stones = *Owner().Find("stones");
    for (int i = 0; i < stones.ChildCount(); ++i) {
        Object* light = stones.ChildAt(i)->ChildAt(0);
        // With three taken, stones 0 to 2 are lit and stone 3 sways if a gift waits.
        const bool next = waits && i == taken;
        Tweens::Kill(light);
        light->SetActive(i < taken || next);
        // The stopped sway may have left the light half faded.
        light->SetAlpha(1);
        if (next)
            FadeTo(light, 0.15f, 0.7f).Sway();
    }
    // A second call for the same day only renews the stones and leaves look and timer alone.
    if (std::exchange(m_day, day) == day)
        return;
    Dress(day, m_look >= 0);
    m_meaning.Stop();
    m_meaning = Start(Mean());
}

// On the last day the costume stays on. Who can't win it any more doesn't see it.
bool GiftMirror::Promises() const { return m_day != SignInEvent::kLast && SignInEvent::Instance().CostumeIsInReach(); }

Task GiftMirror::Mean() {
    constexpr float kNonsense = 7, kCostume = 4.5f;
    // Asked again before each wait, so the swapping ends once the costume is out of reach. The
    // day's look stays 7 seconds, the costume 4.5.
    while (Promises()) {
        co_await Seconds(m_look == m_day ? kNonsense : kCostume);
        Dress(m_look == m_day ? SignInEvent::kLast : m_day, true);
    }
}

// However fast a child taps: what flickers isn't good for everybody's eyes.
void GiftMirror::ClickMirror() {
    Sounds::Play("spoon_glass");
    // While the flash fades, for 0.45 seconds, a tap brings only a laugh.
    if (!Promises() || Tweens::Running(Owner().Find("flash")))
        return Laugh();
    m_meaning.Stop();
    Dress(m_look == m_day ? SignInEvent::kLast : m_day, true);
    m_meaning = Start(Mean());
}

void GiftMirror::Dress(int look, bool sudden) {
    m_look = look;
    const bool costume = look == SignInEvent::kLast;
    Object& looks = *Owner().Find("glass");
    for (int i = 0; i < looks.ChildCount(); ++i)
        looks.ChildAt(i)->SetActive(i == look);
    auto said = Owner().Find("said");
    said->At<Label>("text").SetText(Texts::Of(costume && m_day != look ? kPromise : kOpinions + look));
    Tweens::Kill(said);
    said->SetLocalScale(0.6f);
    ScaleTo(said, 1, 0.3f).SetEase(Ease::OutBack);
    if (sudden) {
        auto flash = Owner().Find("flash");
        Tweens::Kill(flash);
        flash->SetAlpha(1);
        FadeTo(flash, 0, 0.45f);
    }
    Laugh();
    React(costume ? "stand1" : "startled");
}

// Then she stands there like that for as long as it is on.
void GiftMirror::React(const char* clip) {
    Figure& red = At<Figure>("red");
    red.Play(0, clip, false);
    // The name is copied for the later call. Comparing it keeps the end of another clip, such as
    // the looping one, from starting the loop again. The look is read only then, so a change in
    // between counts.
    red.OnClipEnd(this, [this, &red, first = std::string(clip)](const std::string& ended) {
        if (ended == first)
            red.Play(0, m_look == SignInEvent::kLast || m_glad ? "stand2" : "puzzled", true);
    });
}

void GiftMirror::ClickRed() { React("jump"); }

void GiftMirror::Laugh() {
    auto face = Owner().Find("face");
    auto laughs = [face](bool now) {
        face->Find("calm")->SetActive(!now);
        face->Find("laughs")->SetActive(now);
    };
    // An earlier laugh has to end first, or its delayed calm face would cut this one short.
    Tweens::Kill(face, true);
    laughs(true);
    PunchScale(face, 0.1f, 0.5f);
    After(face, 1.6f, [=] { laughs(false); });
}

void GiftMirror::Rejoice(bool dresses) {
    // Otherwise the next swap would break into the cheering.
    m_meaning.Stop();
    m_glad = true;
    Laugh();
    if (dresses)
        At<Figure>("red").SetData("costume_1500");
    React("cheer");
}
