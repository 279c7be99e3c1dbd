/*
 * Shows how far a rain event has come in three views: a dialog with a cloud, a brook and a root
 * for each level, a panel that plays a level's effect on a harvest again and again, and a button
 * with a bar and a countdown. All of them read the same event, and its changed signal makes the
 * dialog and the button redraw. In the dialog, Refresh moves two stored values, the water in the
 * cloud and the length of the brook, towards their new state, while an endless tween draws the
 * waves from the first of them. Drink has to follow Refresh because it plays upon the roots as
 * Refresh leaves them.
 */
#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Slider.h"
#include "game/calendar/GiftTrack.h"
#include "game/calendar/Host.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/buffdrop/BuffDropEvent.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"

static BuffDropEvent& Rain() { return BuffDropEvent::Instance(); }

static std::string MinutesOf(const BuffDropLevelInfo& level) {
    constexpr int kMinutes = 493;
    return "+" + ToText(level.time) + Texts::Of(kMinutes);
}

static const bool s_opener = DialogManager::Add("OpenBuffDropDlg", {
    .layout = "BuffDropDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// The cloud, the rain that falls, and a garden in which every rain lets another root drink
class BuffDropDlg : public BaseDialog {
public:
    void InitUI() override;
    void ClickLevel(int level);
    // Levels count from 0, so the number of levels taken is also the index of the next one. With
    // three taken, this shows level 3 and ClickRain level 2.
    void ClickNext() { ClickLevel(Taken()); }
    // Refresh shows the rain only when a level has been taken, so the index doesn't fall below 0
    // there.
    void ClickRain() { ClickLevel(Taken() - 1); }
    void CloseShowPanel();
    void ClickWorm();
    void ClickClose() {
        CloseAction([] {
            if (Rain().HasRun())
                BuffDropEvent::seen();
        });
    }

    int event = 0;

private:
    static int Taken() { return int(Rain().run->getLevelList.size()); }
    void Refresh();
    void ShowRoot(int level, bool rains);
    void Drink();
    void PullOut();
    void Slosh();
    void ShowWaves(float part);
    void ShowWater(float level, float brook);

    float m_water = 0;  // in the cloud, from 0 to 1
    float m_brook = 0;  // how far it runs: 2.5 is between the second root and the third
};

// What a level does to a harvest, played again and again: four things are harvested, and little clouds make some of them better ones.
class BuffDropShowDlg : public Component {
public:
    void PlayShowAni(const BuffDropLevelInfo& level);
    void Stop() { m_scene.Stop(); }

private:
    Task Play(const BuffDropLevelInfo& level);
    Object& Slot(int slot) const { return *Owner().Find("slots")->ChildAt(slot); }

    TaskRef m_scene;
};

// A sheet of drops that falls for ever; another one lies upon it.
class Rainfall : public Component {
public:
    void OnFirstFrame() override {
        // The sheet falls by its height and starts again from the top, so its drops have to repeat
        // at that height or the jump can be seen.
        MoveLocalY(&Owner(), Owner().LocalPosition().y - high, seconds).SetEase(Ease::Linear).SetLoops(-1);
    }

    float high = 430, seconds = 0.9f;
};

class BuffDropBtn : public Component {
public:
    void OnCreate() override {
        GiftTrack::changed.Add(this, [this] { UpdateView(); });
    }
    void UpdateView();
    void ClickOpenBuffDropDlg() { Rain().Open(); }
};
}
COMPONENT(BuffDropDlg, BaseDialog, ClickClose, ClickLevel, ClickNext, ClickRain, CloseShowPanel, ClickWorm);
SETTINGS(BuffDropDlg, event);
COMPONENT(BuffDropShowDlg, Component);
COMPONENT(Rainfall, Component);
SETTINGS(Rainfall, high, seconds);
COMPONENT(BuffDropBtn, Component, UpdateView, ClickOpenBuffDropDlg);

void BuffDropDlg::InitUI() {
    if (!Rain().HasRun())
        return CloseAction();
    const bool rains = Rain().GetBuffLeftTime() > 0;
    if (rains)
        At<Host>("view/friend/host").says = "149000 149000 98125 0 98126";
    GiftTrack::changed.Add(this, [this] { Refresh(); });
    At<Object>("view/nextLevel").SetLast();  // it lies on the counter's plate
    // Slosh starts tweens that never end, so it belongs here and not in Refresh, which runs at
    // every change.
    Slosh();
    Refresh();
    // Without a level taken there is no root that could drink.
    if (rains && Taken() > 0)
        Drink();
}

void BuffDropDlg::Refresh() {
    constexpr int kMissing = 5039, kAllTaken = 5040;
    if (!Rain().HasRun())
        return;
    const bool open = Rain().IsOpen();
    const auto [filled, needed] = Rain().Goal();
    // Nothing needed means that all levels are taken: the cloud counts as full, and nothing is
    // divided by zero. 15 of 60 gives 0.25.
    const float part = needed ? std::clamp(float(filled) / float(needed), 0.f, 1.f) : 1;
    // Starts from the values as they stand, so a change in the middle of the movement goes on from
    // there without a jump. The brook aims at the levels taken plus the part filled: two taken and
    // half a cloud make 2.5.
    NumberTo(&Owner(), 0, 1, 0.8f, [this, water = m_water, brook = m_brook, part, to = float(Taken()) + part](float now) {
        ShowWater(std::lerp(water, part, now), std::lerp(brook, to, now));
    }).SetId("water", &Owner());
    At<Label>("view/weather/cloud/descTf").SetText(!open    ? Texts::Of(Texts::finished)
                                                   : needed ? Replace(Texts::Of(kMissing), "|param1|", ToText(needed - filled))
                                                            : Texts::Of(kAllTaken));
    const bool rains = Rain().GetBuffLeftTime() > 0;
    At<Object>("view/weather/shower").SetActive(rains);
    At<Object>("view/ground/seeps").SetActive(rains);
    At<Object>("view/weather/rain").SetActive(rains && Taken() > 0);
    // With no level taken the index would be -1, and the rain is hidden anyway.
    if (Taken() > 0)
        At<Image>("view/weather/rain/icon").SetPicture(Rain().Levels()[size_t(Taken() - 1)]->icon);
    At<Countdown>("view/weather/rain/time").Until(Clock::Now() + Rain().GetBuffLeftTime(), [this] { Refresh(); });
    At<Object>("view/act").SetActive(open);
    // The hint and the next level make sense only while something is left to fill and the event
    // still runs.
    for (const char* part : {"view/about", "view/nextLevel"})
        At<Object>(part).SetActive(open && needed > 0);
    At<Image>("view/nextLevel/icon").SetPicture(Rain().Next().icon);
    At<Label>("view/nextLevel/num").SetText(MinutesOf(Rain().Next()));
    for (int level = 0; level < int(Rain().Levels().size()); ++level)
        ShowRoot(level, rains);
}

// How far the last root has come out of the ground: she sits in it a little high from the first.
static void Raise(Object& root, float part) {
    constexpr float kSits = 16, kPulled = 64, kLeaves = 20;
    // The plant goes from 16 at part 0 to 64 at part 1, with the leaves always 20 above it. A part
    // beyond 1, as an overshooting ease gives, lifts it further.
    const float high = std::lerp(kSits, kPulled, part);
    root.Find("plant")->SetLocalPosition({0, high});
    root.Find("top")->SetLocalPosition({0, high + kLeaves});
}

// Those that have had their rain drink through straws, the next one looks forward to it, and all others sleep. The last one is so large
// that it is pulled out of the ground.
void BuffDropDlg::ShowRoot(int level, bool rains) {
    constexpr float kSmall = 0.74f;
    const int taken = Taken();
    // With three levels taken, 0 to 2 drink, 3 is next and the rest sleep.
    const bool drinks = level < taken, isNext = level == taken, isLast = level + 1 == int(Rain().Levels().size());
    const std::string number = ToText(level + 1);
    Object& root = *At<Object>("view/ground/levels").ChildAt(level);
    auto plant = root.Find("plant");
    plant->At<Image>("wish").SetPicture("plenty/wish_" + number);
    plant->Find("wish")->SetActive(isNext);
    plant->At<Image>("root").SetPicture("plenty/root_" + number + (drinks ? "_sip" : isNext ? "_wait" : "_sleep"));
    plant->Find("root")->SetLocalScale(isNext ? kSmall : 1);
    root.At<Image>("top/leaves").SetPicture("plenty/leaves_" + number);
    root.Find("straw")->SetActive(drinks && !isLast);
    // The last root has no straw. Its height tells whether it has been taken, and this sets the
    // final height at once; PullOut lowers it again for its scene.
    if (isLast) {
        Raise(root, drinks ? 1 : 0);
        At<Object>("view/ground/asleep").SetActive(level > taken);
    }
    // The level taken last is in force, and only while it rains. With three taken, level 2 gets
    // the golden light and the stars, 0 and 1 a faint blue light. Without rain they have no light,
    // but their stones stay green.
    const bool inForce = drinks && rains && level + 1 == taken;
    root.Find("light")->SetActive(drinks && rains);
    root.At<Image>("light").SetTint(inForce ? Color(0xFF, 0xC9, 0x3A) : Color(0x3F, 0x7A, 0xE8, 0x80));
    root.Find("stars")->SetActive(inForce);
    root.At<Image>("stone").SetTint(inForce ? Color(0xFF, 0xC9, 0x3A) : drinks ? Color(0x8F, 0xD6, 0x5A) : Color(0xB4, 0xA4, 0xC4));
    root.At<Label>("stone/num").SetText(MinutesOf(*Rain().Levels()[size_t(level)]));
    root.Find("gou")->SetActive(drinks);
}

// The root for which it rains swells before the player's eyes.
void BuffDropDlg::Drink() {
    constexpr float kLooksUp = 0.6f, kSmall = 0.74f;
    // The last level has a scene of its own in place of the swelling.
    if (Rain().BuffDropIsMaxLevel())
        return PullOut();
    auto root = At<Object>("view/ground/levels").ChildAt(Taken() - 1)->Find("plant/root");
    // The size ShowRoot gives a waiting root, so it seems to grow from how it looked before the
    // rain. Refresh has already set it to full size.
    root->SetLocalScale(kSmall);
    ScaleTo(root, 1, 0.9f).SetDelay(kLooksUp).SetEase(Ease::OutElastic);
}

// Granny has thrown a rope around the enormous one, and whoever else is in the garden pulls with her. At the third pull she comes out.
void BuffDropDlg::PullOut() {
    constexpr float kGreeted = 0.9f, kPull = 0.36f, kBreath = 0.54f, kGladFor = 2.4f, kLeavesX = 352, kLifts = 48;
    // How far out of the ground each of the three pulls brings her.
    constexpr float kWay[] = {0.16f, 0.38f, 1};
    Object *root = At<Object>("view/ground/levels").ChildAt(int(Rain().Levels().size()) - 1), *helpers = &At<Object>("view/ground/helpers");
    auto rope = helpers->Find("rope");
    // The rope runs from the friend to a fixed point at the leaves. Her place is turned into the
    // helpers' own space first, because the rope is placed and sized there: from -148 it is 500
    // long.
    const float from = helpers->ToLocal(At<Object>("view/friend/host").Position()).x, length = kLeavesX - from;
    rope->SetLocalPosition({from, rope->LocalPosition().y});
    rope->SetSize({length, rope->Size().y});
    // Copies what it needs, since the tweens call it long after this method has returned. The rope
    // tilts as the leaves rise: at 500 long and fully pulled, by about 5.5 degrees.
    auto rise = [=](float part) {
        Raise(*root, part);
        rope->SetLocalRotation(std::atan2(kLifts * part, length) * 180 / std::numbers::pi_v<float>);
    };
    auto all = [this, helpers](const char* clip) {
        for (Object* helper : helpers->Find("folk")->Children())
            helper->GetDown<Figure>()->Play(0, clip, true);
        At<Figure>("view/friend/host/figure").Play(0, clip, true);
    };
    helpers->SetActive(true);
    // Refresh has already shown her pulled out, so she is put back into the ground before the
    // first pull.
    rise(0);
    Sequence pulls = Sequence::On(helpers);
    pulls.Wait(kGreeted);
    // Each pull starts where the one before ended: 0 to 0.16, to 0.38, to 1. The last one
    // overshoots and has no pause after it. With the wait at the start she is out after 3.06
    // seconds.
    for (float last = 0; float way : kWay) {
        pulls.Call([all] { all("pull"); }).Append(NumberTo(helpers, last, way, kPull, rise).SetEase(way < 1 ? Ease::OutQuad : Ease::OutBack));
        if (way < 1)
            pulls.Wait(kBreath);
        last = way;
    }
    pulls.Call([=] {
        Sounds::Play("role_jihuo");
        rope->SetActive(false);
        all("cheer");
    });
    // The helpers fade and are switched off after the cheering, and the friend goes back to
    // standing.
    pulls.Wait(kGladFor).Append(FadeTo(helpers, 0, 0.4f)).Call([=, this] {
        helpers->SetActive(false);
        At<Figure>("view/friend/host/figure").Play(0, "stand2", true);
    });
}

// Waves run over the water in the cloud, and the cloud blinks.
void BuffDropDlg::Slosh() {
    constexpr float kSeconds = 2.4f;
    At<Image>("view/weather/cloud/foam").SetFlat(Color(0xA6, 0xEC, 0xFF), 1);
    // Even speed and no end, so that one pass runs into the next without a halt.
    NumberTo(&Owner(), 0, 1, kSeconds, [this](float part) { ShowWaves(part); }).SetEase(Ease::Linear).SetLoops(-1);
    Object* eyes = &At<Object>("view/weather/cloud/eyes");
    // Open for 2.8 seconds, shut in 0.07 and open again in 0.1, over and over.
    Sequence::On(eyes).Wait(2.8f).Append(ScaleTo(eyes, {1, 0.08f, 1}, 0.07f)).Append(ScaleTo(eyes, 1, 0.1f)).SetLoops(-1);
}

// From where to where the cloud reaches at this height
static std::pair<float, float> WidthOfCloud(float y) {
    struct Puff {
        float x, y, radius;
    };
    // The cloud's outline as circles, measured from the middle of the picture.
    static constexpr Puff kPuffs[] = {{-170, -68, 41}, {-158, -54, 55}, {-92, -6, 71}, {4, 24, 87}, {104, -8, 69}, {164, -56, 51}, {172, -68, 41}};
    // The span starts at the middle and only grows, so it holds x = 0, and a height that meets no
    // circle gives a width of 0.
    std::pair<float, float> width{0, 0};
    for (const Puff& puff : kPuffs)
        if (const float off = std::abs(y - puff.y); off < puff.radius) {
            // Half the chord that the circle has at this height. At y = 24 three circles are met,
            // and together they reach from about -156 to 165.
            const float half = std::sqrt(puff.radius * puff.radius - off * off);
            width = {std::min(width.first, puff.x - half), std::max(width.second, puff.x + half)};
        }
    return width;
}

void BuffDropDlg::ShowWaves(float part) {
    constexpr float kSize = 472, kBottom = 0.25f, kHigh = 0.5f;  // of the cloud's square picture, and of it what can be full
    constexpr float kFoam = 0.02f, kBobs = 0.004f, kWave = 52, kCrest = 6;
    // An empty cloud stands at a quarter of the picture and a full one at three quarters, as only
    // that part can hold water. The sine adds a slight bobbing that ends each pass where it began.
    const float level = kBottom + kHigh * m_water + kBobs * std::sin(2 * std::numbers::pi_v<float> * part);
    At<Image>("view/weather/cloud/foam").SetFillAmount(level);
    // The water ends 0.02 lower than the foam, about 9 units, which leaves a rim of foam above it.
    At<Image>("view/weather/cloud/water").SetFillAmount(level - kFoam);
    // From a share of the picture to a height above its middle: a full cloud at 0.75 gives 118.
    const float y = (level - 0.5f) * kSize;
    const auto [left, right] = WidthOfCloud(y + kCrest);
    Object& surface = At<Object>("view/weather/cloud/surface");
    surface.SetSize({right - left, surface.Size().y});
    surface.SetLocalPosition({(left + right) / 2, y + 5});
    // The surface moves with the middle of the cloud's width, so that middle is taken off again
    // and the wave keeps its place in the cloud. In one pass it drifts 52 units, from -26 to 26.
    surface.Find("wave")->SetLocalPosition({kWave * (part - 0.5f) - (left + right) / 2, -1});
    At<Object>("view/weather/cloud/bubbles").SetActive(m_water > 0.4f);
}

void BuffDropDlg::ShowWater(float level, float brook) {
    static constexpr float kRoots[] = {0.24f, 0.335f, 0.433f, 0.532f, 0.642f, 0.753f, 0.853f, 1};  // where they stand beside the brook
    m_water = level;
    m_brook = brook;
    // Capped so that the entry after it still exists. A brook of 2.5 lies halfway between 0.433
    // and 0.532, at 0.4825. From 7 on, it stays at the last entry, 1.
    const size_t from = std::min(size_t(brook), std::size(kRoots) - 2);
    const float end = std::lerp(kRoots[from], kRoots[from + 1], std::min(1.f, brook - float(from)));
    Object& water = At<Object>("view/ground/brook");
    water.Get<Image>()->SetFillAmount(end);
    // It winds a little, and ends round.
    const float along = (end - 0.5f) * water.Size().x, wave = 5 * std::sin((water.LocalPosition().x + along + 667) / 70);
    At<Object>("view/ground/end").SetLocalPosition(water.LocalPosition() + Vec3(along, 1 - wave));
    // A brook that runs the whole way has no round end to show.
    At<Object>("view/ground/end").SetActive(end < 1);
}

void BuffDropDlg::ClickWorm() {
    Object* worm = &At<Object>("view/ground/worm");
    auto hat = worm->Find("hat");
    // A click during the greeting is ignored. Otherwise the hat's place in the air would be taken
    // for its home, and it would stay there.
    if (Tweens::Running(hat))
        return;
    Sounds::Play("object_tap");
    PunchScale(worm, 0.08f, 0.5f);
    const Vec3 head = hat->LocalPosition();
    Sequence greets = Sequence::On(hat);
    // The hat is lifted and tilted at the same time, held for half a second, and then put back in
    // the same way.
    greets.Append(MoveLocal(hat, head + Vec3(-14, 26), 0.25f)).Join(RotateTo(hat, 24, 0.25f)).Wait(0.5f);
    greets.Append(MoveLocal(hat, head, 0.2f)).Join(RotateTo(hat, 0, 0.2f));
}

void BuffDropDlg::ClickLevel(int level) {
    Sounds::Play("object_tap");
    At<Object>("view/showPanel").SetActive(true);
    // Drawn last so that it covers its siblings, also the next level, which InitUI moved to the
    // end before.
    At<Object>("view/showPanel").SetLast();
    At<BuffDropShowDlg>("view/showPanel").PlayShowAni(*Rain().Levels()[size_t(level)]);
}

void BuffDropDlg::CloseShowPanel() {
    // The scene runs in an endless loop and has to be stopped by hand.
    At<BuffDropShowDlg>("view/showPanel").Stop();
    At<Object>("view/showPanel").SetActive(false);
}

// What it does

void BuffDropShowDlg::PlayShowAni(const BuffDropLevelInfo& level) {
    // Two counts are needed here, one for each placeholder in the text. With fewer, at() throws.
    auto counts = Split(level.upNum, ',');
    At<Label>("desc").SetText(Replace(Replace(Texts::Of(level.desc), "|param1|", counts.at(0)), "|param2|", counts.at(1)));
    At<Image>("root").SetPicture(level.icon);
    At<Label>("time").SetText(MinutesOf(level));
    // The handle is kept because Play never ends by itself, and Stop needs it.
    m_scene = Start(Play(level));
}

static void ShowThing(Object& slot, const char* itemId) {
    slot.At<Image>("icon").SetPicture(ItemRows::IconOf(itemId));
}

Task BuffDropShowDlg::Play(const BuffDropLevelInfo& level) {
    // A pair for each slot: first what is harvested, then the better thing it turns into.
    static constexpr const char* kThings[][2] = {{"320", "330"}, {"620", "630"}, {"2111", "2112"}, {ItemIds::coinChip, "1960"}};
    constexpr float kGrows = 0.35f, kInTurn = 0.1f, kTurn = 0.2f;
    for (;;) {
        std::vector<int> slots;
        // Each round sets all slots back, since the last one left some with a cloud, a larger icon
        // and the better picture. A tween still running is killed first, or it would work against
        // the new one.
        for (int slot = 0; slot < int(std::size(kThings)); ++slot) {
            slots.push_back(slot);
            ShowThing(Slot(slot), kThings[slot][0]);
            Slot(slot).Find("light")->SetActive(false);
            auto icon = Slot(slot).Find("icon");
            Tweens::Kill(icon);
            icon->SetLocalScale(0);
            ScaleTo(icon, 1, kGrows).SetDelay(kInTurn * float(slot)).SetEase(Ease::OutBack);
        }
        // Strikes out slots at random until as many are left as the level improves: for three of
        // the four, one is struck out. For four or more the loop doesn't run and all of them
        // change.
        for (int spared = int(slots.size()) - BuffDropEvent::GetBuffDropNum(level); spared > 0; --spared)
            slots.erase(slots.begin() + Random::Range(0, int(slots.size())));
        // The last icon starts after 0.3 seconds and is full size at 0.65, so all stand when these
        // 0.7 are over.
        co_await Seconds(2 * kGrows);
        for (int slot : slots) {
            auto cloud = Slot(slot).Find("light");
            cloud->SetActive(true);
            // Played from 0 up to the scale the cloud already has, so it pops up out of nothing.
            ScaleTo(cloud, 0, kTurn).From().SetEase(Ease::OutBack);
        }
        co_await Seconds(1);
        // The icons shrink first and change their picture when they are tiny, so the swap isn't
        // noticed.
        for (int slot : slots)
            ScaleTo(Slot(slot).Find("icon"), 0.1f, kTurn);
        co_await Seconds(kTurn);
        for (int slot : slots) {
            ShowThing(Slot(slot), kThings[slot][1]);
            ScaleTo(Slot(slot).Find("icon"), 1.15f, kTurn).SetEase(Ease::OutBack);
        }
        co_await Seconds(kTurn + 1.5f);
    }
}

// The button

void BuffDropBtn::UpdateView() {
    if (!Rain().HasRun())
        return;
    auto [filled, needed] = Rain().Goal();
    bool rains = Rain().GetBuffLeftTime() > 0;
    auto bar = Owner().Find("bar");
    // With nothing left to fill the bar is full, and the text beside it stays empty.
    bar->Get<Slider>()->SetValue(needed ? float(filled) / float(needed) : 1);
    bar->At<Label>("text").SetText(needed ? ToText(filled) + "/" + ToText(needed) : "");
    const int taken = int(Rain().run->getLevelList.size());
    // While it rains, the icon of the level taken last, otherwise that of the first. Asking for
    // taken as well keeps the index from falling to -1.
    At<Image>("icon").SetPicture(Rain().Levels()[size_t(rains && taken ? taken - 1 : 0)]->icon);
    Owner().Find("rain")->SetActive(rains);
    Countdown& time = At<Countdown>("time");
    time.format = TimeUtil::FormaTimeToEntrance;
    // Counts towards the end of the rain while it rains, otherwise towards the end of the event.
    // UpdateView as the callback chooses anew between the two.
    time.Until(Clock::Now() + (rains ? Rain().GetBuffLeftTime() : Rain().LeftTime()), [this] { UpdateView(); });
}
