/*
 * Keeps the orders' button in step with the orders, redrawing it whenever Orders::changed tells of
 * a change. The marks are derived afresh from the states in orderInfoList, so nothing has to be
 * remembered between calls.
 */
#include "game/life/people/DingDanBtn.h"

#include <algorithm>

#include "engine/core/Object.h"
#include "game/core/GameData.h"
#include "game/life/people/Orders.h"
#include "game/ui/DialogManager.h"
#include "game/ui/RedPoint.h"
#include "game/ui/SideButtons.h"

COMPONENT(DingDanBtn, Component, UpdateView, ClickDingDan);

static const bool s_button = SideButtons::Add({"gongnengList2", 1, "dingdan", Orders::HaveBegun});

void DingDanBtn::OnCreate() {
    Orders::changed.Listen(this, [this] { UpdateView(); });
    Owner().Find("redPoint")->Get<RedPoint>()->pressing = RedPoint::CanWait;  // what can be cooked stays; who waits at the table doesn't
}

void DingDanBtn::UpdateView() {
    auto any = [](OrderInfo::StateType state) {
        return std::ranges::any_of(GameData::Instance().orderInfoList, [=](const auto& order) { return order->state == state; });
    };
    // A finished meal goes before one that can be cooked, and both before the hourglass, so at
    // most one of the three shows. The flame doesn't depend on them.
    bool done = any(OrderInfo::complete), canCook = !done && any(OrderInfo::materialEnough);
    Owner().Find("check")->SetActive(done);
    Owner().Find("redPoint")->SetActive(canCook);
    Owner().Find("speed")->SetActive(GameData::Instance().isOpenOrderSpeed == 1);
    Owner().Find("shalou")->SetActive(!done && !canCook && any(OrderInfo::inproduction));
}

void DingDanBtn::ClickDingDan() { DialogManager::Call("OpenOrderDlg"); }
