/*
 * Drives small motions, each component acting on its own object, that object's children or figures
 * it is given. Some are tweens that run on once they are started, others are tasks that wait
 * between steps with co_await. What starts in OnFirstFrame is set up once, and what starts in
 * OnShow begins again at each showing. XuanFuEffect, Glinting and ButtonScale stop their earlier
 * motion before they begin another, so that two never pull at the same value.
 */
#include "engine/widgets/Effects.h"

#include <cmath>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Log.h"
#include "engine/core/Random.h"
#include "engine/draw/Image.h"

COMPONENT(FloatingAnimation, Component);
SETTINGS(FloatingAnimation, floatHeight, floatDuration);
COMPONENT(Roaming, Component);
SETTINGS(Roaming, distance, seconds, turns);
COMPONENT(Swaying, Component);
SETTINGS(Swaying, turn, seconds, wide, high);
COMPONENT(Blinking, Component);
COMPONENT(XuanFuEffect, Component, SetInEffect);
SETTINGS(XuanFuEffect, radius, isInEffect);
COMPONENT(StarBuLiBuLi, Component);
SETTINGS(StarBuLiBuLi, scaleTime1, scaleTime2, minTime, maxTime);
COMPONENT(QieAni, Component);
SETTINGS(QieAni, num);
COMPONENT(Beckoning, Component);
COMPONENT(SpineAniCtl, Component);
SETTINGS(SpineAniCtl, ghostList, briquetttesList);
COMPONENT(Glinting, Component, StartGlinting, StopGlinting);
SETTINGS(Glinting, color, minBrightness, maxBrightness, rate, autoStart);
COMPONENT(Gleam, Component);
SETTINGS(Gleam, delay);
COMPONENT(ButtonScale, Component);
SETTINGS(ButtonScale, scalefactor, animationDruation);
COMPONENT(AreaItem, Component);
COMPONENT(DrawLine, Component);
COMPONENT(StopParticleScript, Component, OnParticleStop);

void FloatingAnimation::OnFirstFrame() {
    // The random wait keeps several of these from bobbing in step. The resting height is read only
    // after it, so a move made in the meantime counts.
    After(&Owner(), Random::Range(1.f, 3.f), [this] {
        constexpr float kLeast = 0.001f;  // of something that is folded away just now
        const Object* carrier = Owner().Parent();  // may be on its way somewhere
        // Dividing by the parent's scale turns a height in the world into a local one: 0.5 under a
        // parent at scale 2 becomes 0.25. The lower bound keeps a parent at scale 0 from causing a
        // division by zero.
        float y = Owner().LocalPosition().y, height = floatHeight / std::max(kLeast, carrier ? carrier->WorldScale().y : 1);
        Sequence bob = Sequence::On(&Owner());
        bob.Append(MoveLocalY(&Owner(), y + height, floatDuration / 2).SetEase(Ease::OutQuad));
        bob.Append(MoveLocalY(&Owner(), y, floatDuration / 2).SetEase(Ease::InQuad));
        bob.SetLoops(-1);
    });
}

void Roaming::OnFirstFrame() { Start(Roam()); }

Task Roaming::Roam() {
    const float home = Owner().LocalPosition().x;
    for (float way = distance;; way = -way) {
        if (turns)
            Owner().SetLocalScale({way < 0 ? -1.f : 1.f, 1, 1});
        // The sign of way tells the two legs apart. With distance -200 the first leg goes to home
        // - 200 facing left, the second back to home facing right.
        MoveLocalX(&Owner(), way == distance ? home + distance : home, seconds).SetEase(Ease::InOutSine);
        co_await Seconds(seconds);
    }
}

void Swaying::OnFirstFrame() {
    // Up to a tenth more or less pace lets neighbours drift apart: 2.4 seconds becomes 2.16 to
    // 2.64.
    float middle = Owner().LocalRotation(), pace = seconds * Random::Range(0.9f, 1.1f);
    if (turn != 0) {
        // It starts at one end of the swing so that the tween covers all of it: around a middle of
        // 10 degrees, a turn of 4 goes from 6 to 14.
        Owner().SetLocalRotation(middle - turn);
        RotateTo(&Owner(), middle + turn, pace).Sway();
    }
    if (wide == 0 && high == 0)
        return;
    Owner().SetLocalScale({1 - wide, 1 - high, 1});
    ScaleTo(&Owner(), {1 + wide, 1 + high, 1}, pace).Sway();
}

