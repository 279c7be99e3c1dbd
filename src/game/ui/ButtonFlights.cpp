/*
 * Lets the picture of an item fly along a curve to a button and vanish there. The public methods
 * pick the button, the shortest flight time and whether the button bounces on arrival; Fly does
 * the rest. Without a button there is no flight, and the caller isn't told.
 */
#include "game/ui/ButtonFlights.h"

#include <algorithm>
#include <cmath>

#include "engine/anim/Tween.h"
#include "engine/core/Scene.h"
#include "game/core/BezierUtils.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameModelManager.h"
#include "game/core/ItemIds.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/SideButtons.h"

// One that is folded away stays so.
static void Bounce(Object* button) {
    if (button->LocalScale().x == 1)
        PunchScale(button, 0.2f, 0.5f);
}

static Sought<Object> ButtonAt(const char* path) {
    auto display = Scene::Find("PrefabmainPanel");
    return display ? display->Find(path) : nullptr;
}

static void Fly(const std::string& itemId, Vec3 pos, Object* button, float leastSeconds, float wait, bool bounces) {
    constexpr float kBend = 112, kSpeed = 1000;
    constexpr int kSegments = 12;
    if (!button)
        return;
    auto canvas = Scene::Find("Canvas");
    Object* icon = FlyingReward::Create(itemId, 0, canvas, pos);
    Vec3 start = icon->LocalPosition(), end = Vec3(canvas->ToLocal(button->Position()));
    // 1000 units a second, but no shorter than leastSeconds: with 0.4, a way of 300 takes 0.4 s
    // and one of 1500 takes 1.5 s.
    float seconds = std::max(leastSeconds, std::hypot(end.x - start.x, end.y - start.y) / kSpeed);
    Vec3 bend = CommonUtils::CalcControlPosUp(start, end, kBend, {0, 1});
    // Keeps the icon out of sight until the wait is over and it pops up.
    icon->SetLocalScale(0);
    Sequence flight = Sequence::On(icon);
    flight.Wait(wait).Append(ScaleTo(icon, 1.3f, 0.12f).SetEase(Ease::OutBack));
    auto way = BezierUtils::GetBeizerPointList(start, bend, end, kSegments);
    flight.Append(PathTo(icon, way, seconds, false, true).SetEase(Ease::InQuad)).Join(ScaleTo(icon, 0.75f, seconds));
    // The button may be destroyed during the flight, so it is held as a Ref and checked again on
    // landing.
    flight.OnEnd([=, icon = Ref<Object>(icon), button = Ref<Object>(button)] {
        icon->Destroy();
        if (button && bounces)
            Bounce(button);
    });
}

void ButtonFlights::FlyItemToBag(const std::string& itemId, Vec3 pos, float delayTime, bool isFirst) {
    Rec<ItemInfo> item = GameModelManager::Instance().GetItemInfoById(itemId);
    Object* own = FlyingReward::GetTagetIcon(itemId);
    bool town = item && item->itemType == FamilyIds::fairyTown;
    // An item's own target icon goes before the two general buttons, which are looked up just when
    // it has none.
    Fly(itemId, pos, own ? own : ButtonAt(town ? "gongnengList/fudao" : "gongnengList2/dingdan").Get(), 0.4f, delayTime, isFirst);
}

// The first of these found in the scene wins; the side button is the last resort.
Object* ButtonFlights::Travel() {
    for (const char* path : {"ui/enterBtn", "ui/airBtn"})
        if (auto button = Scene::Find(path))
            return button;
    return SideButtons::Of("fudao");
}

void ButtonFlights::FlyAway(const std::string& itemId, Vec3 pos) { Fly(itemId, pos, Travel(), 0.6f, 0, true); }

void ButtonFlights::FlyActivityItem(const std::string& itemId, Vec3 pos, float delayTime, bool isFirst) {
    Object* own = FlyingReward::GetTagetIcon("tujian");
    Fly(itemId, pos, own ? own : ButtonAt("gongnengList/tujian").Get(), 0.8f, FlyingReward::Later::Seconds() + delayTime, isFirst);
}

void ButtonFlights::FlyInto(Object* button, const std::string& itemId, Vec3 pos) { Fly(itemId, pos, button, 0.4f, 0, true); }
