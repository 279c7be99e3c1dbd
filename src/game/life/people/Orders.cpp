#include "game/life/people/Orders.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/board/BaseItem.h"
#include "game/board/GameMapInfoManager.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/core/Unseen.h"
#include "game/core/rows/ProducerRows.h"
#include "game/core/rows/TaskRows.h"
#include "game/life/producers/FarmModel.h"
#include "game/life/producers/LivesFarmsModel.h"

constexpr int kAtOnce = 6, kRest = 10;
constexpr int kCookingBuff = 12032;

static GameData& Game() { return GameData::Instance(); }

static void Changed() {
    Game().orderInfoList.Save();
    Orders::changed();
}

static bool IsOnMenu(const Rec<OrderInfo>& order) { return bool(TaskRows::GetOrderInfoByItemId(order->iconId)); }

// One that nobody can cook is forgotten, and its friend thinks of another: a save may be damaged, or from another menu.
static bool IsBroken(const Rec<OrderInfo>& order) {
    return order->materialList.size() != order->materialNumList.size() || order->rewardList.size() != order->rewardNumList.size() ||
           !IsOnMenu(order);
}

// What was cooked already waits for the menu that has it.
static void Check() {
    auto& orders = Game().orderInfoList;
    Unseen(orders).Sort(orders, [](const auto& order) { return order->IsWish() || IsOnMenu(order); });
    if (std::erase_if(orders, IsBroken) > 0)
        Changed();
}
static const bool s_checks = Models::Register([] { Game().orderInfoList.onRead.Add(Check); });

// Choosing

int Orders::Missing(const OrderInfo& order, size_t material) {
    const int* held = Game().bagDic.Find(order.materialList[material]);
    return std::max(0, ToInt(order.materialNumList[material]) - (held ? *held : 0));
}

// True when that changes what can be done with it.
static bool LookIntoBag(OrderInfo& order) {
    order.sortIndex = 0;
    for (size_t i = 0; i < order.materialList.size(); ++i)
        order.sortIndex += Orders::Missing(order, i);
    auto state = order.sortIndex == 0 ? OrderInfo::materialEnough : OrderInfo::materialNotEnough;
    return std::exchange(order.state, state) != state;
}

void Orders::Refresh(OrderInfo& order) {
    if (order.IsWish() && LookIntoBag(order))
        Changed();
}

static int WantedBy(const OrderInfo& order, const std::string& material) {
    const auto at = std::ranges::find(order.materialList, material);
    return at == order.materialList.end() ? 0 : ToInt(order.materialNumList[size_t(at - order.materialList.begin())]);
}

// The bag, the land and its animals won't have enough of it, beside what other friends wish for.
static bool RunsShort(const OrderInfo& order, const std::string& material) {
    int left = Game().bagDic.Get(material) + FarmModel::Instance().StillGives(material) + LivesFarmsModel::Instance().StillGives(material);
    for (const auto& other : Game().orderInfoList)
        if (other->IsWish())
            left -= WantedBy(*other, material);
    return std::max(0, left) < WantedBy(order, material);
}

static bool LacksAField(const OrderInfo& order) {
    return std::ranges::any_of(order.materialList, [&](const std::string& material) { return RunsShort(order, material); });
}

static bool LacksAnAnimal(const OrderInfo& order) {
    return std::ranges::any_of(std::initializer_list{ItemIds::cow, ItemIds::hen}, [&](const char* animal) {
        return RunsShort(order, ProducerRows::farmDic().Get(animal)->chanChuId);
    });
}

// The one that is nearest to being cooked; among equals the one for the highest level. Fields come with any herb chest, but nobody
// waits for days for a glass of milk that no cow will give: rather than that, a friend thinks on until others have rested.
static Rec<OrderInfo> Choose() {
    auto rows = TaskRows::GetOrderListByLevel(Game().playInfo->playerLevel);
    std::erase_if(rows, [](const auto& row) { return Game().GetOrderInfoByOrderId(row->orderId) || LacksAnAnimal(*row); });
    for (const auto& row : rows)
        LookIntoBag(*row);
    auto best = std::ranges::min_element(rows, {}, [](const auto& row) {
        return std::tuple(LacksAField(*row), row->sortIndex, -row->level);
    });
    return best == rows.end() ? nullptr : *best;
}