Task Blinking::Blink() {
    for (;;) {
        Owner().SetAlpha(0);
        co_await Seconds(Random::Range(2.f, 5.f));
        Owner().SetAlpha(1);
        co_await Seconds(0.13f);
    }
}

void XuanFuEffect::OnShow() {
    if (isInEffect)
        SetInEffect(true);
}

void XuanFuEffect::SetInEffect(bool inEffect) {
    isInEffect = inEffect;
    // Stopping first keeps repeated calls from leaving two hovers running. While the component
    // isn't running only the flag is kept, and OnShow starts the hover from it.
    m_hovering.Stop();
    if (!inEffect)
        Owner().SetLocalPosition(oldPos);
    else if (Running())
        m_hovering = Start(Hover());
}

Task XuanFuEffect::Hover() {
    constexpr float kSpeed = 1.8f;  // radians a second
    for (;;) {
        // The angle outlives a stop, so a new hover goes on from the old phase. At 1.8 radians a
        // second one round takes about 3.5 seconds, whatever the frame rate.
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
        // This counts on the integer range leaving out its upper end; otherwise the pick could
        // fall past the last child.
        Object* star = Owner().ChildAt(Random::Range(0, Owner().ChildCount()));
        // A star that is still growing or shrinking is left alone, and this turn passes without a
        // new one.
        if (!Tweens::Running(star))
            Sequence::On(star).Append(ScaleTo(star, 1, scaleTime1)).Append(ScaleTo(star, 0, scaleTime2));
        co_await Seconds(Random::Range(minTime, maxTime));
    }
}

void Beckoning::OnShow() {
    constexpr float kPause = 10;
    Object* icon = &Owner();
    // One round is 2.25 seconds of motion and 10 of rest. It ends at scale 1 and rotation 0, so
    // the next round starts without a jump.
    Sequence beckon = Sequence::On(icon);
    for (float height : {0.9f, 1.05f, 0.9f, 1.05f, 0.9f})
        beckon.Append(ScaleTo(icon, Vec3(1, height, 1), 0.25f));
    beckon.Append(ScaleTo(icon, 1, 0.2f)).Append(RotateTo(icon, 4, 0.1f));
    for (float turn : {-4.f, 4.f, -4.f})
        beckon.Append(RotateTo(icon, turn, 0.2f));
    beckon.Append(RotateTo(icon, 0, 0.1f)).Wait(kPause).SetLoops(-1);
}

void Beckoning::OnHide() {
    // Hiding may catch it squashed or tilted. Killing the endless sequence also keeps the next
    // OnShow from adding a second one to it.
    Tweens::Kill(&Owner());
    Owner().SetLocalScale(1);
    Owner().SetLocalRotation(0);
}

void QieAni::OnFirstFrame() {
    auto figure = Owner().Get<Figure>();
    const char *one = num == 1 ? "a1" : "a3", *other = num == 1 ? "a2" : "a4";
    figure->Play(0, one, false);
    // Clips are played without looping, because it is their end that draws the next one. The
    // handler holds copies of the pointers, as it outlives this call.
    figure->OnClipEnd(this, [=](const std::string&) {
        figure->Play(0, Random::Range(0, 100) < 50 ? one : other, false);
    });
}

static Figure* Any(const SpineAniCtl::Figures& figures) {
    return figures.empty() ? nullptr : figures[size_t(Random::Range(0, int(figures.size())))].Get();
}

void SpineAniCtl::OnCreate() {
    for (Figure* ghost : ghostList) {
        // A ghost hides itself when its clip ends, which is also what makes it free for Haunt
        // again. Listening here rather than in OnShow registers the handler once.
        ghost->OnClipEnd(this, [ghost](const std::string&) { ghost->Owner().SetActive(false); });
        ghost->Owner().SetActive(false);
    }
}

void SpineAniCtl::OnShow() {
    Start(Haunt());
    Start(Burn());
}

