/*
 * The juice bar's dialog, the figure that stands for it on the map, and two small dialogs about
 * the special reward. In ClickAct a drink is made and paid for in the run first; Mix and
 * OrderComplete then show it, and until the card has shrunk m_mixes keeps Refresh from revealing
 * the new state. Gifts of the track are collected by TakeGifts, started from Refresh. The figure
 * watches for the moment when a guest can be served again, and celebrates new ingredients once a
 * drink in the making is finished.
 */
#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/FillRow.h"
#include "game/board/GameMapInfoManager.h"
#include "game/calendar/EventFigure.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/Host.h"
#include "game/calendar/ShownLater.h"
#include "game/calendar/TrackDlg.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/drinks/MakeDrinkEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/player/avatars/HeadModel.h"
#include "game/story/Stories.h"
#include "game/ui/ActButton.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/Rewards.h"
#include "game/ui/UITipsManager.h"

static MakeDrinkEvent& Bar() { return MakeDrinkEvent::Instance(); }

static const bool s_opener = DialogManager::Add("ClickOpenMakeDrinkDlg", {
    .layout = "MakeDrinkDlg", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

namespace {
// The guests with their wishes, what there is to make them of, and the gifts.
class MakeDrinkDlg : public TrackDlg {
public:
    void InitUI() override;
    void OnDestroy() override;
    void ClickOrderItem(int guest);
    void ClickIngredient(int place);
    void ClickAct();
    void ClickJumpAniBtn();
    void ClickSpecialReward();
    bool Mixes() const { return m_mixes; }

protected:
    void Refresh() override;

private:
    void ShowIngredients();
    void ShowGuest(int guest);
    void ShowChosen();
    Task Mix(int guest, Rec<MakeDrinkTaskInfo> order, std::vector<ItemReawrdInfo> pay);
    void OrderComplete(int guest, const MakeDrinkTaskInfo& order, const std::vector<ItemReawrdInfo>& pay);
    Task TakeGifts();

    Ref<ActButton> m_act = Child("view/act");
    ShownLater& m_later = Owner().Add<ShownLater>();
    // Index into the run's drinklist; -1 until the first Refresh chooses a guest.
    int curOrder = -1;
    // m_mixes lasts from the payment until the served card has shrunk, m_takes while a TakeGifts
    // is on its way, and m_praises marks a story that OnDestroy has to play.
    bool m_mixes = false, m_takes = false, m_praises = false;
};

// The one who keeps the bar, on the map
class MakeDrinkNpc : public EventFigure {
public:
    void OnCreate() override {
        EventFigure::OnCreate();
        EventManager::addEventListener(EventType::ADDDRINKNEWKUANGEVENT, {this, &MakeDrinkNpc::OnAddNewKuang});
    }
    void OnDestroy() override {
        // Must name the same object and method as in OnCreate, or the event would still reach a
        // figure that is gone.
        EventManager::removeEventListener(EventType::ADDDRINKNEWKUANGEVENT, {this, &MakeDrinkNpc::OnAddNewKuang});
    }
    void ClickTips() override;

protected:
    void Refresh() override;

private:
    void OnAddNewKuang(const EventData& step) { Start(Celebrate(step.data.To<int>())); }
    Task Celebrate(int step);

    // Starts as false, so a drink that is ready when the figure appears doesn't open the dialog;
    // only a change from nobody to somebody does.
    bool m_served = false;  // it has seen a time when nobody could be served
};

// What whoever has baked the grand cake is given
class DrinkSpecial : public BaseDialog {
public:
    void InitUI() override { At<Image>("view/head").SetPicture("UIIcon/" + HeadModel::Instance().GetCurrentIcon()); }
    void ClickGetBtn();
};

// What cakes lead to
class MakeDrinkTips : public BaseDialog {
public:
    void InitUI() override { Rewards::Show(Owner().Find("view/row"), MakeDrinkEvent::SpecialReward(), 0.35f); }
};
}
COMPONENT(MakeDrinkDlg, TrackDlg, ClickOrderItem, ClickIngredient, ClickAct, ClickJumpAniBtn, ClickSpecialReward);
COMPONENT(MakeDrinkNpc, EventFigure);
COMPONENT(DrinkSpecial, BaseDialog, ClickGetBtn);
COMPONENT(MakeDrinkTips, BaseDialog);

void MakeDrinkDlg::InitUI() {
    if (Bar().HasRun())
        At<Object>("view/jump/gou").SetActive(Bar().run->isJumpAni);
    TrackDlg::InitUI();
    // Asked again after the second has passed, because the player may have taken the reward from
    // the dialog itself by then.
    if (Bar().IsOpen() && Bar().CanGetSpecialReward())
        After(&Owner(), 1, [] {
            if (Bar().CanGetSpecialReward())
                DialogManager::Open("DrinkSpecial");
        });
}

void MakeDrinkDlg::Refresh() {
    // During a mix the run is already ahead of the screen. OrderComplete clears the flag and calls
    // this again when the card is out of sight.
    if (!Bar().HasRun() || m_mixes)
        return;
    TrackDlg::Refresh();
    ShowIngredients();
    for (int guest = 0; guest < 3; ++guest)
        ShowGuest(guest);
    auto& guests = Bar().run->drinklist;
    // The player's choice stands as long as that guest can be served, or nobody can. If guest 0
    // lacks something and guest 2 is the one ready, the choice goes to 2; at the very start with
    // nobody ready it is 0. Testing for -1 first keeps it from being used as an index.
    if (curOrder < 0 || (Bar().Ready() && !Bar().GetYuanliaoIsEnough(*guests.at(size_t(curOrder)))))
        curOrder = Bar().Ready() ? int(std::ranges::find(guests, Bar().Ready()) - guests.begin()) : 0;
    ShowChosen();
    Object& grand = At<Object>("view/specialRew");
    grand.Find("light")->SetActive(Bar().CanGetSpecialReward());
    grand.Find("gou")->SetActive(Bar().run->isGetSpecialReward);
    // Refresh may run again during the delay in TakeGifts; the flag lets only one of them start.
    if (Bar().HasReward() && !std::exchange(m_takes, true))
        Start(TakeGifts());
}

constexpr int kPraise = 3650, kLemons = 3660, kBlueberries = 3670;  // stories
// Once the event is closed, its stories count as past, whether they were played or not.
static const bool s_past = Stories::isPast.Add([](int story) {
    return (story == kPraise || story == kLemons || story == kBlueberries) && !Bar().IsOpen();
});

// Gifts come by themselves, as soon as the player can see it.
Task MakeDrinkDlg::TakeGifts() {
    constexpr size_t kAll = 9;  // those that come once
    co_await Seconds(0.8f);
    if (!Bar().HasRun())
        co_return;
    // A reference, so its size after ClickGetReward includes the gifts just taken.
    auto& taken = Bar().run->getRewardList;
    size_t before = taken.size();
    ClickGetReward();
    // Cleared only after the taking, so a Refresh that this sets off can't start a second round.
    m_takes = false;
    // True only on the step across nine, as from 8 to 9. Gifts taken after that don't bring the
    // praise again.
    if (before < kAll && taken.size() >= kAll) {
        m_praises = true;
        Stories::Await(kPraise);
    }
}

void MakeDrinkDlg::OnDestroy() {
    // Cakes are dropped on the map when the dialog goes. Those still in cakeDropList afterwards
    // are offered by the figure, whose tap tries again.
    Bar().DropCakes();
    if (m_praises)
        Stories::Play(kPraise);
}

void MakeDrinkDlg::ShowIngredients() {
    constexpr int kMost = 99;
    FillRow(At<Object>("view/bar/yuanliao"), Bar().Ingredients(), [](Object& slot, const std::string& id, int place) {
        // Ingredients open in the order of the row: with three in the run, places 0 to 2 show
        // their picture and number, and the rest a lock.
        bool open = place < int(Bar().run->yuanliao.size());
        int num = Bar().GetYuanliaoNum(id);
        slot.At<Image>("img").SetPicture(ItemRows::IconOf(id));
        slot.Find("img")->SetActive(open);
        slot.Find("lock")->SetActive(!open);
        slot.At<Label>("num").SetText(!open ? "" : num > kMost ? ToText(kMost) + "+" : ToText(num));
    });
}

void MakeDrinkDlg::ShowGuest(int guest) {
    Object* card = At<Object>("view/orders").ChildAt(guest);
    bool open = guest < int(Bar().run->drinklist.size());
    // The run may have fewer guests than there are cards; the others stay locked, and nothing of
    // an order is read for them.
    card->Find("order")->SetActive(open);
    card->Find("lock")->SetActive(!open);
    if (!open)
        return;
    const MakeDrinkTaskInfo& order = *Bar().run->drinklist[size_t(guest)];
    card->At<Image>("order/role").SetPicture(order.orderHead);
    card->At<Image>("order/food").SetPicture(order.orderIcon);
    FillRow(*card->Find("order/cont"), MakeDrinkEvent::Needs(order), [](Object& cell, const ItemReawrdInfo& need) {
        int held = Bar().GetYuanliaoNum(ToText(need.itemId));
        cell.At<Image>("icon").SetPicture(ItemRows::IconOf(ToText(need.itemId)));
        // What is held is capped at the need, so seven of three reads 3/3.
        cell.At<Label>("num").SetText(ToText(std::min(held, need.itemNum)) + "/" + ToText(need.itemNum));
        cell.Find("check")->SetActive(held >= need.itemNum);
    });
    auto pay = GiftTrack::ParseRewards(order.rewardItem).at(0);
    card->At<Label>("order/reward/jf").SetText("+" + ToText(order.rewardJf));
    card->At<Image>("order/reward/icon").SetPicture(ItemRows::IconOf(ToText(pay.itemId)));
    card->At<Label>("order/reward/num").SetText("x" + ToText(pay.itemNum));
}

// The first drink costs nothing.
void MakeDrinkDlg::ShowChosen() {
    constexpr int kMake = 130;
    Object& cards = At<Object>("view/orders");
    for (int guest = 0; guest < cards.ChildCount(); ++guest) {
        cards.ChildAt(guest)->Find("chosedi")->SetActive(guest == curOrder);
        cards.ChildAt(guest)->SetLocalScale(guest == curOrder ? 1.06f : 1);
    }
    // While a drink is mixed only the highlight moves to another card. The button stays switched
    // off, so no second drink can be started.
    if (m_mixes)
        return;
    bool ready = Bar().IsOpen() && Bar().GetYuanliaoIsEnough(*Bar().run->drinklist.at(size_t(curOrder)));
    m_act->Owner().SetActive(Bar().IsOpen());
    m_act->Owner().Get<Button>()->SetInteractive(true);
    // isFree reads the other way round from its name: while it is false the drink is offered as
    // free, and once it is true the usual words appear.
    m_act->Show(!ready ? Texts::find : Bar().run->isFree ? kMake : Texts::free, Bar().run->drinklist.at(size_t(curOrder))->orderIcon, ready);
}

constexpr int kEarnMore = 759;

void MakeDrinkDlg::ClickIngredient(int place) {
    // Only locked places answer a tap, with the hint how to open them.
    if (Bar().HasRun() && place >= int(Bar().run->yuanliao.size()))
        UITipsManager::ShowUiTips(Texts::Of(kEarnMore), Tone::Locked);
}

void MakeDrinkDlg::ClickOrderItem(int guest) {
    if (!Bar().HasRun())
        return;
    // A locked card shakes its lock and leaves curOrder alone, which must stay a valid index for
    // ShowChosen and ClickAct.
    if (guest >= int(Bar().run->drinklist.size())) {
        auto lock = At<Object>("view/orders").ChildAt(guest)->Find("lock/icon");
        Sequence::On(lock).Append(RotateTo(lock, -10, 0.1f)).Append(RotateTo(lock, 10, 0.2f)).Append(RotateTo(lock, -10, 0.2f))
            .Append(RotateTo(lock, 0, 0.1f));
        return UITipsManager::ShowUiTips(Texts::Of(kEarnMore), Tone::Locked);
    }
    Sounds::Play("object_tap");
    curOrder = guest;
    ShowChosen();
}

// Who can't be served is led to where the ingredients come from. Whoever is served has paid before one sees it; the next guest can be
// chosen meanwhile.
void MakeDrinkDlg::ClickAct() {
    if (Closing() || !Bar().IsOpen())
        return;
    // A record of its own, not a reference into the list: Make brings the next guest to this
    // place, while the animation still needs the one being served.
    const auto order = Bar().run->drinklist.at(size_t(curOrder));
    if (!Bar().GetYuanliaoIsEnough(*order)) {
        Bar().FindMissing(*order);
        return CloseAction();
    }
    // Has to be set before Make, so that a Refresh caused by the change doesn't show the next
    // guest too early.
    m_mixes = true;
    const auto pay = Bar().Make(size_t(curOrder));
    // Granted before any animation, so closing the dialog halfway loses nothing. m_later takes
    // note of the same pay, and OrderComplete lets it fly from the card.
    Rewards::Grant(pay);
    m_later.Keep(pay);
    m_act->Owner().Get<Button>()->SetInteractive(false);
    // Without the animation the same ending follows at once; it is OrderComplete that clears
    // m_mixes either way.
    if (Bar().run->isJumpAni)
        OrderComplete(curOrder, *order, pay);
    else
        Start(Mix(curOrder, order, pay));
}

// Its ingredients jump into the glass, which is shaken, and out comes the drink.
Task MakeDrinkDlg::Mix(int guest, Rec<MakeDrinkTaskInfo> order, std::vector<ItemReawrdInfo> pay) {
    constexpr int kMost = 5;
    constexpr float kApart = 0.1f, kJump = 0.6f;
    Object *glass = &At<Object>("view/bar/glass"), *drink = &At<Object>("view/bar/drink");
    const auto& ids = Bar().Ingredients();
    int last = 0;
    for (const auto& need : MakeDrinkEvent::Needs(*order)) {
        // The slots were filled in the order of Ingredients(), so the position of an id in that
        // list is also its child in the row.
        Object* slot = At<Object>("view/bar/yuanliao").ChildAt(int(std::ranges::find(ids, ToText(need.itemId)) - ids.begin()));
        // However much is needed, five pieces at most fly for one ingredient. Each ingredient
        // counts its delay from 0, so they all jump side by side.
        for (int i = 0; i < std::min(kMost, need.itemNum); ++i) {
            Object* piece = FlyingReward::Create(ToText(need.itemId), 0, &At<Object>("view"), slot->Position());
            // The path goes through a point 1.2 above the middle, slowing down towards it and
            // speeding up after it, which looks like a leap.
            Vec3 end = glass->Position(), middle = (piece->Position() + end) * 0.5f + Vec3(0, 1.2f);
            Sequence::On(piece).Wait(kApart * float(i)).Append(MoveTo(piece, middle, kJump / 2).SetEase(Ease::OutSine))
                .Append(MoveTo(piece, end, kJump / 2).SetEase(Ease::InSine)).OnEnd([piece] { piece->Destroy(); });
            last = std::max(last, i);
        }
    }
    Sounds::Play("drop_object");
    // Waits for the latest piece. With needs of 3 and 8, three and five pieces fly, last is 4, and
    // the wait is 0.6 + 0.4 = 1 second.
    co_await Seconds(kJump + kApart * float(last));
    At<Host>("view/keeper/host").React(Host::Joy);
    // One swing takes 0.32 seconds and four take 1.28, which the wait of 1.3 just covers.
    Sequence::On(glass).Append(RotateTo(glass, 14, 0.08f)).Append(RotateTo(glass, -14, 0.16f)).Append(RotateTo(glass, 0, 0.08f))
        .SetLoops(4);
    co_await Seconds(1.3f);
    auto food = At<Object>("view/orders").ChildAt(guest)->Find("order/food");
    drink->Get<Image>()->SetPicture(order->orderIcon);
    drink->SetActive(true);
    drink->SetLocalPosition(glass->LocalPosition());
    drink->SetLocalScale(0);
    ScaleTo(drink, 1, 0.3f).SetEase(Ease::OutBack);
    co_await Seconds(0.8f);
    Sequence::On(drink).Append(MoveTo(drink, food->Position(), 0.4f).SetEase(Ease::InOutSine)).Join(ScaleTo(drink, 0.35f, 0.4f));
    co_await Seconds(0.4f);
    drink->SetActive(false);
    // The guest handed over at the start, not curOrder, since the player may have chosen another
    // card meanwhile.
    OrderComplete(guest, *order, pay);
}

// The guest drinks and leaves, and the next one takes the place.
void MakeDrinkDlg::OrderComplete(int guest, const MakeDrinkTaskInfo& order, const std::vector<ItemReawrdInfo>& pay) {
    constexpr float kLeaves = 0.3f;
    Object* card = At<Object>("view/orders").ChildAt(guest);
    Vec3 from = card->Find("order/reward")->Position();
    FlyingReward::FlyGoldItem("drinkIcon", from, order.rewardJf);
    m_later.Fly(pay, from);
    Sounds::Play("gnome_build");
    PunchScale(card->Find("order/food"), 0.3f, 0.3f);
    // The card is refilled while it is shrunk to nothing, so the change of guests isn't seen. The
    // flag must be cleared first, or Refresh would return at once.
    Sequence::On(card).Wait(0.35f).Append(ScaleTo(card, 0, kLeaves).SetEase(Ease::InBack)).OnEnd([=, this] {
        m_mixes = false;
        Refresh();
        // Refresh has just given the card its normal size through ShowChosen, so it is set back to
        // 0 before it grows.
        card->SetLocalScale(0);
        ScaleTo(card, 1, kLeaves).SetEase(Ease::OutBack).OnEnd([this] {
            // The card has grown to 1; this brings back the larger size if it is the chosen one.
            if (Bar().HasRun())
                ShowChosen();
        });
    });
}

void MakeDrinkDlg::ClickJumpAniBtn() {
    if (!Bar().HasRun())
        return;
    Sounds::Play("object_tap");
    // Read when a drink is started, so one that is already being mixed plays to its end.
    Bar().run->isJumpAni = !Bar().run->isJumpAni;
    Bar().run.Save();
    At<Object>("view/jump/gou").SetActive(Bar().run->isJumpAni);
}

void DrinkSpecial::ClickGetBtn() {
    if (Closing() || !Bar().CanGetSpecialReward())
        return;
    // Claimed before it is handed out, so a second tap finds nothing to take.
    Bar().GetSpecialReward();
    for (const ItemReawrdInfo& reward : MakeDrinkEvent::SpecialReward())
        Give(reward, At<Object>("view/head").Position());
    CloseAction();
}

void MakeDrinkDlg::ClickSpecialReward() {
    // The same reward as in DrinkSpecial, for those who tap the cake itself; before it is earned,
    // or once it is taken, the tap only explains it.
    if (!Bar().CanGetSpecialReward()) {
        DialogManager::Open("DrinkItemTips");
        return;
    }
    Bar().GetSpecialReward();
    for (const ItemReawrdInfo& reward : MakeDrinkEvent::SpecialReward())
        Give(reward, At<Object>("view/specialRew").Position());
}

// On the map

// It shows cakes that found no room, or a drink that can be made. The dialog comes by itself when somebody can be served
// again.
void MakeDrinkNpc::Refresh() {
    constexpr const char* kCake = "10651";
    // Cakes come before a drink, both in the picture and in what a tap does.
    bool cakes = !Bar().run->cakeDropList.empty();
    Rec<MakeDrinkTaskInfo> ready = Bar().Ready();
    Owner().Find("tips")->SetActive(cakes || ready);
    if (cakes || ready)
        At<Image>("tips/icon").SetPicture(cakes ? ItemRows::IconOf(kCake) : ready->orderIcon);
    // The bubble turns reddish when cakes wait and the map has no free cell for them, so a tap
    // would not help yet.
    bool full = cakes && !ItemCreateManager::Instance()->Map().hasIdleTile();
    At<Image>("tips").SetTint(full ? Color::Hex("#FF9D8A") : Color());
    // The exchange stores the new state and yields the old one: the dialog comes when nobody could
    // be served before and somebody can now, unless it is open already.
    if (bool served = !ready; std::exchange(m_served, served) && !served && !DialogManager::IsOpen("MakeDrinkDlg"))
        Bar().ShowNow();
}

void MakeDrinkNpc::ClickTips() {
    // As long as cakes are waiting a tap tries to place them; only without any does it lead to the
    // bar.
    if (Bar().HasRun() && !Bar().run->cakeDropList.empty())
        Bar().DropCakes();
    else
        Bar().Visit();
}

Task MakeDrinkNpc::Celebrate(int step) {
    constexpr int kCheers = 761;
    // Steps 100 and 300 have a story of their own; for any other the number is 0.
    const int story = step == 100 ? kLemons : step == 300 ? kBlueberries : 0;
    Stories::Await(story);
    // The step may be reached by the very drink that is being shown, so the dialog is closed only
    // after that has ended.
    co_await Until([] { return !Scene::Find<MakeDrinkDlg>() || !Scene::Find<MakeDrinkDlg>()->Mixes(); });
    co_await Seconds(1.5f);
    if (auto dialog = Scene::Find<MakeDrinkDlg>())
        dialog->CloseAction();
    EventItems::ShowPlace(Owner().Position());
    co_await Seconds(0.6f);
    Hooks::showTip(kCheers);
    Rejoice();
    EventItems::ShowEffect("yanhua", Owner().Position() + Vec3(0, 2));
    Sounds::Play("firework");
    co_await Seconds(1.6f);
    // The event may have closed during these waits. The story announced above is then dropped
    // instead of played, so it doesn't stay awaited.
    if (!Bar().IsOpen()) {
        Stories::Drop(story);
        co_return;
    }
    Bar().FindStand(false);
    Stories::Play(story);
}
