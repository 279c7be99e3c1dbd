// An island's star track: the gifts of its levels, and the button that leads there from the main map.

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/widgets/Slider.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/events/GiftTrack.h"
#include "game/island/IsolaDataCtl.h"
#include "game/net/AdManager.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/Countdown.h"
#include "game/ui/PayButton.h"
#include "game/ui/RewardTrack.h"
#include "game/ui/SideButtons.h"

constexpr int kComplete = 4015;

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }
static IsolaStateInfo& Info() { return *Data().isolaStateInfo; }

// Zero stands both for no island and for no further level; the callers below take it as a finished
// track.
static int NeededStars() {
    auto island = Data().Island();
    auto next = island ? IsolaDataCtl::GetLandStarLevelInfo(Info().starLevel + 1, island->activityId) : nullptr;
    return next ? next->needStar : 0;
}

static std::string StarsText() {
    int needed = NeededStars();
    return needed ? ToText(Info().starNum) + "/" + ToText(needed) : CommonUtils::SetLanguageText(kComplete);
}

// The cap keeps the bar short of the next level until starLevel itself has risen: 5 of 10 stars
// give 0.5, and 12 of 10 give 0.99. A finished track gives 0, as there is no part of a level left
// to add.
static float LevelPart() {
    int needed = NeededStars();
    return needed ? std::min(float(Info().starNum) / float(needed), 0.99f) : 0;
}

namespace {
// Its gifts are things of the island: they are handed over there.
class LandActivityDlg : public BaseDialog {
public:
    void InitUI() override;
    void ClickGoBtn() { ChangToScene(IsolaDataCtl::SceneOf(*Data().Island())); }
    void ClickGetReward();
    void OpenBuyVou();

private:
    RewardCell::State StateOf(int level, bool paid) const;
    void Refresh();
    void Unlock(const char* point);

    // Decided once, when the dialog is made. Gifts can be taken and the go button is hidden only
    // if this was an island's scene.
    bool m_isThere = Scene::Name().starts_with("LandActivity");
    Ref<RewardTrack> m_track = Child("view/track");
};
}
COMPONENT(LandActivityDlg, BaseDialog, ClickGoBtn, ClickGetReward, OpenBuyVou);

static const bool s_opener =
    DialogManager::Add("OpenLandStarDlg", {.layout = "LandActivityDlg", .again = DialogManager::Again::Nothing});

void LandActivityDlg::InitUI() {
    auto island = Data().Island();
    if (!island)
        return CloseAction();
    // The text's number is put together from digits, not added: island 701 uses text 104701.
    TextAt("view/state/island")->SetText(CommonUtils::SetLanguageText(ToInt("104" + ToText(island->activityId))));
    auto reward = [](const auto& ids, const auto& counts) {
        return ItemReawrdInfo{ToInt(GiftTrack::ForSeason(ids)), ToInt(GiftTrack::ForSeason(counts))};
    };
    std::vector<TrackStep> steps;
    for (const auto& row : IsolaDataCtl::GetLandStarLevelList(island->activityId))
        steps.push_back({reward(row->rewardList1, row->rewardListNum1), reward(row->rewardList2, row->rewadListNum2)});
    // The track counts its steps from 0 and the saved levels count from 1, so each callback adds
    // one. This relies on the rows being listed from level 1 upwards.
    m_track->state = [this](int step, bool paid) { return StateOf(step + 1, paid); };
    m_track->take = [this](int step, bool paid) {
        if (paid)
            Data().AddGetBuyReward(step + 1);
        else
            Data().AddGetNormalReward(step + 1);
        Data().SaveIsolaStateInfo();
        // The refresh is put off with After, so the track is not redrawn from within its own
        // callback.
        After(&Owner(), 0, [this] { Refresh(); });
    };
    m_track->unlock = [this] { OpenBuyVou(); };
    m_track->SetSteps(steps);
    // A gameTime of 0 means the island has no end; then the countdown is not started and stays
    // hidden.
    if (island->gameTime)
        At<Countdown>("view/state/time").Until(island->openTime + island->gameTime);
    At<Object>("view/state/time").SetActive(island->gameTime > 0);
    At<PayButton>("view/btns/buyBtn").SellFor({2075, 500}, [this] { Unlock("20202"); });
    Refresh();
}

