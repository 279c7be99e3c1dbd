/*
 * Runs the swap market, where coins earned with videos buy goods, and the button that leads there.
 * FreeExchangeModel keeps the offers, the coins and the time of the next video; the dialog asks it
 * to buy or to pay out and then redraws what has changed. InitUI freshens the list before anything
 * is drawn, and runs again when the countdown of the list ends. The counter shows the model's
 * coins less those still flying, so each flight has to count its coins down again.
 */
#include "game/shop/goods/freeExchange.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/rows/ItemRows.h"
#include "game/net/AdManager.h"
#include "game/net/Platfrom.h"
#include "game/ui/Countdown.h"
#include "game/ui/SideButtons.h"

namespace {
class WatchAdBtn : public Component {
public:
    // Looked at each second, since a video may become ready while the player does nothing.
    void OnShow() override {
        Hooks::eachSecond.Add(this, [this] { UpdateView(); });
    }
    void UpdateView() { Owner().Find("redPoint")->SetActive(FreeExchangeModel::Instance().CanWatch()); }
    void Click() { DialogManager::Call("OpenFreeExchange"); }
};
}
COMPONENT(WatchAdBtn, Component, UpdateView, Click);
COMPONENT(freeExchange, BaseDialog, ClickWatchAdBtn);

static const bool s_opener = DialogManager::Add("OpenFreeExchange", {
    .layout = "freeExchange", .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});

static const bool s_button = SideButtons::Add({"btns", 6, "watchAd", [] {
    constexpr const char* kSwitch = "isOpenFreeExchange";
    // A store without the switch counts as on; any stored number but 1 hides the button.
    bool on = !Store::Has(kSwitch) || Store::Int(kSwitch) == 1;
    return on && !Platfrom::Instance().IsChinese && GameData::Instance().playInfo->playerLevel >= 6;
}});

static FreeExchangeModel& Market() { return FreeExchangeModel::Instance(); }

// Has to stand being called again on an open dialog: the countdown in putItem does so when the
// period is over.
void freeExchange::InitUI() {
    Market().FreshList();
    putItem();
    isCanWatchAd();
    setAdCointext();
}

void freeExchange::putItem() {
    auto list = Owner().Find("view/list");
    // The first child is the pattern of the cells and stays; the copies of the last list go. The
    // loop ends only because a destroyed child no longer counts.
    while (list->ChildCount() > 1)
        list->ChildAt(1)->Destroy();
    for (const auto& offer : Market().m_freeStateInfo->m_freeExchangeList) {
        Object* cell = list->ChildAt(0)->Copy(list);
        cell->SetActive(true);
        // Each cell keeps its own offer and object by value, as the loop's variables are gone when
        // it is tapped.
        cell->At<Button>("btn").clicked.Listen(this, [=, this] { ClickChangeBtn(offer, cell); });
        cell->At<Button>("about").clicked.Listen(this, [=, this] { ClickDescPage(ItemRows::GetItemInfoById(ToText(offer->itemID)), cell); });
        updataImage(*cell, *offer);
    }
    At<Countdown>("view/time").Until(Market().m_freeStateInfo->changeTime + FreeExchangeModel::kPeriod, [this] { InitUI(); });
}

// Used for a new cell and again after a purchase, so it sets both states in full: a sold offer is
// pale, has no button and shows its "over" mark.
void freeExchange::updataImage(Object& cell, const FreeExchangeInfo& offer) {
    Image& icon = cell.At<Image>("icon");
    icon.SetPicture(ItemRows::IconOf(ToText(offer.itemID)));
    icon.SetLook(offer.isBuy ? Look::SeeThrough : Look::Normal);
    cell.At<Label>("num").SetText("x" + ToText(offer.itemNum));
    cell.At<Label>("btn/row/text").SetText(ToText(offer.needHuobi));
    cell.Find("btn")->SetActive(!offer.isBuy);
    cell.Find("over")->SetActive(offer.isBuy);
}

