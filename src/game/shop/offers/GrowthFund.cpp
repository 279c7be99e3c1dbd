// The growth fund: bought once, it brings stamina at six levels of the player.

#include <algorithm>
#include <limits>

#include "engine/core/Clock.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/core/Calendar.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/net/Purchases.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/PayButton.h"
#include "game/ui/RewardCell.h"
#include "game/ui/SideButtons.h"

// Sells a fund once and then pays out stamina for each of six levels. All its state is two numbers
// in the Store, the purchase and the count of steps taken, while the steps reached follow from the
// player's level. Steps below Taken are paid out, and those from Taken up to Reached are ready
// once the fund is bought. Purchase and payout send UPDATEGROWTHFUNDRED, on which the side button
// renews its red dot and may show the popup.
constexpr int kPopup = 31;
constexpr const char *kOffer = "growthFund", *kPrice = "order_event_pack2_3.99";
// The first has three states: missing until the offer has shown itself, 0 after that, and 1 when
// bought. The second counts steps, not stamina.
constexpr const char *kIsBought = "isBuyGrowthFund", *kTaken = "growthFundGetNum";

namespace {
struct Growth {
    int level, stamina;
};

class GrowthFund : public BaseDialog {
public:
    void InitUI() override;
    void ClickHeadBtn(int) { EventManager::dispatchEvent(EventType::CLICKOPENHEADEVENT, 0); }

private:
    void ShowStamina();
    void UpdateItems();
    void GetReward();
    RewardCell& CellOf(size_t step) const { return At<RewardCell>("view/steps/" + ToText(int(step) + 1) + "/cell"); }
};

class GrowthFundBtn : public Component {
public:
    void OnCreate() override { EventManager::addEventListener(EventType::UPDATEGROWTHFUNDRED, {this, &GrowthFundBtn::UpdateRedPoint}); }
    void UpdateView();
    void OpenGrowthFund() { TimedOffer::Found(Owner().Name()); }

private:
    void UpdateRedPoint(const EventData&);
};
}
COMPONENT(GrowthFund, BaseDialog, ClickHeadBtn);
COMPONENT(GrowthFundBtn, Component, UpdateView, OpenGrowthFund);

// The levels must rise, since Reached only counts the steps and GetReward pays them from the
// front.
static const Growth kSteps[] = {{4, 100}, {6, 150}, {8, 200}, {10, 250}, {12, 300}, {14, 350}};

static int Level() { return GameData::Instance().playInfo->playerLevel; }
static bool IsBought() { return Store::Int(kIsBought); }
static size_t Taken() { return size_t(Store::Int(kTaken)); }
// At level 9 the steps for 4, 6 and 8 are reached, which gives 3.
static size_t Reached() {
    return size_t(std::ranges::count_if(kSteps, [](const Growth& step) { return step.level <= Level(); }));
}
// For some days the server may try it with players of all levels. It still pays only for what they have reached.
static bool IsTried() {
    constexpr int kTrial = 94;
    return Calendar::Begun(kTrial, 3 * Clock::kDay) != 0;
}
// Players at levels 7 to 14 can buy it, or anyone during the trial. For a buyer it stays open at
// any level until all six steps are taken, so nothing paid for is shut away.
static bool IsOpen() {
    constexpr int kFirstLevel = 7, kLastToBuy = 14;
    const bool comes = Level() >= kFirstLevel && Level() <= kLastToBuy;
    return Taken() < std::size(kSteps) && (IsBought() || comes || IsTried());
}

// Who has paid for it twice, after a store that was silent, gets the second one at once.
static const bool s_goods = Purchases::AddOffer(kOffer, [](const std::string&) {
    // A second payment gives the sum of all steps, 1350 stamina, whatever the level, and leaves
    // the count of taken steps as it is.
    if (IsBought()) {
        int stamina = 0;
        for (const Growth& step : kSteps)
            stamina += step.stamina;
        return Sold::Give({{ItemIds::kStamina, stamina}});
    }
    Store::SetInt(kIsBought, 1);
    EventManager::dispatchEvent(EventType::UPDATEGROWTHFUNDRED);
});