// The order matters: an unbought golden row is locked whatever else is recorded, and a taken gift
// stays taken everywhere. With starLevel 3, an untaken gift of level 2 is ready on the island but
// waiting when seen from the main map.
RewardCell::State LandActivityDlg::StateOf(int level, bool paid) const {
    if (paid && !Info().isBuy)
        return RewardCell::Locked;
    if (Holds(paid ? Info().getStarBuyReward : Info().getStarNoramlReward, level))
        return RewardCell::Taken;
    return m_isThere && level <= Info().starLevel ? RewardCell::Ready : RewardCell::Waiting;
}

// On the island that stays the golden row is a gift, from the second level on.
void LandActivityDlg::Refresh() {
    constexpr int kFree = 430, kLocked = 450;
    bool stays = Data().Island()->activityId == LandActivityInfo::kPermanent, opens = Info().starLevel >= 2;
    m_track->Refresh();
    // Full levels and the part of the next one add up: level 2 with 4 of 10 stars is 2.4.
    m_track->SetProgress(float(Info().starLevel) + LevelPart());
    TextAt("view/state/points/num")->SetText(StarsText());
    At<Object>("view/btns/goBtn").SetActive(!m_isThere);
    At<Object>("view/btns/claimBtn").SetActive(m_track->AnyReady());
    // The free and the paid button exclude each other by the kind of island, and both vanish once
    // the golden row is owned. Below level 2 the free one is visible but cannot be pressed, and
    // its text changes with it.
    At<Object>("view/btns/freeBtn").SetActive(stays && !Info().isBuy);
    At<Button>("view/btns/freeBtn").SetInteractive(opens);
    TextAt("view/btns/freeBtn/row/text")->SetText(CommonUtils::SetLanguageText(opens ? kFree : kLocked));
    At<Object>("view/btns/buyBtn").SetActive(!stays && !Info().isBuy);
    EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
}

// Nobody leaves the last level of the first island without the golden row, which costs nothing there.
void LandActivityDlg::ClickGetReward() {
    // Has to come before TakeAll: here the unlock happens at once, so the golden gifts are already
    // ready and are collected by the same tap.
    if (Info().starLevel >= IsolaStateInfo::kLastLevel && Data().Island()->activityId == LandActivityInfo::kPermanent)
        OpenBuyVou();
    m_track->TakeAll();
}

void LandActivityDlg::OpenBuyVou() {
    if (Closing() || Info().isBuy)
        return;
    // On other islands this only presses the pay button, and the row opens in that button's
    // callback. The permanent island unlocks directly, from level 2 on.
    if (Data().Island()->activityId != LandActivityInfo::kPermanent)
        At<PayButton>("view/btns/buyBtn").ClickPay();
    else if (Info().starLevel >= 2)
        Unlock("20201");
}

void LandActivityDlg::Unlock(const char* point) {
    // Set before Refresh, because StateOf and the buttons read it to decide what is locked.
    Info().isBuy = true;
    Data().SaveIsolaStateInfo();
    AdManager::GameBuryingPoint(point);
    Refresh();
}

// The way there

namespace {
class LandActivityBtn : public Component {
public:
    void UpdateView();
    void ClickBtnEvent() { DialogManager::Call("OpenLandStarDlg"); }
};
}
COMPONENT(LandActivityBtn, Component, UpdateView, ClickBtnEvent);

// The condition matters to UpdateView too, which uses the island without asking whether there is
// one.
static const bool s_button = SideButtons::Add({"activitynode", 0, "LandEnterBtn", [] { return Data().IsolaIsOpen(); }});

void LandActivityBtn::UpdateView() {
    auto island = Data().Island();
    // The dot shows until the island has been entered, and after that while gifts are left to get.
    Owner().Find("redPoint")->SetActive(!island->enterred || !Info().AllRewardHasGet());
    // LevelPart is 0 on a finished track, so the full bar has to be given here.
    Owner().Find("bar")->Get<Slider>()->SetValue(NeededStars() ? LevelPart() : 1);
    Owner().Find("bar/text")->Get<Text>()->SetText(StarsText());
    Owner().Find("time")->SetActive(island->gameTime > 0);
    if (island->gameTime) {
        auto* time = Owner().Find("time")->Get<Countdown>();
        time->format = TimeUtil::FormaTimeToEntrance;
        // When the time is up the side buttons are updated, which lets the condition above be
        // asked again.
        time->Until(island->openTime + island->gameTime, SideButtons::Update);
    }
}