// Some may be spent before they have arrived.
void freeExchange::setAdCointext() {
    // With 12 coins of which 5 are flying it shows 7. If 9 of the 12 are spent meanwhile, 3 - 5
    // would be -2, and it shows 0.
    At<Label>("view/adCoin/text").SetText(ToText(std::max(0, Market().m_freeStateInfo->coinNum - m_flying)));
}

void freeExchange::isCanWatchAd() {
    bool ready = Market().CanWatch();
    At<Button>("view/adBtn").SetInteractive(ready);
    Owner().Find("view/adTime")->SetActive(!ready);
    // When the wait is over it asks the model again, which turns the button on and hides the
    // countdown.
    if (!ready)
        At<Countdown>("view/adTime").Until(Market().NextVideo(), [this] { isCanWatchAd(); });
}

void freeExchange::scaleFn(Object* target) {
    // Coins land faster than a punch lasts. Without the stop and the reset, the next punch would
    // start from a size in between, and the target might not get back to its own.
    Tweens::Kill(target);
    target->SetLocalScale(1);
    PunchScale(target, 0.12f, 0.6f);
}

// Who has too few coins sees where there are more.
void freeExchange::ClickChangeBtn(const Rec<FreeExchangeInfo>& offer, Object* cell) {
    if (Closing() || offer->isBuy)
        return;
    if (!Market().Buy(*offer)) {
        Sounds::Play("gold_shortage");
        // The video button if one can be watched now, otherwise the counter of coins.
        return scaleFn(Owner().Find(Market().CanWatch() ? "view/adBtn" : "view/adCoin"));
    }
    Sounds::Play("buy_market");
    FlyItemToUIShip(cell->Find("icon"), ToText(offer->itemID), offer->itemNum);
    updataImage(*cell, *offer);
    setAdCointext();
}

// A video that was seen to its end pays also when the market has closed.
void freeExchange::ClickWatchAdBtn() {
    if (Closing() || !Market().CanWatch())
        return;
    // The dialog may be gone when the video ends, so the callback holds a Ref and pays through the
    // model before it looks whether there is still something to draw.
    AdManager::playRewardAds([self = Ref<freeExchange>(this)] {
        Market().Watched();
        AdManager::GameBuryingPoint("956");
        Sounds::Play("get_duihuanhuobi");
        SideButtons::Update();
        if (!self)
            return;
        self->isCanWatchAd();
        self->FlyGoldAni();
    }, {});
}

// They scatter below the button, and the counter rises with each that arrives.
void freeExchange::FlyGoldAni() {
    constexpr float kScatters = 0.25f, kFlight = 0.5f, kBetween = 0.07f;
    const Object& purse = At<Object>("view/adCoin/coin");
    // All are taken off the counter at once, before the first one flies; each that lands gives one
    // back.
    m_flying += FreeExchangeModel::kCoinsEach;
    for (int i = 0; i < FreeExchangeModel::kCoinsEach; ++i) {
        Object* coin = purse.CopyLook(&At<Object>("view"));
        coin->SetPosition(At<Object>("view/adBtn").Position());
        // Always downwards, by 60 at least, and up to 110 to either side.
        const Vec3 aside(float(Random::Range(-110, 110)), -float(Random::Range(60, 130)));
        // Each coin sets out a little after the one before: the first lands after 0.25 + 0.5 =
        // 0.75 seconds, the fourth after 0.25 + 3 * 0.07 + 0.5 = 0.96.
        Sequence::On(coin)
            .Append(MoveLocal(coin, coin->LocalPosition() + aside, kScatters))
            .Wait(kBetween * float(i))
            .Append(MoveTo(coin, purse.Position(), kFlight).SetEase(Ease::InQuad))
            .OnEnd([this, coin] {
                coin->Destroy();
                --m_flying;
                setAdCointext();
                scaleFn(Owner().Find("view/adCoin"));
            });
    }
    setAdCointext();
}