Task SpineAniCtl::Haunt() {
    for (;;) {
        co_await Seconds(3);
        Figure* ghost = Any(ghostList);
        // A ghost still in its clip isn't started over; the turn is skipped and another is drawn
        // three seconds later.
        if (!ghost || ghost->Owner().Active())
            continue;
        ghost->Owner().SetActive(true);
        ghost->Play(0, "stand1", false);
    }
}

Task SpineAniCtl::Burn() {
    for (;;) {
        co_await Seconds(2);
        if (Figure* coal = Any(briquetttesList))
            coal->Play(0, "stand", true);
    }
}

void Glinting::OnFirstFrame() {
    if (autoStart)
        StartGlinting();
}

// What a layout can't mean falls back to what always works.
void Glinting::Validate() {
    // Both comparisons fail for NaN, so that is reset too.
    auto within = [](float value, float least, float most) { return value >= least && value <= most; };
    if (!within(minBrightness, 0, 1)) {
        LogWarn("最低亮度超出取值范围[0, 1]，已重置为0。");
        minBrightness = 0;
    }
    if (!within(maxBrightness, 0, 1)) {
        LogWarn("最高亮度超出取值范围[0, 1]，已重置为1。");
        maxBrightness = 1;
    }
    // This has to follow the range checks, since they can make the two equal: 1 and 1.5 become 1
    // and 1, and end here as 0 and 1.
    if (maxBrightness <= minBrightness) {
        LogWarn("最低亮度[MinBrightness]必须低于最高亮度[MaxBrightness]，已分别重置为0/1！");
        minBrightness = 0;
        maxBrightness = 1;
    }
    // The lower limit also keeps 1 / rate finite, at 5 seconds or less.
    if (!within(rate, 0.2f, 30)) {
        LogWarn("闪烁频率超出取值范围[0.2, 30.0]，已重置为1.0。");
        rate = 1;
    }
}

static Color Brightest(Color color) {
    // Scales the strongest channel to 255 and keeps the proportions: (128, 0, 64) becomes (255, 0,
    // 127). Black has none to keep and would divide by zero.
    int most = std::max({color.r, color.g, color.b});
    return most == 0 ? Color() : Color(color.r * 255 / most, color.g * 255 / most, color.b * 255 / most);
}

void Glinting::StartGlinting() {
    Validate();
    StopGlinting();
    // The colour is captured here, and the limits and rate are read once below; later changes to
    // them need another StartGlinting.
    auto shine = [visual = Ref<Visual>(Owner().Get<Visual>()), glow = Brightest(color)](float brightness) {
        visual->SetFlat(glow, brightness);
    };
    NumberTo(&Owner(), minBrightness, maxBrightness, 1 / rate, shine)
        .SetEase(Ease::Linear)
        .SetLoops(-1, Loop::BackAndForth)
        .SetId("glint", &Owner());
}

void Glinting::StopGlinting() {
    Tweens::KillId("glint", &Owner());
    // Killing the tween alone would leave the glow at its last brightness.
    Owner().Get<Visual>()->SetFlat({}, 0);
}

void Gleam::OnShow() {
    // Half of both widths puts the light just outside the edge when both are centred: 200 and 60
    // give a run from -130 to 130.
    float way = (Owner().Size().x + light->Size().x) / 2;
    light->SetActive(true);
    light->SetLocalPosition({-way, 0});
    MoveLocalX(light, way, 0.7f).SetEase(Ease::InOutSine).SetDelay(delay).OnEnd([this] { light->SetActive(false); });
}

void ButtonScale::Scale(float factor) {
    Tweens::KillId("press", &Owner());
    // The factor applies to the scale first seen, not the present one, so quick taps don't shrink
    // it further and further.
    ScaleTo(&Owner(), originalscale * factor, animationDruation).SetId("press", &Owner());
}

void AreaItem::OnFirstFrame() {
    for (const char* name : {"ani", "Text"})
        if (auto child = Owner().Find(name))
            child->SetActive(false);
    if (auto image = Owner().Get<Image>())
        image->SetTint(Color().WithAlpha(0));
}

void DrawLine::OnUpdate() {
    // A resting finger adds no points, which would all fall on the same spot.
    if (Touches::Count() > 0 && Touches::At(0).phase != Phase::Still)
        Owner().Get<Line>()->AddPoint(Owner().ToLocal(Touches::At(0).world));
}
