/*
 * Shows the Christmas event and changes little of it: the main dialog, a cookie counter, a switch
 * for cookies and the figure on the map all read ChristmasEvent through Stop(). HasLanded divides
 * the two looks, a sleigh drawing nearer before it and the stop with its trade, tree and maiden
 * after it. Clicks lead the player to the next useful thing on the map. What the dialog writes
 * itself are the flags for hints already given, and it saves them at once.
 */
#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Slider.h"
#include "game/calendar/ChainRow.h"
#include "game/calendar/EventFigure.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/Host.h"
#include "game/calendar/SwitchDlg.h"
#include "game/calendar/TrackDlg.h"
#include "game/core/Texts.h"
#include "game/events/WhatHelps.h"
#include "game/events/christmas/ChristmasEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/ActButton.h"
#include "game/ui/ButtonArrow.h"
#include "game/ui/ProgressPicture.h"
#include "game/ui/RewardCell.h"

static ChristmasEvent& Stop() { return ChristmasEvent::Instance(); }

static const bool s_opener = DialogManager::Add("ClickOpenChristmasDlg", {
    .layout = "ChristmasDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// The longest night of the year: his sleigh, the tree whose lights are the gifts, and somebody of snow
class ChristmasDlg : public TrackDlg {
public:
    void InitUI() override;
    void OnDestroy() override;
    void ClickKuang();
    void ClickSetBtn() { DialogManager::Open("ChristmasSet"); }
    void ClickRole() { DialogManager::Call("OpenLandHourRewardPanel", ToInt(ChristmasEvent::kMaiden)); }

protected:
    void Refresh() override;

private:
    void ShowSky();
    void ShowStop();

    bool m_leads = true;  // closing it leads to the presents
};

// The button tells how many cookies there are now, and how many the next pile takes.
class CookieCount : public Component {
public:
    void OnCreate() override {
        GiftTrack::changed.Add(this, [this] { Look(); });
    }

private:
    void Look();

    // Starts at the present count, so cookies the player already had are not announced as new.
    int m_before = Stop().run ? Stop().run->binganNum : 0;
};

// Whether reindeer go on getting cookies
class ChristmasSet : public SwitchDlg {
protected:
    bool IsOff() const override { return Stop().run && Stop().run->isCloseGetBg; }
    void Switch() override;
    void Tell() override;
};

// Lanterns in the snow, until he has landed between them
class ChristmasNpc : public EventFigure {
protected:
    void Refresh() override;

private:
    void Land();

    // -1 until the first Refresh, then 0 or 1. A figure made after the landing goes from -1 to 1
    // and simply stands there; only a change from 0 to 1 plays the fall.
    int m_landed = -1;
};
}
COMPONENT(ChristmasDlg, TrackDlg, ClickKuang, ClickSetBtn, ClickRole);
COMPONENT(ChristmasSet, SwitchDlg);
COMPONENT(CookieCount, Component);
COMPONENT(ChristmasNpc, EventFigure);

void CookieCount::Look() {
    constexpr float kTold = 3, kHigh = 4;
    const int now = Stop().run ? Stop().run->binganNum : 0;
    // The new count is kept even when nothing is shown. If a pile takes the count from 12 to 2,
    // that passes in silence, and the next cookie is announced as 3.
    if (now <= std::exchange(m_before, now))
        return;
    auto said = Owner().Find("said");
    said->At<Label>("num").SetText(ToText(now) + "/" + ToText(Stop().NextPile().needBg));
    // The bobbing below has no end of its own, so the old one is stopped and the height reset
    // before another starts. Otherwise two loops would move the same object.
    Tweens::Kill(said);
    said->SetActive(true);
    said->SetLocalPosition({});
    MoveLocalY(said, kHigh, 0.5f).SetLoops(-1, Loop::BackAndForth);
    After(said, kTold, [said] { said->SetActive(false); });
}

void ChristmasDlg::InitUI() {
    constexpr int kOneMore = 92214;
    constexpr float kGreeted = 0.7f;
    // HasRun comes first because the comparison reads through run. The flag is in place before
    // TrackDlg::InitUI runs.
    At<Host>("view/stop/host").hasNothing = Stop().HasRun() && Stop().run->binganNum < Stop().NextPile().needBg;
    TrackDlg::InitUI();
    if (!Stop().HasRun())
        return;
    // Only when exactly one cookie is missing, such as 9 for a pile that takes 10.
    if (Stop().run->binganNum + 1 == Stop().NextPile().needBg)
        After(&Owner(), kGreeted, [this] { At<Host>("view/stop/host").Say(Texts::Of(kOneMore)); });
    // Ring leaves -1 here at the landing. Setting 1 and saving before the help opens keeps it from
    // opening again next time, and also stops BoardStands from showing the landing once more.
    if (Stop().run->isOpenShowDlg < 0) {
        Stop().run->isOpenShowDlg = 1;
        Stop().run.Save();
        After(&Owner(), 0.5f, [this] { ClickHelpBtn(); });
    }
    // The flag is exchanged only if the button is visible, so the single hint is not used up while
    // there is nothing to point at.
    if (At<Object>("view/setBtn").Active() && !std::exchange(Stop().run->isShowBtnJt, 1)) {
        Stop().run.Save();
        PointAtButton(&At<Object>("view/setBtn"));
    }
}

// Null when no board stands or no pile lies on it; ClickKuang tests for that before it offers
// piles as a source.
static Object* Pile() {
    auto* board = ItemCreateManager::Instance();
    return board ? board->GetItemByItemType(ChristmasEvent::kPiles) : nullptr;
}

// Who goes back to the map is shown the presents.
void ChristmasDlg::OnDestroy() {
    if (m_leads && Stop().IsOpen())
        EventItems::LeadBackTo(Pile());
}

void ChristmasDlg::Refresh() {
    TrackDlg::Refresh();
    if (!Stop().HasRun())
        return;
    bool landed = Stop().HasLanded();
    for (const char* part : {"view/state/points", "view/stop", "view/tree", "view/gifts", "view/trade", "view/maiden"})
        At<Object>(part).SetActive(landed);
    At<Object>("view/sky").SetActive(!landed);
    At<Object>("view/act").SetActive(landed && Stop().IsOpen());
    // The switch appears only when the track is done and the maiden is whole, so that cookies
    // can't be turned off while they still serve either.
    At<Object>("view/setBtn").SetActive(landed && Stop().IsOpen() && Stop().IsTrackDone() && Stop().maiden.IsWhole());
    if (landed)
        ShowStop();
    else
        ShowSky();
}

// His bells come nearer.
void ChristmasDlg::ShowSky() {
    constexpr float kFar = 380, kNear = 60;
    auto [rung, needed] = Stop().Goal();
    // Halfway, at 10 of 20 bells, part is 0.5: the sleigh has a scale of 0.7 and stands at x 220.
    // The casts keep the division from being cut to whole numbers, and the cap stops it at the
    // near end.
    float part = std::min(1.f, float(rung) / float(needed));
    At<Slider>("view/sky/bar").SetValue(part);
    At<Label>("view/sky/bar/text").SetText(ToText(rung) + "/" + ToText(needed));
    Object& sleigh = At<Object>("view/sky/sleigh");
    sleigh.SetLocalScale(0.4f + 0.6f * part);
    sleigh.SetLocalPosition({kFar + (kNear - kFar) * part, sleigh.LocalPosition().y});
}

void ChristmasDlg::ShowStop() {
    const ChristmasKuang& pile = Stop().NextPile();
    // Both cells are shown with a count of 1 and their own number hidden, because the label below
    // tells held and needed cookies together.
    At<RewardCell>("view/trade/need").Show({ToInt(ChristmasEvent::Cookies().front()), 1});
    At<Object>("view/trade/need/num").SetActive(false);
    At<RewardCell>("view/trade/reward").Show({ToInt(pile.kuangId), 1});
    At<Object>("view/trade/reward/num").SetActive(false);
    At<Label>("view/trade/num").SetText(ToText(Stop().run->binganNum) + "/" + ToText(pile.needBg));
    At<ActButton>("view/act").Show(Texts::find, "christmas/cookie", Stop().run->binganNum);
    At<ChainRow>("view/maiden").Show(Stop().maiden);
    At<ProgressPicture>("view/tree").Show(float(Stop().GiftTrack::Reached()));
}

// To cookies that lie about, to snow, to the presents, or to where there is work
void ChristmasDlg::ClickKuang() {
    if (Closing() || !Stop().IsOpen())
        return;
    WhatHelps cookies{.taken = ChristmasEvent::Cookies(), .missing = {ChristmasEvent::kMaiden}};
    if (Pile())
        cookies.source = [] { EventItems::LeadTo(Pile()); };
    const Ways helps = cookies.All();
    // OnDestroy would lead to the pile as well, so it is told to keep still when this click has
    // found a way of its own.
    m_leads = !helps.Exist();
    // helps is copied into the callback, since the local ends with this function.
    if (!m_leads)
        return CloseAction([helps] { helps.Lead(); });
    EventItems::Work() ? CloseAction(EventItems::LeadToWork) : ClickHelpBtn();
}

void ChristmasSet::Switch() {
    // SwitchCookies writes through run without a test, so the test is made here.
    if (Stop().run)
        Stop().SwitchCookies();
}

void ChristmasSet::Tell() {
    constexpr int kNoMore = 8103, kAgain = 8104;
    SwitchDlg::Tell();
    At<Label>("view/desc").SetText(Texts::Of(IsOff() ? kNoMore : kAgain));
}

void ChristmasNpc::Refresh() {
    bool landed = Stop().HasLanded();
    if (std::exchange(m_landed, landed) == 0 && landed)
        Land();
    Owner().Find("place")->SetActive(!landed);
    for (const char* part : {"role", "sleigh", "deer", "tips"})
        Owner().Find(part)->SetActive(landed);
    // HasLanded is true only with a loaded run, which makes the reads through run valid here.
    if (landed)
        ShowWish(ChristmasEvent::Cookies().front(), Stop().run->binganNum, Stop().NextPile().needBg);
}

// Out of the sky, and the snow flies.
void ChristmasNpc::Land() {
    constexpr float kSky = 420, kFalls = 1.2f;
    Sounds::Play("role_jihuo");
    for (const char* part : {"role", "sleigh", "deer"}) {
        auto piece = Owner().Find(part);
        // The height is read before the piece is lifted, so that the fall ends exactly where the
        // piece stood.
        float ground = piece->LocalPosition().y;
        piece->SetLocalPosition(piece->LocalPosition() + Vec3(0, kSky));
        MoveLocalY(piece, ground, kFalls).SetEase(Ease::OutCubic);
    }
    // Waits as long as the fall takes, so the effect and the joy come when the pieces touch the
    // ground.
    After(&Owner(), kFalls, [this] {
        EventItems::ShowEffect("ItemLands", Owner().Position());
        Rejoice();
    });
}