static const bool s_opener = DialogManager::Add("OpenGrowthFund", {
    .layout = "GrowthFund", .again = DialogManager::Again::Nothing, .sound = "popup_tabs",
    .choose = [](const Value&) { return IsOpen() ? "GrowthFund" : ""; }});

// The fund has no closing time, so the largest number stands for open and zero for closed.
static const bool s_offer = TimedOffer::Add({
    .button = "growthFundBtn", .place = 27, .popup = kPopup, .until = [] { return IsOpen() ? std::numeric_limits<int64_t>::max() : 0; },
    .open = [] { return DialogManager::Call("OpenGrowthFund"); }});

static void ShowPopup() {
    if (!DialogManager::IsOpen("GrowthFund"))
        TimedOffer::Show(kPopup);
}

static const bool s_shows = Hooks::eachSecond.Add([] {
    static bool shown = false;
    // Keeps the last answer of IsOpen and renews the side buttons only when it has changed.
    if (std::exchange(shown, IsOpen()) != IsOpen())
        SideButtons::Update();
    if (Store::Has(kIsBought) || !IsOpen())
        return;
    // The zero marks the first showing as done, so that it doesn't come every second. IsBought
    // still reads it as not bought.
    Store::SetInt(kIsBought, 0);
    ShowPopup();
});

void GrowthFundBtn::UpdateView() { Owner().Find("redPoint")->SetActive(IsBought() && Taken() < Reached()); }

// It shows itself again at the levels with which most of it can be had at once.
void GrowthFundBtn::UpdateRedPoint(const EventData&) {
    UpdateView();
    size_t reached = Reached();
    // Four steps are reached at level 10 and five at level 12. The player must be at just that
    // level, so at 11 nothing is shown. At 10 the steps add up to 700 stamina, at 12 to 1000.
    if ((reached == 4 || reached == 5) && Level() == kSteps[reached - 1].level && Taken() < reached)
        ShowPopup();
}

void GrowthFund::InitUI() {
    At<PayButton>("view/buyBtn").Sell(kPrice, kOffer, [this] { UpdateItems(); });
    UpdateItems();
}

void GrowthFund::ShowStamina() {
    const PlayInfo& player = *GameData::Instance().playInfo;
    At<Label>("view/player/tili/num").SetText(ToText(player.tiLi) + "/" + ToText(player.GetLimitMaxTiLi()));
}

void GrowthFund::UpdateItems() {
    ShowStamina();
    constexpr int kAtLevel = 1347;
    for (size_t i = 0; i < std::size(kSteps); ++i) {
        RewardCell& cell = CellOf(i);
        bool reached = i < Reached();
        // The order of the questions matters: taken comes first, then locked, and only for reached
        // steps does the purchase decide. At level 8 with one step taken, a buyer sees step 0
        // taken, 1 and 2 ready and the rest locked; without the fund, 1 and 2 are waiting.
        cell.Show({ItemIds::kStamina, kSteps[i].stamina}, i < Taken() ? RewardCell::Taken : !reached ? RewardCell::Locked
                                                           : IsBought()  ? RewardCell::Ready : RewardCell::Waiting);
        cell.take = [this] { GetReward(); };
        // A reached step that is not paid for leads to the same payment as the buy button.
        cell.wait = [this] { At<PayButton>("view/buyBtn").ClickPay(); };
        At<Label>("view/steps/" + ToText(int(i) + 1) + "/level")
            .SetText(Replace(Texts::Of(kAtLevel), "|level|", ToText(kSteps[i].level)));
    }
    At<Object>("view/buyBtn").SetActive(!IsBought());
    At<Object>("view/buyover").SetActive(IsBought());
}

// One tap takes all that the player has grown up to.
void GrowthFund::GetReward() {
    for (size_t step = Taken(); step < Reached(); ++step) {
        // Each step is stored as taken before its stamina is given, so it can't be paid twice.
        // With Taken at 1 and Reached at 3, this gives 150 and then 200.
        Store::SetInt(kTaken, int(step) + 1);
        Give({ItemIds::kStamina, kSteps[step].stamina}, CellOf(step).Owner().Position());
    }
    EventManager::dispatchEvent(EventType::UPDATEGROWTHFUNDRED);
    // After the sixth step IsOpen turns false, and the side buttons have to follow.
    SideButtons::Update();
    UpdateItems();
}
