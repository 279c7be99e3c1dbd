/*
 * Runs the main screen of an island: its counters, its stamina and the way home. TickTime looks
 * once a second at what has come back and shows the time to the next point, while AddTiLiNum is
 * the path for spending and gaining. Both work on the shared IsolaStateInfo, save it and announce
 * the change by event. Two static initialisers also register the island with the check for
 * vanished maps and with the stamina shop.
 */
#include "game/island/IsolaMapUI.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/island/IsolaDataCtl.h"
#include "game/shop/TiLiShop.h"
#include "game/ui/BaseDialog.h"

COMPONENT(IsolaMapUI, BaseMainUI, ClickAddTiLi, GoHome);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

constexpr const char* kStamina = "2071";

// An island that has ended meanwhile, or another player's
static const bool s_gone = [] {
    Hooks::mapIsGone.Add(0, [](const std::string& scene) {
        // IsolaIsOpen has to be asked first, because the island is dereferenced right after it to
        // compare the scene's name.
        return scene.starts_with("LandActivity") && (!Data().IsolaIsOpen() || scene != IsolaDataCtl::SceneOf(*Data().Island()));
    });
    return true;
}();

static const bool s_shop = TiLiShop::Add({
    .isHere = [] { return Scene::Name().starts_with("LandActivity"); },
    .cells = []() -> std::vector<Rec<BuyTiLiInfo>>& { return Data().isolaStateInfo->GetBuyTiLiList(); },
    .save = [] { Data().SaveIsolaStateInfo(); },
    .give = IsolaMapUI::AddTiLiNum,
    .icon = "itemIcon/2071",
    .packPause = 43200});

void IsolaMapUI::OnFirstFrame() {
    auto island = Data().Island();
    // The exchange sets the mark and returns the old one, so the state is saved on the first visit
    // and not on later ones.
    if (island && !std::exchange(island->enterred, true))
        Data().SaveIsolaStateInfo();
    Sounds::PlayMusic("bgm");
}

void IsolaMapUI::OnShow() {
    BaseMainUI::OnShow();
    Hear(true);
    UpdateCounters();
    Start(TickTime());
}

void IsolaMapUI::OnHide() {
    Hear(false);
    BaseMainUI::OnHide();
}

void IsolaMapUI::Hear(bool on) { EventManager::Hear(on, this, {{EventType::OPENTILISHOP, &IsolaMapUI::OnTooLittleTiLi}}); }

void IsolaMapUI::UpdateCounters() {
    const IsolaStateInfo& info = *Data().isolaStateInfo;
    auto island = Data().Island();
    // The row of the next level holds the stars still to reach. After the last level there is
    // none, and the stars stand alone, as "12" instead of "12/20".
    auto level = IsolaDataCtl::GetLandStarLevelInfo(info.starLevel + 1, island ? island->activityId : 0);
    tiliTf->SetText(ToText(info.tiLiNum) + "/" + ToText(info.GetIsolaMaxTili()));
    goldTf->SetText(ToText(GameData::Instance().UIInfo.gold));
    zuanShiTf->SetText(ToText(GameData::Instance().UIInfo.zuanShi));
    starTf->SetText(level ? ToText(info.starNum) + "/" + ToText(level->needStar) : ToText(info.starNum));
}

void IsolaMapUI::ClickAddTiLi() { OpenStrengthShop(); }

void IsolaMapUI::GoHome() { BaseDialog::ChangToScene("MainScene"); }

// Stamina

void IsolaMapUI::AddTiLiNum(int amount, Vec3 from) {
    auto& info = *Data().isolaStateInfo;
    // Recovery starts to count when stamina leaves the full mark, so this must precede the change.
    // With a maximum of 100, going from 100 to 95 starts the clock now; going from 95 to 90 lets
    // it run on. Otherwise the time spent full would be paid out as points.
    if (info.tiLiNum >= info.GetIsolaMaxTili())
        info.recoverTiLiTime = Clock::Now();
    info.SetTiliNum(std::max(0, info.tiLiNum + amount));
    Data().SaveIsolaStateInfo();
    if (amount < 0)
        Hooks::tiLiSpent(-amount, Scene::Name());
    else
        Hooks::rewardFlies(kStamina, from, amount);
    EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
}

// What has come back since it was last looked at. The seconds to the next point; 0 when it is full.
int IsolaMapUI::UpdateRecoverTiLi() {
    auto& info = *Data().isolaStateInfo;
    int room = info.GetIsolaMaxTili() - info.tiLiNum, seconds = GameData::kTiLiSeconds;
    if (room <= 0)
        return 0;
    int64_t since = Clock::Since(info.recoverTiLiTime);
    // Whole points are paid and the rest of the time is kept. If a point took 100 seconds and 250
    // had passed with room for five, two points come, the clock moves on by 200, and 50 seconds
    // remain to the next. The limit to the free room is applied before narrowing to int, so a long
    // absence cannot overflow.
    if (int points = int(std::min<int64_t>(room, since / seconds)); points > 0) {
        info.SetTiliNum(info.tiLiNum + points);
        info.recoverTiLiTime += int64_t(points) * seconds;
        Data().SaveIsolaStateInfo();
        EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
    }
    return info.tiLiNum < info.GetIsolaMaxTili() ? int(seconds - since % seconds) : 0;
}

Task IsolaMapUI::TickTime() {
    Object* countdown = countTiLiTf->Owner().Parent();
    for (;;) {
        // The day and the shop's cells are looked at on every tick, even when stamina is full and
        // the countdown is hidden.
        IsDayFresh();
        int next = UpdateRecoverTiLi();
        if (const TiLiShop* shop = TiLiShop::Here())
            shop->UpdateBuyTiLiList();
        countdown->SetActive(next > 0);
        countTiLiTf->SetText(TimeUtil::FormatTime(next));
        co_await Seconds(1);
    }
}
