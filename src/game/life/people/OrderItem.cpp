/*
 * Draws one order as a card and turns taps on it into cooking, buying, speeding up or claiming.
 * UpdateOrderInfo must come before UpdateView or a click, as these read the record it keeps. State
 * changes are left to Orders or, for a claim, to whoever hears GETORDERREWARD. A claim also puts a
 * NextMeal on the canvas, which covers the old button places and lets the popup queue open the
 * window again while another meal is ready.
 */
#include "game/life/people/OrderItem.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/input/SecondTap.h"
#include "engine/input/Touch.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/FillRow.h"
#include "engine/widgets/Slider.h"
#include "game/core/BezierUtils.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/StarRows.h"
#include "game/core/rows/TaskRows.h"
#include "game/life/people/BuyDialog.h"
#include "game/life/people/OrderIngredientPay.h"
#include "game/life/people/OrderLesson.h"
#include "game/life/people/Orders.h"
#include "game/net/AdManager.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/CdDialog.h"
#include "game/ui/Moment.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/WaitPrice.h"

COMPONENT(OrderItem, Component, ClickItem, OnClickZhiZuoBtn, OnClickLingQu, onClickCdBtn);

constexpr int kReady = 95105;

static std::string Icon(const std::string& itemId) { return ItemRows::IconOf(itemId); }

// Keeps the shared record, not a copy of it, so a later UpdateView sees what Orders has changed
// there. What depends on state or time is left to UpdateView.
void OrderItem::UpdateOrderInfo(const Rec<OrderInfo>& info) {
    m_orderInfo = info;
    At<Image>("icon").SetPicture(Icon(info->iconId));
    At<Image>("friend/head").SetPicture(CommonUtils::GetHeadNameById(info->roleId));
    Rec<ItemInfo> meal = ItemRows::GetItemInfoById(info->iconId);
    At<Label>("name").SetText(meal ? Texts::Of(ToInt(meal->itemName)) : "");
    ShowRewards();
    UpdateView();
}

void OrderItem::ShowNeeds(Object& row, const OrderInfo& info, bool left) {
    FillRow(row, info.materialList, [&](Object& need, const std::string& material, int i) {
        // The two lists run parallel. Holding 2 of 5 reads "2/5" in the warning colour, holding 5
        // brings "gou" and the done slot; without left it is a plain "5".
        int wanted = ToInt(info.materialNumList[size_t(i)]), held = GameData::Instance().bagDic.Get(material);
        need.At<Image>("icon").SetPicture(Icon(material));
        need.At<Label>("num").SetText((left ? ToText(held) + "/" : "") + ToText(wanted));
        need.At<Label>("num").SetColor(left && held < wanted ? Color::Hex("#FFB3A6") : Color());
        need.Find("gou")->SetActive(left && held >= wanted);
        need.Get<Image>()->SetPicture(left && held >= wanted ? "skin/slot_done" : "skin/slot");
    });
}

// The meal pays what the menu says by then, whatever it said when it was ordered.
void OrderItem::ShowRewards() {
    const Rec<OrderInfo> menu = TaskRows::GetOrderInfoByItemId(m_orderInfo->iconId);
    FillRow(At<Object>("rewards"), menu->rewardList, [&](Object& reward, const std::string& item, int i) {
        reward.At<Image>("icon").SetPicture(Icon(item));
        reward.At<Label>("num").SetText("+" + menu->rewardNumList[size_t(i)]);
    });
}

// One, two or three, while they count for something
void OrderItem::ShowStars() {
    // Outside the event the count is 0, which hides all three. Otherwise 1 to 10 shows one, 11 to
    // 20 two, and 21 or more three.
    int stars = Orders::GivesStars() ? StarRows::GetOrderActStarById(ToInt(m_orderInfo->iconId)) : 0;
    auto row = Owner().Find("actStar");
    row->Find("x1")->SetActive(stars > 0);
    row->Find("x2")->SetActive(stars > 10);
    row->Find("x3")->SetActive(stars > 20);
}

// How much faster it would be made now
void OrderItem::ShowDiscount() {
    // With isOpenOrderSpeed at 1 and a pet buff of 0.1 this is 100 * (1 - 0.5 * 0.9) = 55, shown
    // as "-55%".
    int percent = Orders::Discount();
    auto badge = Owner().Find("box");
    badge->SetActive(percent > 0 && m_orderInfo->state == OrderInfo::materialEnough);
    badge->At<Label>("time").SetText("-" + ToText(percent) + "%");
}

