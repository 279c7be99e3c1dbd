/*
 * Draws the player's eye to what is useful next, with an arrow, a punch of a button's size or a
 * tip that bobs. News of an opened function or a closed level dialog goes through ShowSoon, which
 * waits before it points. ShowJianTou and ShowWhatLeadsOn act at once and choose by the state of
 * orders, stamina and wishes.
 */
#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "game/core/GameData.h"
#include "game/land/ItemCreateManager.h"
#include "game/player/display/MainUI.h"
#include "game/ui/ButtonArrow.h"

// When the button has come to its place
void MainUI::ShowSoon(const char* button, float seconds) {
    After(&Owner(), 0.8f, [=, this] { PointAtButton(Owner().Find(button).Get(), seconds); });
}

void MainUI::OnUpdateOpenFun(const EventData& event) {
    UpdateOpenFun();
    const int* function = event.data.If<int>();
    if (function && *function == PlayInfo::Shop)
        ShowSoon("gongnengList2/shangdian", 3);
}

void MainUI::OnCloseLevelUpEvent(const EventData&) {
    constexpr int kPictureBook = 5, kMoreWorkers = 8;  // come with these levels
    // This ends in OpenLevelUp, so experience that is enough for yet another level asks for the
    // next dialog here.
    UpdateCounters();
    int level = GameData::Instance().playInfo->playerLevel;
    if (level == kPictureBook)
        ShowSoon("gongnengList/tujian", 5);
    if (level == kMoreWorkers)
        ShowSoon("workbox", 10);
}

// Nobody there has a wish, or a meal to hand over.
static bool EverythingCooks() {
    // An empty list counts as cooking too, so without orders ShowJianTou turns to ShowFriend.
    return std::ranges::none_of(GameData::Instance().orderInfoList, [](const auto& order) {
        return order->IsWish() || order->state == OrderInfo::complete;
    });
}

void MainUI::ShowJianTou() {
    auto orders = Owner().Find("gongnengList2/dingdan");
    if (!orders || EverythingCooks())
        return ItemCreateManager::Instance()->ShowFriend();
    PointAtButton(orders, 5);
    PunchScale(orders, -0.1f, 0.4f);
}

void MainUI::ShowTiliTips(const EventData&) {
    auto tip = Owner().Find("tiliTips");
    // A second bob would start from wherever the first has moved the tip, and the tip would drift
    // from its place.
    if (tip->Active())
        return;
    tip->SetActive(true);
    Tween bob = MoveLocalY(tip, tip->LocalPosition().y - 5, 0.5f);
    bob.SetLoops(6, Loop::BackAndForth).OnEnd([tip = Ref<Object>(tip)] { tip->SetActive(false); });
}

// Rest for the tired, and for the others the wish that is on top.
void MainUI::ShowWhatLeadsOn() {
    constexpr int kLittleStamina = 10;
    const PlayInfo& player = *GameData::Instance().playInfo;
    if (player.tiLi < kLittleStamina && player.FunIsOpen(PlayInfo::TiLiShop))
        return ShowTiliTips({});
    const auto& wishes = Owner().Find("tasks")->Children();
    if (auto first = std::ranges::find_if(wishes, &Object::Active); first != wishes.end())
        PunchScale(*first, 0.12f, 0.6f);
}
