#include "game/events/recycle/RecycleDlg.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommonUtils.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/TimeUtil.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/LandRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/Countdown.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/FreshConfigDlg.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"
#include "game/ui/Wallet.h"

COMPONENT(RecycleDlg, BaseDialog, ClickPointEvent, ClickExchangeBtn, ClickFreshBtn);

static RecycleDataCtl& Week() { return RecycleDataCtl::Instance(); }

static const bool s_opener = DialogManager::Add("OpenRecycleDlg", {
    .layout = "RecycleDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value&) { return Week().run && Week().run->openTime ? "RecycleDlg" : ""; }});

void RecycleDlg::OnShow() {
    EventManager::addEventListener(EventType::RECYCLETASKFRESH, {this, &RecycleDlg::OnFresh});
    BaseDialog::OnShow();
}

void RecycleDlg::OnHide() { EventManager::removeEventListener(EventType::RECYCLETASKFRESH, {this, &RecycleDlg::OnFresh}); }

void RecycleDlg::InitUI() {
    std::vector<TrackStep> steps;
    for (const auto& row : Week().GetRecycleRewards())
        steps.push_back({{Week().GiftOf(*row)}, {}, ToText(row->needScore)});
    m_gifts->state = [](int step, bool) { return Week().StateOf(*Week().GetRecycleRewards()[size_t(step)]); };
    m_gifts->take = [](int step, bool) { Week().Claim(*Week().GetRecycleRewards()[size_t(step)]); };
    m_gifts->SetSteps(steps);
    At<Countdown>("view/state/time").Until(Clock::Now() + Week().LeftTime(), [this] { Refresh(); });
    Refresh();
}

void RecycleDlg::Refresh() {
    std::vector<int> needed;
    for (const auto& row : Week().GetRecycleRewards())
        needed.push_back(row->needScore);
    auto next = std::ranges::upper_bound(needed, Week().run->cureScore);
    TextAt("view/state/points/num")->SetText(ToText(Week().run->cureScore) + "/" + ToText(next == needed.end() ? needed.back() : *next));
    m_gifts->SetProgress(RewardTrack::Progress(Week().run->cureScore, needed));
    m_gifts->Refresh();
    for (int line : {1, 2}) {
        int icon = line == 1 ? Week().run->icon1 : Week().run->icon2;
        At<Image>("view/state/pointicon" + ToText(line) + "/icon").SetPicture(ItemRows::IconOf(ToText(icon)));
    }
    for (int slot = 0; slot < RecycleDataCtl::kSlots; ++slot)
        ShowErrand(slot);
}

// An errand, or the wait for the next one
void RecycleDlg::ShowErrand(int slot) {
    Object& card = *At<Object>("view/errands").ChildAt(slot);
    Object &offer = *card.Find("offer"), &wait = *card.Find("wait");
    bool offered = Week().IsOffered(slot);
    offer.SetActive(offered);
    wait.SetActive(!offered);
    if (offered)
        return ShowOffer(slot, offer);
    wait.Find("time")->Get<Countdown>()->Until(Clock::Now() + (Week().IsOpen() ? CommonUtils::GetDayFreshLeft() : 0));
    Object* another = wait.Find("freshBtn");
    another->SetActive(Week().IsOpen());
    another->Find("row/text")->Get<Text>()->SetText(ToText(Week().PriceOfAnother(slot)));
}

void RecycleDlg::ShowOffer(int slot, Object& offer) {
    auto needs = Week().NeedsOf(slot), rewards = Week().RewardsOf(slot);
    Object *wanted = offer.Find("needs"), *given = offer.Find("rewards");
    for (size_t i = 0; i < 3; ++i) {
        Object* cell = wanted->ChildAt(int(i));
        cell->SetActive(i < needs.size());
        if (i >= needs.size())
            continue;
        int held = RecycleDataCtl::OnBoard(needs[i].itemId);
        cell->Get<RewardCell>()->Show(needs[i]);
        cell->Find("num")->Get<Text>()->SetText(ToText(held) + "/" + ToText(needs[i].itemNum));
        cell->Find("check")->SetActive(held >= needs[i].itemNum);
    }
    for (size_t i = 0; i < rewards.size(); ++i)
        given->ChildAt(int(i))->Get<RewardCell>()->Show(rewards[i]);
    given->Find("points/num")->Get<Text>()->SetText("x" + ToText(Week().PointsOf(slot)));
    offer.Find("tradeBtn")->Get<Button>()->SetInteractive(Week().CanTrade(slot));
}

static std::vector<Vec3> PlacesOf(const Object& row) {
    std::vector<Vec3> places;
    for (Object* cell : row.Children())
        places.push_back(cell->Position());
    return places;
}

// What is given is the player's before it flies.
void RecycleDlg::ClickExchangeBtn(int slot) {
    constexpr float kSeconds = 0.3f;
    Object& card = *At<Object>("view/errands").ChildAt(slot);
    auto needs = Week().NeedsOf(slot), rewards = Week().RewardsOf(slot);
    auto from = PlacesOf(*card.Find("offer/needs")), to = PlacesOf(*card.Find("offer/rewards"));
    int points = Week().PointsOf(slot);
    if (Closing() || !Week().Trade(slot))
        return;
    Sounds::Play("button");
    for (size_t i = 0; i < needs.size(); ++i) {
        Object* piece = FlyingReward::Create(ToText(needs[i].itemId), 0, &Owner(), from[i]);
        MoveTo(piece, card.Position(), kSeconds);
        ScaleTo(piece, 0, kSeconds).OnEnd([piece] { piece->Destroy(); });
    }
    for (size_t i = 0; i < rewards.size(); ++i)
        Give(rewards[i], to[i]);
    Hooks::rewardFlies("recycleicon", to.back(), points);
    ScaleTo(card.Find("wait"), 0.4f, kSeconds).From().SetEase(Ease::OutBack);
}

void RecycleDlg::ClickFreshBtn(int slot) {
    constexpr int kTitle = 448, kQuestion = 449, kPayGems = 2;
    if (Closing())
        return;
    auto* question = DialogManager::Open<FreshConfigDlg>("FreshConfigDlg", "popup_open");
    question->InitConfigUI(Week().PriceOfAnother(slot), kPayGems, kTitle, kQuestion, [slot, this] {
        Wallet::Pay({ItemIds::kGems, Week().PriceOfAnother(slot)}, this, [slot] { Week().DrawAnother(slot); });
    });
    question->LastsWhile([slot, errand = Week().TaskOf(slot)] { return Week().IsOpen() && Week().TaskOf(slot) == errand; });
}

// Leads to a statue on the map, or to the land where it waits.
void RecycleDlg::ClickPointEvent(int line) {
    std::string id = ToText(line == 1 ? Week().run->icon1 : Week().run->icon2);
    auto* board = ItemCreateManager::Instance();
    if (Object* statue = board ? board->GetItemByItemId(id) : nullptr) {
        EventManager::dispatchEvent(EventType::MOVECAMERA, statue->Position());
        statue->Send("ShowJianTou", 3.f);
    } else if (Object* sign = Scene::Find("level" + ToText(LandRows::GetItemMapConfigPos(id)))) {
        PunchScale(sign, 0.08f, 1);
        EventManager::dispatchEvent(EventType::MOVECAMERA, sign->Position());
    }
    CloseAction();
}

// The way there

namespace {
// Tells how many of the day's errands are done, and opens the dialog when one can be traded for the first time.
class RecycleBtnCtl : public Component {
public:
    void OnShow() override { Hear(true); }
    void OnHide() override { Hear(false); }
    void UpdateView();
    void ClickOpenDlg() { Week().Open(); }

private:
    void Hear(bool on) {
        EventManager::Hear(on, this, {{EventType::RECYCLETASKFRESH, &RecycleBtnCtl::OnFreshTaskEvent},
                                      {EventType::INITMAINITEMCOMPLETE, &RecycleBtnCtl::OnFreshTaskEvent},
                                      {EventType::RECYCLEDATAGETSCOREREARD, &RecycleBtnCtl::OnFreshTaskEvent}});
    }
    void OnFreshTaskEvent(const EventData&) { UpdateView(); }
};
}
COMPONENT(RecycleBtnCtl, Component, UpdateView, ClickOpenDlg);

void RecycleBtnCtl::UpdateView() {
    if (!Week().IsOpen())
        return;
    bool trades = false;
    for (int slot = 0; slot < RecycleDataCtl::kSlots; ++slot)
        trades = trades || Week().CanTrade(slot);
    Owner().Find("redPoint")->SetActive(trades || Week().HasReward());
    Owner().Find("done/num")->Get<Text>()->SetText(ToText(Week().Traded()) + "/3");
    auto time = Owner().Find("time")->Get<Countdown>();
    time->format = TimeUtil::FormaTimeToEntrance;
    time->Until(Clock::Now() + Week().LeftTime());
    if (Week().News() >= 0)
        Week().Invite();
}