void OrderItem::UpdateView() {
    const OrderInfo& info = *m_orderInfo;
    bool done = info.state == OrderInfo::complete, cooks = info.state == OrderInfo::inproduction;
    for (const char* path : {"ready", "rays", "lingQu"})
        Owner().Find(path)->SetActive(done);
    for (const char* path : {"bar", "cdBtn"})
        Owner().Find(path)->SetActive(cooks);
    Owner().Find("zhiZuo")->SetActive(info.state == OrderInfo::materialEnough);
    ShowDiscount();
    ShowStars();
    Owner().Find("buy")->SetActive(info.state == OrderInfo::materialNotEnough);
    // The bar needs room below what is cooked.
    Owner().Find("icon")->SetSize(cooks ? Vec2(84, 84) : Vec2(108, 108));
    Owner().Find("icon")->SetLocalPosition({0, cooks ? 104.f : 94.f});
    Owner().Find("needs")->SetAlpha(done || cooks ? 0.5f : 1);
    // Cooking has taken the materials out of the bag, so from then on counts of what is held would
    // make them look missing; the row shows plain amounts instead.
    ShowNeeds(*Owner().Find("needs"), info, !done && !cooks);
    Owner().Find("time")->SetActive(!cooks);
    At<Label>("time/text").SetText(done ? Texts::Of(kReady) : TimeUtil::FormatTime(Orders::CookingTime(info)));
    At<Image>("time").SetPicture(done ? "skin/pill_green" : Orders::Discount() > 0 ? "skin/pill_blue" : "skin/pill_dark");
    if (cooks) {
        // The whole is at least 1 because it divides the time left: 30 of 120 seconds left fills
        // the bar to 0.75.
        int whole = std::max(1, Orders::CookingTime(info)), cost = WaitPrice::Of(info.leftTime);
        At<Slider>("bar").SetValue(1 - float(info.leftTime) / float(whole));
        At<Label>("bar/text").SetText(TimeUtil::FormatTime(info.leftTime));
        Owner().Find("cdBtn/row/icon")->SetActive(cost > 0);
        At<Image>("cdBtn/row/icon").SetPicture(WaitPrice::Icon());
        At<Label>("cdBtn/row/text").SetText(cost > 0 ? ToText(cost) : Texts::Of(Texts::free));
        if (orderCostObj)
            orderCostObj->UpdateLeftTime(info.leftTime);
    }
}

// What the player does

void OrderItem::ClickItem() {
    Owner().SendUp("ClickFriend", m_orderInfo->roleId);
    if (m_orderInfo->state == OrderInfo::materialNotEnough)
        OrderIngredientPay::Offer();
}

// What is missing can be bought.
void OrderItem::OnClickZhiZuoBtn() {
    Owner().SendUp("ClickFriend", m_orderInfo->roleId);
    if (m_orderInfo->state == OrderInfo::materialNotEnough)
        return BuyMissing();
    // Cook looks into the bag again, so it can refuse although the state said enough. Then nothing
    // is taken, the lesson stays where it is and nothing flies.
    if (!Orders::Cook(*m_orderInfo))
        return;
    OrderLesson::Advance(OrderLesson::Window, OrderLesson::Over);
    FlyItems();
}

// Asks only for the shortfall: 5 wanted and 2 held adds 3. A material listed twice adds up in one
// entry. The condition captures the record rather than the card, so it doesn't depend on how long
// the card lives.
void OrderItem::BuyMissing() {
    auto dialog = DialogManager::Open<BuyDialog>("BuyDialog");
    dialog->LastsWhile([order = m_orderInfo] { return order->state == OrderInfo::materialNotEnough; });
    OrderLesson::Advance(OrderLesson::Window, OrderLesson::Missing);
    for (size_t i = 0; i < m_orderInfo->materialList.size(); ++i)
        if (int missing = Orders::Missing(*m_orderInfo, i); missing > 0)
            dialog->itemDic[m_orderInfo->materialList[i]] += missing;
}

// Into the pot
void OrderItem::FlyItems() {
    // The copies hang from the card, so the row keeps its icons and its child count stays the same
    // during the loop. Even slots bend one way, odd ones the other. The pot's punch waits 0.6
    // seconds, the length of the flight, so the two times must change together.
    auto pot = Owner().Find("icon");
    auto needs = Owner().Find("needs");
    for (int i = 0; i < needs->ChildCount(); ++i) {
        Object* piece = needs->ChildAt(i)->Find("icon")->Copy(&Owner());
        piece->SetName("yuanliao");
        piece->SetPosition(needs->ChildAt(i)->Position());
        Vec3 bend = CommonUtils::CalcControlPosUp(piece->Position(), pot->Position(), i % 2 ? 1.2f : -1.2f, {0, 1});
        Sequence flight = Sequence::On(piece);
        flight.Append(PathTo(piece, BezierUtils::GetBeizerPointList(piece->Position(), bend, pot->Position(), 8), 0.6f, false));
        flight.Join(ScaleTo(piece, 0.5f, 0.6f)).OnEnd([piece = Ref<Object>(piece)] { piece->Destroy(); });
    }
    PunchScale(pot, 0.2f, 0.4f).SetDelay(0.6f);
}

