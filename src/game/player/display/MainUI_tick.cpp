#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/draw/Image.h"
#include "game/board/BaseItem.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/land/ItemCreateManager.h"
#include "game/player/display/MainUI.h"

Task MainUI::TickTime() {
    Object* countdown = freshTiLi->Owner().Parent();
    for (;;) {
        IsDayFresh();
        int64_t endless = UpdateInfiniteTiliTime(), next = UpdateTiLi();
        countdown->SetActive(endless + next > 0);
        bool quicker = endless < 1 && GameData::Instance().IsInSpeedUpState();
        countdown->Get<Image>()->SetPicture(quicker ? "skin/pill_blue" : "skin/pill_dark");
        freshTiLi->SetText(TimeUtil::FormatTime(int(endless > 0 ? endless : next)));
        UpdateWorkerBox();
        ShowWorkers();
        Hooks::eachSecond();
        Hooks::eachSecondAnywhere();
        co_await Seconds(1);
    }
}

// The third worker stays for a time.
void MainUI::UpdateWorkerBox() {
    GameData& game = GameData::Instance();
    int64_t left = game.playInfo->extraWorkerTime - Clock::Since(game.playInfo->extraWorkerStartTime);
    bool hired = game.playInfo->extraWorkerTime > 0;
    if (hired && left < 0)
        game.playInfoCtl.RemoveExtraWorker();
    constexpr int kHiresFrom = 8;
    workBox->Find("add")->SetActive(game.playInfo->playerLevel >= kHiresFrom || game.isOpenExtraWorker);
    Object* time = workBox->Find("time");
    time->SetActive(hired && left >= 0);
    if (time->Active())
        time->Find("timeText")->Get<Label>()->SetText(TimeUtil::FormaTimeToEntrance(int(left)));
}

static bool IsBusy(const WorkerInfo& worker) {
    Object* item = ItemCreateManager::Instance()->GetItemByLocal(worker.position);
    return item && item->Get<BaseItem>()->HasWorker();
}

// One who was busy with something that is gone, or is done, would never come back.
void MainUI::ResetWorkState(const EventData&) {
    After(&Owner(), 1, [this] {
        GameData& game = GameData::Instance();
        bool freed = false;
        for (const auto& worker : game.playInfo->workers)
            if (worker->state != 0 && !IsBusy(*worker)) {
                worker->ResetState();
                freed = true;
            }
        if (!freed)
            return;
        game.playInfo.Save();
        UpdateCounters();
    });
}

void MainUI::RefreshLeftTime() {
    GameData& game = GameData::Instance();
    PlayInfo& player = *game.playInfo;
    int limit = player.GetLimitMaxTiLi(), seconds = game.GetTiliLeftTime();
    if (player.tiLi >= limit)
        return;
    int64_t now = Clock::Now(), away = player.leftTime > 0 ? std::max<int64_t>(0, now - player.curTime) : 0;
    player.tiLi = int(std::min<int64_t>(limit, player.tiLi + away / seconds));
    player.leftTime = player.tiLi < limit ? seconds : 0;
    player.curTime = now - away % seconds;
    game.UIInfo.tiLi = player.tiLi;
    game.playInfo.Save();
}

// The seconds to the next point; none is on its way at the limit.
int64_t MainUI::UpdateTiLi() {
    GameData& game = GameData::Instance();
    PlayInfo& player = *game.playInfo;
    if (player.tiLi >= player.GetLimitMaxTiLi())
        return player.leftTime = 0;
    // The device's clock may have been put back.
    if (player.leftTime < 1 || player.curTime > Clock::Now())
        game.playInfoCtl.AwaitTiLi();
    int64_t left = player.leftTime + player.curTime - Clock::Now();
    if (left < 1) {
        ++player.tiLi;
        game.playInfoCtl.AwaitTiLi();
        game.playInfo.Save();
        game.playInfoCtl.AddTiLiNum(1);
    }
    return std::max<int64_t>(1, left);
}

// The seconds for which stamina is still endless.
int64_t MainUI::UpdateInfiniteTiliTime() {
    auto& player = GameData::Instance().playInfo;
    if (player->infiniteTiliTime == 0)
        return 0;
    int64_t left = player->infiniteTiliTime - Clock::Since(player->infTiliStartTime);
    if (left >= 1)
        return left;
    player->infiniteTiliTime = 0;
    player.Save();
    EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
    return 0;
}
