/*
 * Shows the next step of a trail and hands over what it gives. A fixed gift is taken with the
 * button; with balls, ClickQiu deals the three rewards, writes the picked one to the store and
 * reveals all three, while payment waits for Take. ClickClose takes a picked gift on the way out.
 * If the dialog vanishes before that, HandOverPicked finds the stored record and makes up for it,
 * so store and trail must change together.
 */
#include "game/calendar/TrailReward.h"

#include <algorithm>
#include <array>

#include "engine/anim/Tween.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/calendar/TimedEvent.h"
#include "game/calendar/Trail.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/net/AdManager.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"
#include "game/ui/UITipsManager.h"

COMPONENT(TrailReward, BaseDialog, ClickQiu, ClickLinqutBtn, ClickAgainBtn, ClickFindBtn, ClickClose);

// A ball that is picked is paid for: the store knows of it until its gift is taken, so that nobody who leaves the game in
// between picks a second time.
constexpr const char* kPicked = "pickedBall";

namespace {
struct PickedBall {
    std::string ticket;
    ItemReawrdInfo reward;
    RECORD(PickedBall, ticket, reward);
};
}

static void HandOverPicked() {
    // While a dialog is open the record is its own to settle; stepping here as well would pay for
    // the same ball twice.
    if (!Store::Has(kPicked) || Scene::Find<TrailReward>())
        return;
    Rec<PickedBall> picked = FromJson<PickedBall>(Store::Text(kPicked));
    // Deleted before anything is given, so that the next second does not find it again.
    Store::Delete(kPicked);
    for (TimedEvent* event : TimedEvent::All()) {
        auto* trail = event->HasRun() ? dynamic_cast<Trail*>(event) : nullptr;
        // The ticket tells which running trail the ball belonged to.
        if (!picked || !trail || trail->IsTrailDone() || trail->Ticket() != picked->ticket)
            continue;
        auto rewards = trail->Step();
        // The picked gift goes in front of what the end of the trail may add.
        rewards.insert(rewards.begin(), picked->reward);
        Rewards::Give(rewards);
    }
}

// Registers the check while the program's statics are set up, so it runs without any dialog having
// been opened.
static const bool s_handsOver = Hooks::eachSecond.Add(HandOverPicked);

TrailReward* TrailReward::Open(Trail& trail) {
    auto dialog = DialogManager::Open<TrailReward>("TrailReward");
    // InitUI closes a dialog that has no trail, so this must be set before it runs.
    if (dialog)
        dialog->m_trail = &trail;
    return dialog.Get();
}

void TrailReward::InitUI() {
    if (!m_trail || !m_trail->IsWalkable() || m_trail->IsTrailDone())
        return CloseAction();
    const Trail::Words words = m_trail->Speaks();
    const TrailStep next = *m_trail->Steps()[m_trail->NextStep()];
    // These two decide the whole layout: a fixed gift or an unpaid step shows the frame, and only
    // balls that can be paid for are laid out to pick from.
    bool fixed = next.type == TrailStep::Fixed, can = m_trail->CanStep();
    auto rewards = Trail::RewardsOf(next);
    At<Label>("view/caitiao/title").SetText(Texts::Of(fixed ? words.gift : words.balls));
    At<Label>("view/desc").SetText(Texts::Of(fixed ? words.yours : can ? words.pick : words.best));
    // Rewards are listed best first, so what remains is the best one, as a lure.
    if (!fixed && !can)
        rewards.resize(1);
    At<Object>("view/kuang").SetActive(fixed || !can);
    At<Object>("view/balls").SetActive(!fixed && can);
    if (fixed || !can)
        Rewards::Show(&At<Object>("view/kuang"), rewards, 0.35f);
    else
        ShowBalls();
    std::string price = ToText(Trail::PriceOf(next));
    At<Object>("view/btns/linqubtn").SetActive(fixed && can);
    At<Label>("view/btns/linqubtn/num").SetText("x" + price);
    At<Object>("view/btns/againbtn").SetActive(false);
    At<Object>("view/btns/gobtn").SetActive(!can);
    At<Object>("view/need").SetActive(!can);
    for (const char* icon : {"view/need/icon", "view/btns/linqubtn/ticket"})
        At<Image>(icon).SetPicture(ItemRows::IconOf(m_trail->Ticket()));
    At<Label>("view/need/num").SetText(ToText(m_trail->Tickets()) + "/" + price);
}

// Also undoes an earlier reveal, since ClickAgainBtn lays out the same balls a second time.
void TrailReward::ShowBalls() {
    Object& balls = At<Object>("view/balls");
    for (int i = 0; i < balls.ChildCount(); ++i) {
        balls.ChildAt(i)->Find("cell")->SetActive(false);
        balls.ChildAt(i)->Find("rays")->SetActive(false);
        auto ball = balls.ChildAt(i)->Find("ball");
        ball->Get<Image>()->SetPicture(m_trail->Speaks().ball + ToText(i + 1));
        ball->SetActive(true);
        ball->SetLocalScale(1);
        // Pulses without end, until Reveal kills it.
        ScaleTo(ball, 1.08f, 0.5f).SetLoops(-1, Loop::BackAndForth);
    }
}

// It is theirs, however they leave.
void TrailReward::Win(const ItemReawrdInfo& reward) {
    m_reward = reward;
    Store::SetText(kPicked, ToJson(PickedBall{m_trail->Ticket(), reward}));
}

// A player's very first ball hides the best gift, and so does one that a video has paid for.
static bool IsFirst(const char* picked) { return picked && Store::Int(picked) != 2; }

