// What work costs on the main map: the player's stamina, and a worker as long as it lasts.

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "game/board/VideoPause.h"
#include "game/board/Workers.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/land/ItemCreateManager.h"
#include "game/net/Platfrom.h"

// Supplies the main map with what work costs there. Stamina is checked and spent in the player's
// record, and workers are found, sent, moved and released in the same place. Staff() and Videos()
// each hand out one object that lives as long as the program. Sending and releasing a worker both
// dispatch UPDATEPLAYLEVELEXP, so that its listeners learn of the change.
static PlayInfoCtl& Player() { return GameData::Instance().playInfoCtl; }

// An amount of zero or less is affordable without asking the player's record.
bool ItemCreateManager::HasStamina(int amount) { return amount < 1 || Player().GetTiLiIsEnough(amount); }

void ItemCreateManager::SpendStamina(int amount, Vec3) { Player().CostTiLi(amount); }

namespace {
class PlayersWorkers : public Workers {
public:
    bool Exist() const override { return true; }
    bool AnyFree() const override { return Player().GetFreeWorkNum() > 0; }
    Rec<WorkerInfo> At(const std::string& cell) const override { return Player().GetWorkerInfoByLocal(cell); }
    // Ask AnyFree first: the worker that comes back is written to at once, so there has to be one.
    Rec<WorkerInfo> Send(const std::string& cell, int seconds) override {
        Rec<WorkerInfo> worker = Player().GetFreeTimeWorker();
        worker->state = 1;
        worker->position = cell;
        worker->leftTime = seconds;
        GameData::Instance().playInfo.Save();
        EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
        return worker;
    }
    void Move(const Rec<WorkerInfo>& worker, const std::string& cell) override { Player().MoveWorker(worker, cell); }
    // One who was hired for a time may have left meanwhile, and another has his number.
    void Release(const Rec<WorkerInfo>& worker) override {
        if (Holds(GameData::Instance().playInfo->workers, worker))
            Player().ResetWorkerState(worker->workerId);
        // Goes out even if the worker had already left the list and nothing was reset.
        EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
    }
};

class BuildVideos : public VideoPause {
public:
    bool IsOver() const override { return GameData::Instance().playInfo->IsCanPlayBuildVideo(); }
    // The length of the pause and its start belong together, so both are set before the one save.
    void Begin() override {
        auto& player = GameData::Instance().playInfo;
        player->playCdTime = Platfrom::Instance().GetMainBuildVideoTime();
        player->cdStartTime = Clock::Now();
        player.Save();
    }
};
}

Workers& ItemCreateManager::Staff() {
    static PlayersWorkers workers;
    return workers;
}

VideoPause& ItemCreateManager::Videos() {
    static BuildVideos pause;
    return pause;
}
