/*
 * Shows what the next step of the trail gives and hands it over for tickets. A fixed step is
 * claimed directly; otherwise one of three balls is picked, which only reveals the gift and keeps
 * it in m_reward. ClickClose passes the gift to Take, where the step is paid, so closing after a
 * pick accepts it too. Until then a video can bring the balls back for another pick. m_picked is
 * negative while no ball is chosen, and m_taken lets only one handing over through.
 */
#include "game/lucky/IsolaActReward.h"

#include <algorithm>
#include <array>

#include "engine/anim/Tween.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommonUtils.h"
#include "game/lucky/IsolaActEvent.h"
#include "game/net/AdManager.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"

COMPONENT(IsolaActReward, BaseDialog, ClickQiu, ClickLinqutBtn, ClickAgainBtn, ClickFindBtn, ClickClose);

static IsolaActEvent& Lucky() { return IsolaActEvent::Instance(); }

// Throws on a finished trail, where no step is next, so callers have to rule that out first.
static const IsolaActRewardInfo& Next() { return *Lucky().Steps().at(Lucky().NextStep()); }

void IsolaActReward::InitUI() {
    constexpr int kBalls = 985, kPick = 987, kBestHides = 986, kYours = 991;
    if (!Lucky().HasRun() || Lucky().IsTrailDone())
        return CloseAction();
    bool fixed = Next().type == IsolaActRewardInfo::Fixed, can = Lucky().CanStep();
    auto rewards = IsolaActEvent::RewardsOf(Next());
    TextAt("view/caitiao/title")->SetText(CommonUtils::SetLanguageText(fixed ? 984 : kBalls));
    TextAt("view/desc")->SetText(CommonUtils::SetLanguageText(fixed ? kYours : can ? kPick : kBestHides));
    // Who can't pay yet sees just the best gift that the balls hide, which is the first of the
    // list.
    if (!fixed && !can)
        rewards.resize(1);
    At<Object>("view/kuang").SetActive(fixed || !can);
    At<Object>("view/balls").SetActive(!fixed && can);
    if (fixed || !can)
        Rewards::Show(&At<Object>("view/kuang"), rewards, 0.35f);
    else
        ShowBalls();
    std::string price = ToText(IsolaActEvent::PriceOf(Next()));
    At<Object>("view/btns/linqubtn").SetActive(fixed && can);
    TextAt("view/btns/linqubtn/num")->SetText("x" + price);
    At<Object>("view/btns/againbtn").SetActive(false);
    At<Object>("view/btns/gobtn").SetActive(!can);
    At<Object>("view/need").SetActive(!can);
    TextAt("view/need/num")->SetText(ToText(Lucky().run->changeItemNum) + "/" + price);
}

void IsolaActReward::ShowBalls() {
    Object& balls = At<Object>("view/balls");
    for (int i = 0; i < balls.ChildCount(); ++i) {
        balls.ChildAt(i)->Find("cell")->SetActive(false);
        Object* ball = balls.ChildAt(i)->Find("ball");
        ball->SetActive(true);
        // After a first round the balls are still shrunk by Reveal. They get their full size back
        // before the pulse starts, which then runs until Reveal ends it.
        ball->SetLocalScale(1);
        ScaleTo(ball, 1.08f, 0.5f).SetLoops(-1, Loop::BackAndForth);
    }
}

