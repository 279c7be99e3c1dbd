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
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/buffdrop/BuffDropEvent.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/ProgressPicture.h"

static BuffDropEvent& Rain() { return BuffDropEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenBuffDropDlg", {
    .layout = "BuffDropDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// The cloud, the rain that falls, and a garden in which every rain lets another plant grow
class BuffDropDlg : public BaseDialog {
public:
    void InitUI() override;
    void ClickLevel(int level);
    void CloseShowPanel();
    void ClickClose() {
        CloseAction([] {
            if (Rain().HasRun())
                BuffDropEvent::seen();
        });
    }

    int event = 0;

private:
    void Refresh();
    void ShowLevel(int level, bool rains);
};

// What a level does to a harvest, played again and again: four things fly in, and some of them become better ones.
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
        constexpr float kSeconds = 0.9f;
        float high = Owner().Size().y;
        MoveLocalY(&Owner(), Owner().LocalPosition().y - high, kSeconds).SetEase(Ease::Linear).SetLoops(-1);
    }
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
COMPONENT(BuffDropDlg, BaseDialog, ClickClose, ClickLevel, CloseShowPanel);
SETTINGS(BuffDropDlg, event);
COMPONENT(BuffDropShowDlg, Component);
COMPONENT(Rainfall, Component);
COMPONENT(BuffDropBtn, Component, UpdateView, ClickOpenBuffDropDlg);

void BuffDropDlg::InitUI() {
    if (!Rain().HasRun())
        return CloseAction();
    if (Rain().GetBuffLeftTime() > 0)
        At<Host>("view/friend/host").says = "149000 98124 98125 0 98126";
    GiftTrack::changed.Add(this, [this] { Refresh(); });
    Refresh();
}

void BuffDropDlg::Refresh() {
    constexpr int kMissing = 5039, kAllTaken = 5040;
    constexpr float kBottom = 0.3f, kHigh = 0.4f;  // of the cloud in its square picture
    if (!Rain().HasRun())
        return;
    auto [filled, needed] = Rain().Goal();
    At<ProgressPicture>("view/weather/cloud").Show(kBottom + kHigh * (needed ? float(filled) / float(needed) : 1));
    TextAt("view/weather/descTf")->SetText(needed ? Replace(Texts::Of(kMissing), "|param1|", ToText(needed - filled))
                                                  : Texts::Of(kAllTaken));
    bool rains = Rain().GetBuffLeftTime() > 0;
    At<Object>("view/weather/shower").SetActive(rains);
    At<Object>("view/weather/rain").SetActive(rains);
    At<Countdown>("view/weather/rain/time").Until(Clock::Now() + Rain().GetBuffLeftTime(), [this] { Refresh(); });
    for (int level = 0; level < int(Rain().Levels().size()); ++level)
        ShowLevel(level, rains);
}

void BuffDropDlg::ShowLevel(int level, bool rains) {
    constexpr int kMinutes = 493;
    constexpr float kSprout = 0.66f;
    const BuffDropLevelInfo& row = *Rain().Levels()[size_t(level)];
    Object* plant = At<Object>("view/garden/levels").ChildAt(level);
    bool taken = Holds(Rain().run->getLevelList, row.id);
    plant->Find("icon")->Get<Image>()->SetPicture(taken ? row.icon : "plenty/sprout");
    plant->Find("icon")->SetLocalScale(taken ? 1 : kSprout);
    plant->Find("minutes/num")->Get<Text>()->SetText("+" + ToText(row.time) + Texts::Of(kMinutes));
    plant->Find("gou")->SetActive(taken);
    plant->Find("light")->SetActive(taken && rains && level + 1 == int(Rain().run->getLevelList.size()));
}

void BuffDropDlg::ClickLevel(int level) {
    Sounds::Play("object_tap");
    At<Object>("view/showPanel").SetActive(true);
    At<BuffDropShowDlg>("view/showPanel").PlayShowAni(*Rain().Levels()[size_t(level)]);
}

void BuffDropDlg::CloseShowPanel() {
    At<BuffDropShowDlg>("view/showPanel").Stop();
    At<Object>("view/showPanel").SetActive(false);
}

// What it does

void BuffDropShowDlg::PlayShowAni(const BuffDropLevelInfo& level) {
    auto counts = Split(level.upNum, ',');
    Owner().Find("desc")->Get<Text>()->SetText(
        Replace(Replace(Texts::Of(level.desc), "|param1|", counts.at(0)), "|param2|", counts.at(1)));
    m_scene = Start(Play(level));
}

static void ShowThing(Object& slot, const char* itemId) {
    slot.Find("icon")->Get<Image>()->SetPicture(ItemRows::IconOf(itemId));
}

Task BuffDropShowDlg::Play(const BuffDropLevelInfo& level) {
    static constexpr const char* kThings[][2] = {{"320", "330"}, {"820", "830"}, {"2111", "2112"}, {"1959", "1960"}};
    constexpr float kFlight = 0.6f, kTurn = 0.2f;
    constexpr Vec3 kBag{-420, 120};
    for (;;) {
        std::vector<int> slots;
        for (int slot = 0; slot < int(std::size(kThings)); ++slot) {
            slots.push_back(slot);
            ShowThing(Slot(slot), kThings[slot][0]);
            Slot(slot).Find("light")->SetActive(false);
            Object* icon = Slot(slot).Find("icon");
            Tweens::Kill(icon);
            icon->SetLocalScale(1);
            icon->SetLocalPosition(kBag);
            MoveLocal(icon, {}, kFlight).SetEase(Ease::OutSine);
        }
        for (int spared = int(slots.size()) - BuffDropEvent::GetBuffDropNum(level); spared > 0; --spared)
            slots.erase(slots.begin() + Random::Range(0, int(slots.size())));
        co_await Seconds(kFlight);
        for (int slot : slots)
            Slot(slot).Find("light")->SetActive(true);
        co_await Seconds(1);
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
    Object* bar = Owner().Find("bar");
    bar->Get<Slider>()->SetValue(needed ? float(filled) / float(needed) : 1);
    bar->Find("text")->Get<Text>()->SetText(needed ? ToText(filled) + "/" + ToText(needed) : "");
    Owner().Find("rain")->SetActive(rains);
    auto time = Owner().Find("time")->Get<Countdown>();
    time->format = TimeUtil::FormaTimeToEntrance;
    time->Until(Clock::Now() + (rains ? Rain().GetBuffLeftTime() : Rain().LeftTime()), [this] { UpdateView(); });
}
