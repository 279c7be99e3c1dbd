/*
 * Shows the street festival as a dialog and as a figure on the map that sleeps or draws. Both read
 * the same run from StreetEvent and leave waking, presents and the switch for stalls to it; the
 * dialog itself writes only setStep. The paint button closes the dialog and either has the chalks
 * used or leads to where some can be had. The figure, refreshed while presents are due and there
 * is room, draws for three seconds and then has StreetEvent drop them.
 */
#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Slider.h"
#include "game/board/GameMapInfoManager.h"
#include "game/calendar/EventFigure.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/Host.h"
#include "game/calendar/SwitchDlg.h"
#include "game/calendar/TrackDlg.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/events/WhatHelps.h"
#include "game/events/festival/StreetEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/ActButton.h"
#include "game/ui/ButtonArrow.h"
#include "game/ui/ProgressPicture.h"

static StreetEvent& Street() { return StreetEvent::Instance(); }

static const bool s_opener = DialogManager::Add("OpenStreetDlg", {
    .layout = "StreetDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// The street: who has come down, what has been drawn, and how far one has hopped
class StreetDlg : public TrackDlg {
public:
    void InitUI() override;
    void OnDestroy() override;
    void ClickPaint();
    void ClickSetBtn();
    void ClickKing() { DialogManager::Call("OpenLandHourRewardPanel", ToInt(StreetEvent::kKing)); }

protected:
    void Refresh() override;

private:
    Ref<ActButton> m_paint = Child("view/act");
    bool m_leads = true;  // closing it leads to the stall
};

// He sleeps in a bed that he has drawn, and works when he has chalks.
class StreetNpc : public EventFigure {
protected:
    void Refresh() override;

private:
    Task Draw();

    TaskRef m_draws;
    bool m_isLate = false;  // what is still to be drawn had no room
};

class StreetSet : public SwitchDlg {
protected:
    bool IsOff() const override { return Street().run && Street().run->isCloseGetK; }
    void Switch() override;
};
}
COMPONENT(StreetDlg, TrackDlg, ClickPaint, ClickSetBtn, ClickKing);
COMPONENT(StreetNpc, EventFigure);
COMPONENT(StreetSet, SwitchDlg);

void StreetDlg::InitUI() {
    At<Host>("view/nino/host").hasNothing = StreetEvent::Chalks() == 0;
    TrackDlg::InitUI();
    // setStep is 0 until the arrow has pointed at the button, 1 after that, and 2 once StreetSet
    // has been opened. As it is saved, the arrow comes only once in a run.
    if (!Street().HasRun() || !At<Object>("view/setBtn").Active() || Street().run->setStep)
        return;
    Street().run->setStep = 1;
    Street().run.Save();
    PointAtButton(&At<Object>("view/setBtn"));
}

static Object* Stall() {
    auto* board = ItemCreateManager::Instance();
    return board ? board->GetItemByItemType(StreetEvent::kStalls) : nullptr;
}

// Who hasn't all gifts yet is led to the stall.
void StreetDlg::OnDestroy() {
    if (m_leads && Street().IsOpen())
        EventItems::LeadBackTo(Stall());
}

void StreetDlg::Refresh() {
    constexpr int kPaint = 150214;
    TrackDlg::Refresh();
    if (!Street().HasRun())
        return;
    bool awake = Street().IsAwake();
    At<Object>("view/asleep").SetActive(!awake);
    At<Object>("view/asleep/noise").SetActive(Street().IsOpen());
    At<Object>("view/awake").SetActive(awake);
    At<Object>("view/nino").SetActive(awake);
    At<Object>("view/gifts").SetActive(awake);
    At<Object>("view/setBtn").SetActive(awake && Street().IsOpen() && Street().IsTrackDone());
    m_paint->Owner().SetActive(awake && Street().IsOpen());
    int chalks = StreetEvent::Chalks();
    m_paint->Show(chalks ? kPaint : Texts::find, "festival/chalks", chalks);
    std::vector<float> band;
    for (const std::string& item : Street().band.Items())
        band.push_back(Street().band.IsMade(item) ? 1 : 0);
    At<ProgressPicture>("view/awake/band").Show(band);
    // The share of what the last gift needs: 100 points of 400 show as 0.25.
    At<ProgressPicture>("view/awake/pool/sea").Show(std::vector{float(Street().Points()) / float(Street().Gifts().back().needed)});
    // Who has taken everything is asked whether stalls shall go on coming.
    if (Street().AllTaken() && Street().IsOpen() && Street().run->setStep < 2)
        ClickSetBtn();
    auto [noise, needed] = Street().Goal();
    At<Slider>("view/asleep/noise/bar").SetValue(std::min(1.f, float(noise) / float(needed)));
    At<Label>("view/asleep/noise/bar/text").SetText(ToText(noise) + "/" + ToText(needed));
}

// Everybody sees on the map what he draws. Chalk is merged, and comes from stalls: who has none hears how they open, and is led
// to the tree that is used up soonest.
void StreetDlg::ClickPaint() {
    constexpr int kHowStallsOpen = 92960;
    if (Closing())
        return;
    const bool paints = StreetEvent::Chalks() > 0;
    WhatHelps chalk{.missing = {StreetEvent::kChalks, StreetEvent::kKing}};
    if (Stall())
        chalk.source = [] { EventItems::LeadTo(Stall()); };
    const Ways helps = chalk.All();
    // OnDestroy reads this, so it is settled before any CloseAction. It stays true only when there
    // is neither chalk to use nor a way to get some; otherwise two leads would compete once the
    // dialog closes.
    m_leads = !paints && !helps.Exist();
    if (paints)
        return CloseAction([] { Street().Paint(); });
    if (helps.Exist())
        return CloseAction([helps] { helps.Lead(); });
    // With stalls switched off, no hint on how they open would help, so the switch is offered and
    // this dialog stays.
    if (Street().run->isCloseGetK)
        return ClickSetBtn();
    Hooks::showTip(kHowStallsOpen);
    CloseAction(EventItems::LeadToLastWork);
}

void StreetDlg::ClickSetBtn() {
    if (!Street().HasRun())
        return;
    Street().run->setStep = 2;
    Street().run.Save();
    DialogManager::Open("StreetSet", "popup_open");
}

void StreetSet::Switch() {
    // SwitchStalls uses the run without a test, so the test is made here.
    if (Street().run)
        Street().SwitchStalls();
}

// On the map

void StreetNpc::Refresh() {
    bool awake = Street().IsAwake();
    Owner().Find("bed")->SetActive(!awake);
    Owner().Find("tips")->SetActive(awake);
    m_role->Owner().SetActive(awake);
    // A drawing that is under way isn't started twice, and without an idle tile he waits for a
    // later refresh, which TryAgain brings about.
    if (Street().run->dropBoxNum > 0 && !m_draws.Running() && GlobalManager::mainMapCtl().hasIdleTile())
        m_draws = Start(Draw());
}

Task StreetNpc::Draw() {
    constexpr float kDraws = 3;
    m_isLate ? EventItems::PointOut(Owner().Position()) : EventItems::ShowPlace(Owner().Position());
    Owner().Find("tips")->SetActive(false);
    m_role->Play(0, "work2", true);
    co_await Seconds(kDraws);
    Owner().Find("tips")->SetActive(true);
    Rejoice();
    // The festival may have closed during the wait; DropPresents checks that itself and then drops
    // nothing.
    Street().DropPresents();
    // The run is tested again because it may have ended meanwhile. Presents still due had no room,
    // so the next drawing uses PointOut instead of ShowPlace.
    m_isLate = Street().HasRun() && Street().run->dropBoxNum > 0;
}