// The very first ball that a player ever picks hides the best gift, and so does one that a video has paid for.
void IsolaActReward::ClickQiu(int ball) {
    constexpr int kFound = 989;
    constexpr const char* kPickedOnce = "isIsolaActGuid";
    // One pick for each round: m_picked stays set until a video resets it.
    if (m_picked >= 0 || Closing() || !Lucky().CanStep())
        return;
    bool first = Store::Int(kPickedOnce) != 2;
    Store::SetInt(kPickedOnce, 2);
    // The gift behind each place, as an index into the rewards, where 0 is the best. The loop
    // shuffles it from the back.
    std::array<int, 3> deal{0, 1, 2};
    for (size_t i = deal.size() - 1; i > 0; --i)
        std::swap(deal[i], deal[size_t(Random::Range(0, int(i) + 1))]);
    if (m_bestIsSure || first)
        std::swap(*std::ranges::find(deal, 0), deal[size_t(ball)]);
    auto rewards = IsolaActEvent::RewardsOf(Next());
    m_picked = ball;
    // Only remembered here. No ticket is spent before Take.
    m_reward = rewards.at(size_t(deal[size_t(ball)]));
    bool best = deal[size_t(ball)] == 0;
    Sounds::Play(best ? "xiaoyouxi_win1" : "open_gift_box");
    for (int i = 0; i < int(deal.size()); ++i)
        Start(Reveal(i, rewards[size_t(deal[size_t(i)])], i == ball));
    if (best)
        TextAt("view/desc")->SetText(CommonUtils::SetLanguageText(kFound));
    At<Object>("view/btns/linqubtn").SetActive(true);
    // Another try is offered only where something better was left.
    At<Object>("view/btns/againbtn").SetActive(!best);
}

// The reward is taken by value: this goes on after ClickQiu has returned and its list is gone.
Task IsolaActReward::Reveal(int place, ItemReawrdInfo reward, bool picked) {
    Object* spot = At<Object>("view/balls").ChildAt(place);
    Object *ball = spot->Find("ball"), *cell = spot->Find("cell");
    // The picked ball opens first, the others half a second later.
    if (!picked)
        co_await Seconds(0.5f);
    // The endless pulse would go on changing the scale against the shrinking.
    Tweens::Kill(ball);
    ScaleTo(ball, 0.2f, 0.2f);
    co_await Seconds(0.2f);
    ball->SetActive(false);
    cell->SetActive(true);
    cell->Get<RewardCell>()->Show(reward, picked ? RewardCell::Ready : RewardCell::Waiting);
    cell->SetLocalScale(0.2f);
    ScaleTo(cell, picked ? 1.15f : 0.85f, 0.25f).SetEase(Ease::OutBack);
}

void IsolaActReward::Take(const std::vector<ItemReawrdInfo>& rewards, Vec3 from) {
    if (std::exchange(m_taken, true) || !Lucky().CanStep())
        return;
    // This moves the trail on, so Next() means another step afterwards. The rewards had to be read
    // before, as the callers do.
    Lucky().Step();
    for (const ItemReawrdInfo& reward : rewards)
        Give(reward, from);
    Sounds::Play("gift_open");
}

void IsolaActReward::ClickLinqutBtn() { ClickClose(); }

void IsolaActReward::ClickAgainBtn() {
    constexpr int kPick = 987;
    // The dialog may be gone, or the first gift taken, by the time the video ends. Until it has
    // paid, the first pick still stands, and closing gives that gift.
    AdManager::playRewardAds([self = Ref<IsolaActReward>(this)] {
        if (!self || self->m_taken)
            return;
        self->m_bestIsSure = true;
        // ClickQiu accepts a ball again, and its next pick replaces m_reward.
        self->m_picked = -1;
        self->TextAt("view/desc")->SetText(CommonUtils::SetLanguageText(kPick));
        self->At<Object>("view/btns/linqubtn").SetActive(false);
        self->At<Object>("view/btns/againbtn").SetActive(false);
        self->ShowBalls();
    }, {});
}

void IsolaActReward::ClickFindBtn() {
    if (Lucky().IsOpen())
        Lucky().FindIdol();
    // The trail's dialog would still cover the map with the idol, so it is closed as well. This
    // doesn't pass through Take, and costs nothing.
    if (Object* dialog = Scene::Find("IsolaActDlg"))
        dialog->Send("CickBtnCloseEvent");
    CloseAction();
}

void IsolaActReward::ClickClose() {
    if (Closing())
        return;
    // A picked ball comes first. Without one, the visible claim button means a fixed step that can
    // be paid. In all other cases, such as balls that nobody has picked, the dialog just closes
    // and no ticket is spent.
    if (m_picked >= 0)
        Take({m_reward}, At<Object>("view/balls").ChildAt(m_picked)->Position());
    else if (Lucky().HasRun() && At<Object>("view/btns/linqubtn").Active())
        Take(IsolaActEvent::RewardsOf(Next()), At<Object>("view/kuang").Position());
    CloseAction();
}