namespace {
// Whoever has more meals to claim finds the window again when this one lies on the map, unless they touch something else before.
// A tap where one of its buttons lay was meant for that one: nothing on the map hears it, though a swipe moves the map.
class NextMeal : public Component {
public:
    static void Await(const Object& window);
    static void End();
    void OnUpdate() override;
};
}
COMPONENT(NextMeal, Component);

constexpr int kNextMeal = 4011;
static Ref<NextMeal> s_nextMeal;

static bool IsReady(const Rec<OrderInfo>& order) { return order->state == OrderInfo::complete; }

// Opens the window for the first order that is ready, but only while a NextMeal still waits; a
// touch that destroyed it has cancelled the return. End comes before the call so that no cover
// lies over the new window.
static const bool s_comesBack = PopupQueue::AddOpener(kNextMeal, [](const DlgInfo&) -> Object* {
    auto next = First(GameData::Instance().orderInfoList, IsReady);
    if (!s_nextMeal)
        return nullptr;
    NextMeal::End();
    return next ? DialogManager::Call("OpenOrderDlg", next->roleId) : nullptr;
});

void NextMeal::End() {
    if (s_nextMeal)
        s_nextMeal->Owner().Destroy();
}

void NextMeal::Await(const Object& window) {
    constexpr float kFinger = 40, kComesBy = 2, kHasGone = 1;
    End();
    // The meal being claimed is still complete here, because OnClickLingQu calls this before it
    // sends the reward event. So a count of 2 means that one other meal waits.
    const bool comesBack = std::ranges::count_if(GameData::Instance().orderInfoList, IsReady) > 1;
    Object* canvas = Scene::Find("Canvas");
    s_nextMeal = &Object::Create("nextMeal", canvas)->Add<NextMeal>();
    for (const OrderItem* card : window.AllDown<OrderItem>()) {
        const Object& button = card->At<Object>("lingQu");  // where "Make" and "Ingredients" lie, too
        Object* place = Object::Create("place", &s_nextMeal->Owner());
        place->SetLocalPosition(canvas->ToLocal(button.Position()));
        // The size goes from the button's scale to the canvas's and then grows for a finger: 100
        // wide at half the canvas's scale gives 50 + 40 = 90.
        place->SetSize(button.Size() * (button.WorldScale().x / canvas->WorldScale().x) + Vec2(kFinger, kFinger));
        place->Destroy(comesBack ? kComesBy : kHasGone);
        SecondTap::Cover(*place);
    }
}

void NextMeal::OnUpdate() {
    for (int i = 0; i < Touches::Count(); ++i)
        if (const Touch& touch = Touches::At(i); touch.strayed || (touch.phase == Phase::Began && !touch.tooMany))
            return Owner().Destroy();
}

// The window makes room for the map, where the friend puts the meal down.
void OrderItem::OnClickLingQu() {
    constexpr float kIsPutDown = 0.9f;
    // Asked before the reward event, since handing over the first meal moves kServed on to
    // ServedOnce.
    if (Store::Int(Orders::kServed) == Orders::NeverServed)
        AdManager::GameBuryingPoint("20306");
    auto window = Owner().GetUp<BaseDialog>();
    // The places are measured from the buttons on the cards, so this comes before the window
    // closes.
    NextMeal::Await(window->Owner());
    window->CloseAction();
    EventManager::dispatchEvent(EventType::GETORDERREWARD, m_orderInfo->roleId);
    // HandOver sets incd only when the meal found room on the board; any other state means that it
    // wasn't handed over. Before KnowsMeals the window stays away too, so the player remains on
    // the map with the arrows of the first meal.
    if (m_orderInfo->state != OrderInfo::incd || Store::Int(Orders::kServed) != Orders::KnowsMeals)
        return NextMeal::End();
    LookOn(kIsPutDown);
    PopupQueue::AskFor({kNextMeal});
}

void OrderItem::onClickCdBtn() {
    ClickItem();
    if (m_orderInfo->state != OrderInfo::inproduction)
        return;
    if (WaitPrice::Of(m_orderInfo->leftTime) == 0)
        return Orders::Finish(*m_orderInfo);
    orderCostObj = DialogManager::Open<CdDialog>("CdDialog");
    if (!orderCostObj)
        return;
    orderCostObj->LastsWhile([order = m_orderInfo] { return order->state == OrderInfo::inproduction; });
    orderCostObj->HideStopBtn();
    orderCostObj->ShowWork(At<Image>("icon").PictureName());
    orderCostObj->UpdateLeftTime(m_orderInfo->leftTime);
    // The clock may finish the meal while the dialog is open. Finish sets complete whatever the
    // state was, so without this test an order already handed over could be claimed a second time.
    orderCostObj->callBackJiaSu = [order = m_orderInfo] {
        if (order->state == OrderInfo::inproduction)
            Orders::Finish(*order);
    };
}
