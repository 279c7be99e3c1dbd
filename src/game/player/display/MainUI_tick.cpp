#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/draw/Image.h"
#include "game/board/BaseItem.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/TimeUtil.h"
#include "game/land/ItemCreateManager.h"
#include "game/player/display/MainUI.h"

void MainUI::EachSecond() {
    Object* countdown = freshTiLi->Owner().Parent();
    int64_t endless = UpdateInfiniteTiliTime(), next = UpdateTiLi();
    countdown->SetActive(endless + next > 0);
    bool quicker = endless < 1 && GameData::Instance().IsInSpeedUpState();
    countdown->Get<Image>()->SetPicture(quicker ? "skin/pill_blue" : "skin/pill_dark");
    freshTiLi->SetText(TimeUtil::FormatTime(int(endless > 0 ? endless : next)));
    countdown->Find("fast")->SetActive(endless == 0 && GameData::Instance().IsInSpeedUpState());
    UpdateWorkerBox();
    ShowWorkers();
    Hooks::eachSecond();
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
    auto time = workBox->Find("time");
    time->SetActive(hired && left >= 0);
    if (time->Active())
        time->At<Label>("timeText").SetText(TimeUtil::FormaTimeToEntrance(int(left)));
}

static bool IsBusy(const WorkerInfo& worker) {
    auto* board = ItemCreateManager::Instance();
    const Object* item = board->GetItemByLocal(worker.position);
    if (item && item->Get<BaseItem>()->HasWorker())
        return true;
    return std::ranges::any_of(board->Owner().AllDown<BaseItem>(), [&](const BaseItem* large) {
        return large->HasWorker() && large->Tile()->localPos == worker.position;  // the big mine stands on no cell
    });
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

void MainUI::RefreshLeftTime() { GameData::Instance().UIInfo.tiLi += GameData::Instance().playInfo->TakeTiLi(); }

// Also while the game is closed, and on other maps: what is given there comes on top of it.
static const bool s_comesBackAnywhere = [] {
    Hooks::gameReady.Add(Heard::Last, MainUI::RefreshLeftTime);  // when it is known how fast it comes
    Hooks::newDay.Add(Heard::First, MainUI::RefreshLeftTime);    // before the day's gifts
    Hooks::eachSecondAnywhere.Add(MainUI::RefreshLeftTime);
    return true;
}();

// The seconds to the next point; none is on its way at the limit. The device may have slept for hours since the last look.
int64_t MainUI::UpdateTiLi() {
    GameData& game = GameData::Instance();
    PlayInfo& player = *game.playInfo;
    if (int points = player.TakeTiLi())
        game.playInfoCtl.AddTiLiNum(points);
    return player.leftTime ? std::max<int64_t>(1, player.leftTime - Clock::Since(player.curTime)) : 0;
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
