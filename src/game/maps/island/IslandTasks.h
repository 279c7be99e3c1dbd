#pragma once

#include <string>
#include <vector>

#include "game/core/ItemReawrdInfo.h"
#include "game/maps/island/IsolaExcelData.h"
#include "game/maps/island/LandActivityInfo.h"

// What is to be done on an island: the main tasks, and what the two traders want.
class IslandTasks : public Lookups {
public:
    static List<LandMainTaskInfo> GetCurLandMainTaskInfos();
    static Rec<LandMainTaskInfo> GetMainTaskInfo(int taskId);
    // Gives those that follow a finished one, and answers them.
    static List<LandMainTaskState> UpdateMainTaskInfo(int frontId);
    // Those that can be done on this visit
    static int CountAll();
    // Gives what an update has added to follow tasks that were done before.
    static void CatchUp();
    static void UpdateMainTaskOneComplete(int itemId);
    static void UpdateMainTaskNpcExchange();
    static void UpdateFixItemTask(int itemId);
    static Rec<LandMainTaskState> GetTaskState(int repairedItem);
    static void RemoveMainTask(const Rec<LandMainTaskState>& task);
    static void UpdateMainTaskCompleReward(bool isFree, int state);
    static std::string PictureOf(const LandMainTaskInfo& row);
    static std::string NameOf(const LandMainTaskInfo& row);
    // For all of them
    static const std::vector<ItemReawrdInfo>& TaskGift();
    // What was earned with them and not taken yet, also with those that would have been given next; the island's own stamina is of no
    // use when it goes.
    static std::vector<ItemReawrdInfo> TaskRewardsLeft();

    // The two traders
    static std::string PictureOf(int trader);
    static std::string NameOf(int trader);
    static Rec<LandExChangeTaskInfo> GetLandExchangTaskInfo(int taskId);
    static void UpdateNpcTask(int trader);
    static bool UpdateNpcTaskByType(int trader);
    static void UpdateNpcTaskComplete();

private:
    static void RewardAll();
};
