/*
 * Credits an amount to the player and then sends icons that only make the shown number catch up.
 * Each public Fly method books its own kind first and hands start, stops and bends to the shared
 * Fly. There every icon gets a share, pops up, moves to its stop and follows a curve to the
 * counter. The share is counted when the icon is destroyed, through FlyingReward.
 */
#include "game/ui/FlyUIGold.h"

#include "engine/anim/Tween.h"
#include "game/core/BezierUtils.h"
#include "game/core/Coins.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/ui/FlyingReward.h"

COMPONENT(FlyUIGold, Component, FlyGold, FlyJingYan, FlyZuanShi, DestroySelf);
SETTINGS(FlyUIGold, goldObj, jinYanObj, zsObj, goldpos, jianYanPos, zsPos, goldCenterPos, jinYanCenterPos, zsCenterPos);

void FlyUIGold::OnCreate() {
    // A single mark may be unset and is skipped, but every entry of the lists below must be set.
    for (Object* mark : {goldObj.Get(), jinYanObj.Get(), zsObj.Get(), jianYanPos.Get(), zsPos.Get()})
        if (mark)
            mark->SetActive(false);
    for (const auto* marks : {&goldpos, &goldCenterPos, &jinYanCenterPos, &zsCenterPos})
        for (Object* mark : *marks)
            mark->SetActive(false);
}

void FlyUIGold::FlyGold(int num) {
    Coins::Earn(num);
    Fly({ItemIds::coins, goldObj->Position(), 0}, goldpos, goldCenterPos, num);
}

void FlyUIGold::FlyJingYan(int num) {
    GameData::Instance().playInfo->curExp += num;
    GameData::Instance().playInfo.Save();
    // The one shared stop is repeated for each bend, so the number of bends decides how many icons
    // fly.
    Fly({ItemIds::experience, jinYanObj->Position(), 0.02f}, Marks(jinYanCenterPos.size(), jianYanPos), jinYanCenterPos,
        num);
}

void FlyUIGold::FlyZuanShi(int num) {
    GameData::Instance().playInfoCtl.AddPlayInfoDiamond(num);
    Fly({ItemIds::gems, zsObj->Position(), 0.02f}, Marks(zsCenterPos.size(), zsPos), zsCenterPos, num);
}

void FlyUIGold::Fly(const Way& way, const Marks& stops, const Marks& bends, int num) {
    Object* counter = FlyingReward::GetTagetIcon(way.itemId);
    // Stops and bends are used in pairs, so surplus marks of the longer list are ignored.
    int icons = int(std::min(stops.size(), bends.size()));
    // With no counter or no pair of marks the shown number moves at once.
    if (!counter || icons == 0)
        return FlyingReward::FlyComplete(way.itemId, num);
    // For 17 and five icons, four bring 3 and the last 5; for 3, four bring 0 and the last all 3.
    for (int i = 0; i < icons; ++i) {
        // The last one brings what is left over.
        int share = num / icons + (i + 1 == icons ? num % icons : 0);
        Object* icon = FlyingReward::Create(way.itemId, share, &Owner(), way.start);
        icon->SetLocalScale(0);
        float gather = 0.2f + way.gather * float(i), seconds = 0.5f + 0.2f * float(i);
        auto curve = BezierUtils::GetBeizerPointList(way.start, bends[size_t(i)]->Position(), counter->Position(), 5);
        Sequence flight = Sequence::On(icon);
        flight.Append(ScaleTo(icon, 1, 0.2f)).Join(MoveTo(icon, stops[size_t(i)]->Position(), gather));
        flight.Append(PathTo(icon, curve, seconds, false).SetEase(Ease::Linear))
            .Join(ScaleTo(icon, 1.2f, seconds / 3).OnEnd([=] { ScaleTo(icon, 1, seconds * 2 / 3); }));
        // Destroying the icon runs its OnDestroy, which settles the share, so nothing is counted
        // here.
        flight.OnEnd([icon = Ref<Object>(icon)] { icon->Destroy(); });
    }
}