void TrailReward::ClickQiu(int ball) {
    constexpr int kFound = 989;
    // One pick at a time: m_picked stays set until a video frees it again.
    if (m_picked >= 0 || Closing() || !m_trail->CanStep())
        return;
    const char* once = m_trail->Speaks().firstPick;
    bool first = IsFirst(once);
    // Used up by the pick itself, not by taking the gift.
    if (first)
        Store::SetInt(once, 2);
    // Maps each ball to a rank among the rewards, where 0 is the best: with {2, 0, 1} the first
    // ball hides the third reward.
    std::array<int, 3> deal{0, 1, 2};
    for (size_t i = deal.size() - 1; i > 0; --i)
        std::swap(deal[i], deal[size_t(Random::Range(0, int(i) + 1))]);
    // Swaps the best under the picked ball and keeps all three in play: {2, 0, 1} with ball 2
    // picked becomes {2, 1, 0}.
    if (m_bestIsSure || first)
        std::swap(*std::ranges::find(deal, 0), deal[size_t(ball)]);
    auto rewards = Trail::RewardsOf(*m_trail->Steps()[m_trail->NextStep()]);
    m_picked = ball;
    // Kept for ClickAgainBtn, which promises exactly this one.
    m_best = rewards.front();
    // Stored before any animation starts, so that leaving during the reveal loses nothing.
    Win(rewards.at(size_t(deal[size_t(ball)])));
    bool best = deal[size_t(ball)] == 0;
    Sounds::Play(best ? "xiaoyouxi_win1" : "open_gift_box");
    for (int i = 0; i < int(deal.size()); ++i)
        Start(Reveal(i, rewards[size_t(deal[size_t(i)])], i == ball));
    if (best)
        At<Label>("view/desc").SetText(Texts::Of(kFound));
    At<Object>("view/btns/linqubtn").SetActive(true);
    At<Object>("view/btns/againbtn").SetActive(!best);
}

// Takes the reward by value, because the task goes on after ClickQiu and its list are gone. The
// picked ball opens at once, the others half a second later.
Task TrailReward::Reveal(int place, ItemReawrdInfo reward, bool picked) {
    Object* spot = At<Object>("view/balls").ChildAt(place);
    auto ball = spot->Find("ball"), cell = spot->Find("cell");
    if (!picked)
        co_await Seconds(0.5f);
    // The endless pulse would otherwise work against the shrinking.
    Tweens::Kill(ball);
    ScaleTo(ball, 0.2f, 0.2f);
    co_await Seconds(0.2f);
    ball->SetActive(false);
    cell->SetActive(true);
    cell->Get<RewardCell>()->Show(reward, picked ? RewardCell::Ready : RewardCell::Waiting);
    spot->Find("rays")->SetActive(picked);
    if (!picked)
        cell->At<Image>("icon").SetLook(Look::Grey);
    cell->SetLocalScale(0.2f);
    ScaleTo(cell, picked ? 1.8f : 1.1f, 0.25f).SetEase(Ease::OutBack);
}

void TrailReward::Take(const std::vector<ItemReawrdInfo>& rewards, Vec3 from) {
    // The flag is set even if the step can no longer be paid here; the record then stays in the
    // store for HandOverPicked.
    if (std::exchange(m_taken, true) || !m_trail->CanStep())
        return;
    // Goes before the step is paid, or HandOverPicked would settle the same ball once more.
    Store::Delete(kPicked);
    auto besides = m_trail->Step();
    for (const ItemReawrdInfo& reward : rewards)
        Give(reward, from);
    for (const ItemReawrdInfo& reward : besides)
        Give(reward, from);
    Sounds::Play("gift_open");
}

void TrailReward::ClickLinqutBtn() {
    // Only a fixed gift is taken here, and its rewards are read before Take moves the trail on. A
    // picked ball skips this and is taken by ClickClose.
    if (m_picked < 0 && !Closing() && m_trail->CanStep())
        if (Rec<TrailStep> step = m_trail->Steps()[m_trail->NextStep()]; step->type == TrailStep::Fixed)
            Take(Trail::RewardsOf(*step), At<Object>("view/kuang").Position());
    ClickClose();
}

void TrailReward::ClickAgainBtn() {
    AdManager::playRewardAds([self = Ref<TrailReward>(this)] {
        // The video may end after the dialog is gone or its gift is taken; then there is nothing
        // left to improve.
        if (!self || self->m_taken)
            return;
        // Overwrites the stored ball with the best gift, so the video pays off even if no second
        // ball is picked.
        self->Win(self->m_best);
        self->m_bestIsSure = true;
        // Opens the guard in ClickQiu again; the step is still unpaid, so the same rewards are
        // dealt.
        self->m_picked = -1;
        self->At<Label>("view/desc").SetText(Texts::Of(self->m_trail->Speaks().pick));
        self->At<Object>("view/btns/linqubtn").SetActive(false);
        self->At<Object>("view/btns/againbtn").SetActive(false);
        self->ShowBalls();
    }, {});
}

void TrailReward::ClickFindBtn() {
    if (m_trail->IsWalkable())
        m_trail->Find();
    else
        UITipsManager::ShowUiTips(Texts::Of(Texts::finished));
    for (auto* dialog : Scene::FindAll<BaseDialog>())
        dialog->CickBtnCloseEvent();
}

// Whoever has picked a ball has paid for it, also when time has run out since; whoever only looked pays nothing.
void TrailReward::ClickClose() {
    if (Closing())
        return;
    const Object& balls = At<Object>("view/balls");
    // After a video without a second pick there is no ball to fly from, so the gift starts at the
    // middle of them all.
    if (m_picked >= 0 || m_bestIsSure)
        Take({m_reward}, m_picked >= 0 ? balls.ChildAt(m_picked)->Position() : balls.Position());
    // Finds no record after a successful Take, and otherwise settles what is left.
    CloseAction(HandOverPicked);
}
