/*
 * Draws the tidy-up week: the dialog with its gift track, statues and errands, a dwarf who drops
 * socks, and the button that leads there. Nearly all of it is read afresh from the one
 * RecycleDataCtl behind Week(); the dialog itself remembers only the points it last saw. InitUI
 * fits the gift track with its callbacks once, and from then on Refresh redraws everything, while
 * a tick each second only updates the buttons that sell another errand. Clicks check the state
 * again before they change it, since what is on the screen may be a little old.
 */
#include "game/events/recycle/RecycleDlg.h"

#include <algorithm>
#include <utility>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Arrange.h"
#include "engine/widgets/FillRow.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/EventState.h"
#include "game/calendar/Trade.h"
#include "game/core/CommonUtils.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/LandRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/UnderClouds.h"
#include "game/ui/Countdown.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/FreshConfigDlg.h"
#include "game/ui/Rewards.h"
#include "game/ui/Wallet.h"
#include "game/ui/World.h"

COMPONENT(RecycleDlg, BaseDialog, ClickPointEvent, ClickExchangeBtn, ClickFreshBtn, ClickNext);

static RecycleDataCtl& Week() { return RecycleDataCtl::Instance(); }

static const bool s_opener = DialogManager::Add("OpenRecycleDlg", {
    .layout = "RecycleDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value&) { return Week().run && Week().run->openTime ? "RecycleDlg" : ""; }});

void RecycleDlg::OnShow() {
    Hear(true);
    BaseDialog::OnShow();
}

void RecycleDlg::OnHide() { Hear(false); }

void RecycleDlg::Hear(bool on) {
    // A fresh errand redraws the whole page. A gift that was taken changes neither points nor
    // errands, so only the gift ahead is drawn anew.
    EventManager::Hear(on, this, {{EventType::RECYCLETASKFRESH, &RecycleDlg::OnFresh},
                                  {EventType::RECYCLEDATAGETSCOREREARD, &RecycleDlg::OnTaken}});
}

// What has been washed so far is clean. The last one never got out of his clothes.
static void Hang(int step, Object& stand) {
    // There are eight pictures, which then start again: step 0 wears wash_1, step 7 wash_8, and
    // step 8 wash_1 once more.
    constexpr int kClothes = 8;
    const auto& gifts = Week().GetRecycleRewards();
    // The last step has a cell kind of its own, chosen in InitUI, so this leaves before it looks
    // for a cloth.
    if (step + 1 == int(gifts.size()))
        return;
    // Points alone make it clean, whether or not the gift has been claimed.
    const bool clean = Week().run->cureScore >= gifts[size_t(step)]->needScore;
    stand.At<Image>("free/cloth").SetPicture("recycle/wash_" + ToText(step % kClothes + 1) + (clean ? "" : "_dirty"));
}

// The bird follows the line, which hangs a little.
void RecycleDlg::SitDown() {
    constexpr float kHangs = 30, kAhead = 20, kBeak = 56;
    Object& line = *m_gifts->Owner().Find("list/content/bar");
    Object& bird = *line.Find("knob");
    const float part = line.Get<Slider>()->Value();
    // A parabola that is 0 at both ends and deepest in the middle: at part 0.25 the bird hangs
    // 22.5 low, at 0.5 it hangs 30, at 0.75 it is back at 22.5.
    bird.SetLocalPosition({bird.LocalPosition().x, -4 * kHangs * part * (1 - part)});
    Object& itself = *bird.Find("bird");  // sits a little ahead, but never beyond the line's end
    itself.SetLocalPosition({std::min(kAhead, line.Size().x * (1 - part) - kBeak), itself.LocalPosition().y});
}

// With new points it hops on.
void RecycleDlg::Hop() {
    constexpr float kHigh = 16, kHalfAHop = 0.1f;
    constexpr int kWays = 6;
    // The new points are remembered whether it hops or not. As m_points begins at -1, the first
    // Refresh only takes note of them, and opening the dialog makes no hop.
    const int before = std::exchange(m_points, Week().run->cureScore);
    auto bird = m_gifts->Owner().Find("list/content/bar/knob/bird");
    // Six ways are three hops up and down, 0.6 seconds in all. The number has to stay even for the
    // bird to end at the height where it began, and a hop that still runs isn't joined by a second
    // one.
    if (before >= 0 && before < m_points && !Tweens::Running(bird))
        MoveLocalY(bird, kHigh, kHalfAHop).SetLoops(kWays, Loop::BackAndForth);
}

void RecycleDlg::InitUI() {
    // Everything below reads the run, so without one the dialog closes before it builds anything.
    if (!Week().run)
        return CloseAction();
    std::vector<TrackStep> steps;
    for (const auto& row : Week().GetRecycleRewards())
        steps.push_back({{Week().GiftOf(*row)}, {}, ToText(row->needScore)});
    // A step is the index of its row in GetRecycleRewards(). The steps above are made in that same
    // order, and Hang counts on it, too.
    m_gifts->state = [](int step, bool) { return Week().StateOf(*Week().GetRecycleRewards()[size_t(step)]); };
    m_gifts->take = [](int step, bool) { Week().Claim(*Week().GetRecycleRewards()[size_t(step)]); };
    m_gifts->dress = Hang;
    m_gifts->glides.Listen(this, [this](float) { SitDown(); });
    // All the callbacks are in place before SetSteps hands over the steps, so that whatever is
    // made from these can use them. The number of the last step is kept by value, as the local
    // list is gone after InitUI.
    m_gifts->Owner().GetDown<RecyclingList>()->kind = [last = int(steps.size()) - 1](int step) { return step == last ? "last" : "cell"; };
    m_gifts->SetSteps(steps);
    // When the week runs out, no errand counts as offered any more, and this Refresh turns all the
    // cards to their waiting side.
    At<Countdown>("view/state/time").Until(Clock::Now() + Week().LeftTime(), [this] { Refresh(); });
    At<RewardCell>("view/state/next").take = [this] { m_gifts->TakeAll(); };
    Refresh();
    // Whether another errand is still worth selling depends on the clock, and not only on events,
    // so it is asked every second.
    Hooks::eachSecond.Add(this, [this] { ShowRefresh(); });
}

void RecycleDlg::Refresh() {
    ShowNext();
    Hop();
    std::vector<int> needed;
    for (const auto& row : Week().GetRecycleRewards())
        needed.push_back(row->needScore);
    m_gifts->SetProgress(RewardTrack::Progress(Week().run->cureScore, needed));
    m_gifts->Refresh();
    for (int line : {1, 2}) {
        int icon = line == 1 ? Week().run->icon1 : Week().run->icon2;
        At<Image>("view/state/pointicon" + ToText(line) + "/icon").SetPicture(ItemRows::IconOf(ToText(icon)));
    }
    // The general countdown is needed only while all three errands are on offer. Once one is
    // traded, its own card shows the time, and after the week nothing is offered, which hides this
    // one as well.
    bool allOpen = true;
    for (int slot = 0; slot < RecycleDataCtl::kSlots; ++slot) {
        ShowErrand(slot);
        allOpen = allOpen && Week().IsOffered(slot);
    }
    auto& fresh = At<Countdown>("view/fresh");  // a shut trunk tells it, too
    fresh.Owner().SetActive(allOpen && Week().BringsMore());
    fresh.Until(Clock::Now() + CommonUtils::GetDayFreshLeft());
    ShowRefresh();
}

// Midnight brings others, or ends the week.
static int64_t ErrandsEnd() { return Clock::Now() + std::min<int64_t>(CommonUtils::GetDayFreshLeft(), Week().LeftTime()); }

// Nothing is sold shortly before the errands end, for it would be gone at once. The button and the
// click both ask here, so they can't disagree about the rule.
static bool SellsAnother(int slot) { return !FreshConfigDlg::ComesSoon(ErrandsEnd()) && Week().HasAnother(slot); }

void RecycleDlg::ShowRefresh() {
    // Cards with an offer are left out, because their refresh button lies on the hidden waiting
    // side.
    for (int slot = 0; slot < RecycleDataCtl::kSlots; ++slot)
        if (!Week().IsOffered(slot))
            At<Object>("view/errands").ChildAt(slot)->At<Button>("wait/freshBtn").SetInteractive(SellsAnother(slot));
}

// The points, and the gift to which they lead; one that waits to be taken comes first.
void RecycleDlg::ShowNext() {
    constexpr int kNextReward = 8177;
    const auto& gifts = Week().GetRecycleRewards();
    const int score = Week().run->cureScore;
    // Finds the first gift beyond the score, so the rows have to be in rising order. There must be
    // at least one row, since the last one stands in when all are reached.
    auto ahead = std::ranges::find_if(gifts, [=](const auto& row) { return row->needScore > score; });
    auto ready = std::ranges::find_if(gifts, [](const auto& row) { return Week().StateOf(*row) == RewardCell::Ready; });
    const RecycleReward& next = ahead == gifts.end() ? *gifts.back() : **ahead;
    // Picture and way can belong to different gifts. With gifts at 10, 20 and 30 and a score of
    // 15, an unclaimed first gift is the one shown, while the way still leads from 15 to 20.
    const RecycleReward& shown = ready == gifts.end() ? next : **ready;
    EventState::ShowWay(At<Object>("view/state/points"), score, next.needScore, Week().StateOf(shown), Texts::Of(kNextReward));
    At<RewardCell>("view/state/next").Show(Week().GiftOf(shown), Week().StateOf(shown));
}

// Goes through the cell, so that the take set in InitUI decides what is claimed.
void RecycleDlg::ClickNext() { At<RewardCell>("view/state/next").ClickCell(); }

// An errand, or the wait for the next one
void RecycleDlg::ShowErrand(int slot) {
    constexpr int kRefresh = 570;
    Object& card = *At<Object>("view/errands").ChildAt(slot);
    Object &offer = *card.Find("offer"), &wait = *card.Find("wait");
    // False for two reasons: the errand has been traded, or the week is over. The lines for the
    // waiting side tell them apart by IsOpen().
    bool offered = Week().IsOffered(slot);
    offer.SetActive(offered);
    wait.SetActive(!offered);
    if (offered)
        return ShowOffer(slot, offer);
    auto& time = wait.At<Countdown>("time");
    // Hidden only when the week still runs but tomorrow brings nothing. After its end the time is
    // shown with nothing left on it.
    time.Owner().SetActive(Week().BringsMore() || !Week().IsOpen());
    time.Until(Clock::Now() + (Week().IsOpen() ? CommonUtils::GetDayFreshLeft() : 0));
    auto another = wait.Find("freshBtn");
    another->SetActive(Week().IsOpen());
    wait.Find("hope")->SetActive(Week().BringsMore());
    another->At<Label>("row/text").SetText(Texts::Of(kRefresh) + " " + ToText(Week().PriceOfAnother(slot)));
}

void RecycleDlg::ShowOffer(int slot, Object& offer) {
    auto needs = Week().NeedsOf(slot), rewards = Week().RewardsOf(slot);
    auto wanted = offer.Find("needs"), given = offer.Find("rewards");
    // One or two things stand well apart; from three on they have to move together to fit.
    wanted->Get<Arrange>()->gap = needs.size() < 3 ? 32 : 2;
    FillRow(*wanted, needs, [](Object& cell, const ItemReawrdInfo& need) {
        const int held = Trade::Held(need.itemId);
        const bool enough = held >= need.itemNum;
        cell.Get<RewardCell>()->Show(need);
        for (const char* more : {"left", "right"}) {
            // The pictures at both sides make a little heap, and only where more than one is asked
            // for.
            cell.Find(more)->SetActive(need.itemNum > 1);
            cell.At<Image>(more).SetPicture(ItemRows::IconOf(ToText(need.itemId)));
        }
        // What is held isn't cut off at the need: with 5 held and 3 asked for it reads 5/3 and
        // bears the check mark.
        cell.At<Label>("num").SetText(ToText(held) + "/" + ToText(need.itemNum));
        cell.At<Image>("has").SetLook(enough ? Look::Normal : Look::Grey);
        cell.Find("check")->SetActive(enough);
    });
    // Fills cells that the layout already has, so there must be one for each reward. The points
    // are a child of the same row.
    for (size_t i = 0; i < rewards.size(); ++i)
        given->ChildAt(int(i))->Get<RewardCell>()->Show(rewards[i]);
    given->At<Label>("points/num").SetText("x" + ToText(Week().PointsOf(slot)));
    offer.At<Button>("tradeBtn").SetInteractive(Week().CanTrade(slot));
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
    // All of this is read before Trade, which completes the errand and may turn the card around:
    // afterwards neither the offer nor the places of its cells can be relied on.
    auto needs = Week().NeedsOf(slot), rewards = Week().RewardsOf(slot);
    auto from = PlacesOf(*card.Find("offer/needs")), to = PlacesOf(*card.Find("offer/rewards"));
    int points = Week().PointsOf(slot);
    // The order matters: a dialog that is closing must not trade any more, and where Trade
    // refuses, nothing flies and nothing is given.
    if (Closing() || !Week().Trade(slot))
        return;
    auto snowWhite = At<Object>("view/host").GetDown<Figure>();
    snowWhite->Play(0, "cheer", false);
    snowWhite->OnClipEnd(this, [snowWhite](const std::string&) { snowWhite->Play(0, "stand", true); });
    for (size_t i = 0; i < needs.size(); ++i) {
        Object* piece = FlyingReward::Create(ToText(needs[i].itemId), 0, &Owner(), from[i]);
        MoveTo(piece, card.Position(), kSeconds);
        ScaleTo(piece, 0, kSeconds).OnEnd([piece] { piece->Destroy(); });
    }
    // Trade itself only takes the things and counts the points, so the rewards are handed over
    // here.
    for (size_t i = 0; i < rewards.size(); ++i)
        Give(rewards[i], to[i]);
    // The points start from the last child of the rewards row, so the layout has to keep them
    // behind the reward cells.
    Hooks::rewardFlies("recycleicon", to.back(), points);
    PunchScale(card.Find("wait"), -0.08f, 0.4f);  // its lid claps shut, and somebody lies down on it
    auto nap = card.Find("wait/nap");
    // With From the move runs backwards: it begins 120 higher and falls to where the sleeper lies
    // now.
    MoveLocalY(nap, nap->LocalPosition().y + 120, 0.45f).From().SetEase(Ease::OutBounce);
}

void RecycleDlg::ClickFreshBtn(int slot) {
    constexpr int kTitle = 448, kQuestion = 449, kPayGems = 2;
    if (Closing() || !SellsAnother(slot))
        return;
    auto question = DialogManager::Open<FreshConfigDlg>("FreshConfigDlg", "popup_open");
    // The price is asked for again when the player agrees, so that what is paid belongs to the
    // errand as it is then. The new one is drawn only in what Wallet::Pay is given to call.
    question->InitConfigUI(Week().PriceOfAnother(slot), kPayGems, kTitle, kQuestion, [slot, this] {
        Wallet::Pay({ItemIds::kGems, Week().PriceOfAnother(slot)}, this, [slot] { Week().DrawAnother(slot); });
    });
    // The end is fixed when the question opens. Asked for later it would jump to the following
    // midnight, and the question would outlive its errand. The errand is held as well, so a new
    // one in the same slot is known as another.
    question->LastsWhile([slot, errand = Week().TaskOf(slot), ends = ErrandsEnd()] {  // after a night's sleep, too
        return !FreshConfigDlg::ComesSoon(ends) && Week().IsOpen() && Week().TaskOf(slot) == errand && Week().HasAnother(slot);
    });
}

// Leads to a statue on the map, or to the land where it waits.
void RecycleDlg::ClickPointEvent(int line) {
    std::string id = ToText(line == 1 ? Week().run->icon1 : Week().run->icon2);
    auto* board = ItemCreateManager::Instance();
    // Without a board, or with the statue not on it, the way leads to the place that the land's
    // rows give for it.
    if (Object* statue = board ? board->GetItemByItemId(id) : nullptr)
        EventItems::LeadTo(statue);
    else
        UnderClouds::LeadTo(LandRows::GetItemMapConfigPos(id));
    CloseAction();
}

namespace {
// One of the seven: whoever touches him gets a little more mess.
class MessyDwarf : public Component {
public:
    void ClickDwarf();
};
}
COMPONENT(MessyDwarf, Component, ClickDwarf);

void MessyDwarf::ClickDwarf() {
    constexpr float kFar = 1.6f, kHigh = 1.2f, kSeconds = 0.9f;
    Sounds::Play("drop_object");
    // A second punch during the first would take a swollen size for the normal one. The sock comes
    // with every touch all the same.
    if (!Tweens::Running(&Owner()))
        PunchScale(&Owner(), 0.15f, 0.4f);
    // It belongs to the world and not to the dwarf, so it doesn't swell or move with him.
    Object* sock = Object::Create("sock", &Owner().GetUp<World>()->Owner());
    sock->SetSize({46, 46});
    sock->Add<Image>().SetPicture("recycle/socks");
    // Lying socks must not catch the touches that are meant for the dwarf.
    sock->Get<Image>()->touch = false;
    sock->SetPosition(Owner().Position());
    const float side = Random::Range(0, 2) ? kFar : -kFar;
    JumpTo(sock, Owner().Position() + Vec3{side, -kHigh}, kHigh, 1, kSeconds);
    // It rolls the way it flies: to the right by -200 * 1.6 = -320 degrees, to the left by 320.
    RotateTo(sock, -200 * side, kSeconds);
    FadeTo(sock, 0, 0.5f).SetDelay(2).OnEnd([sock] { sock->Destroy(); });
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
    // The lines below need a run; without one the view stays as it was.
    if (!Week().HasRun())
        return;
    bool trades = false;
    for (int slot = 0; slot < RecycleDataCtl::kSlots; ++slot)
        trades = trades || Week().CanTrade(slot);
    Owner().Find("redPoint")->SetActive(trades || Week().HasReward());
    // The 3 is the number of slots and has to change along with kSlots.
    At<Label>("done/num").SetText(ToText(Week().Traded()) + "/3");
    Countdown& time = At<Countdown>("time");
    time.format = TimeUtil::FormaTimeToEntrance;
    time.Until(Clock::Now() + Week().LeftTime());
    // Comes last, when dot, number and time are up to date already.
    if (Week().News() >= 0)
        Week().Invite();
}