static Orders::News Wish(const std::string& roleId) {
    if (Game().GetOrderLen() >= kAtOnce)
        return Orders::Nothing;
    Rec<OrderInfo> order = Choose();
    if (!order)
        return Orders::Nothing;
    order->roleId = roleId;
    Game().UpdateOrderInfoList(order, roleId);
    Orders::changed();
    return Orders::Wished;
}

// Time

bool Orders::HaveBegun() {
    return Game().playInfo->FunIsOpen(PlayInfo::Orders) && !TaskRows::GetOrderListByLevel(Game().playInfo->playerLevel).empty();
}

Orders::News Orders::Step(const std::string& roleId) {
    if (!Game().playInfo->FunIsOpen(PlayInfo::Orders))
        return Nothing;
    Rec<OrderInfo> order = Game().GetOrderByRoleId(roleId);
    if (!order)
        return Wish(roleId);
    if (order->state != OrderInfo::inproduction && order->state != OrderInfo::incd) {
        Refresh(*order);  // the bag may have changed while no friend was there to hear it
        return Nothing;
    }
    // What a killed game has saved is an earlier pair of these, which tells the same end.
    int& left = order->state == OrderInfo::incd ? order->cdTime : order->leftTime;
    left -= int(std::min<int64_t>(Clock::Since(order->lastTime), left));
    order->lastTime = order->curentTime = Clock::Now();
    if (left > 0)
        return Nothing;
    if (order->state == OrderInfo::inproduction) {
        Finish(*order);
        return Cooked;
    }
    Game().RemoveFromOrderList(order);
    changed();
    return Rested;
}

static float Speed() { return Game().isOpenOrderSpeed == 1 ? 0.5f : 1; }

int Orders::CookingTime(const OrderInfo& order) {
    bool grown = order.roleLevelList1.size() > 1 && Game().playInfo->playerLevel > ToInt(order.roleLevelList1[1]);
    int seconds = int(float(grown ? order.needTime2 : order.needTime1) * Speed());
    return int((1 - Hooks::petBuff(kCookingBuff)) * float(seconds));
}

int Orders::Discount() { return int(std::nearbyint(100 * (1 - Speed() * (1 - Hooks::petBuff(kCookingBuff))))); }

bool Orders::GivesStars() {
    constexpr int kStarsForOrders = 106;
    TimedEvent* event = TimedEvent::Of(kStarsForOrders);
    return event && event->IsOpen();
}

// What happens to an order

// It is on the fire before the bag is told, whose listeners look at it again.
bool Orders::Cook(OrderInfo& order) {
    Refresh(order);
    if (order.state != OrderInfo::materialEnough)
        return false;
    order.state = OrderInfo::inproduction;
    order.leftTime = CookingTime(order);
    order.lastTime = order.curentTime = Clock::Now();
    for (size_t i = 0; i < order.materialList.size(); ++i)
        Game().RemoveFromDic(order.materialList[i], ToInt(order.materialNumList[i]));
    Changed();
    return true;
}

void Orders::Finish(OrderInfo& order) {
    order.state = OrderInfo::complete;
    order.leftTime = 0;
    order.rewardItems = {order.iconId};
    Changed();
}

static void Count() {
    Hooks::dailyTask(6, 1);
    Hooks::newbieTask(6, 1);
    Hooks::weeklyTask(11, 1);
    Hooks::monthlyPassTask(4, 1);
    Hooks::mainTask(4, "");
}

bool Orders::HandOver(OrderInfo& order, ItemCreateFactory& board, const std::string& cell, Vec3 from, bool moveCamera) {
    if (order.state != OrderInfo::complete)
        return false;
    if (order.rewardItems.empty())
        order.rewardItems = {order.iconId};
    bool first = Store::Int(kServed) == NeverServed;
    bool placed = board.CreateItemByList(order.rewardItems, cell, from, [=](Object* meal) {
        if (first)
            After(meal, 0.5f, [meal] { meal->Send("ShowJianTou", 15.f); });
        if (moveCamera)
            EventManager::dispatchEvent(EventType::MOVECAMERA, meal->Get<BaseItem>()->Tile()->Stand());
    });
    if (!placed)
        return false;
    order.state = OrderInfo::incd;
    order.cdTime = kRest;
    order.lastTime = order.curentTime = Clock::Now();
    if (first)
        Store::SetInt(kServed, ServedOnce);
    Count();
    Changed();
    return true;
}
