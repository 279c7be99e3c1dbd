#pragma once

#include <string>
#include <vector>

#include "game/core/Hook.h"
#include "game/core/ItemReawrdInfo.h"
#include "game/core/Saved.h"
#include "game/core/rows/TaskInfo.h"

// A task that the player works on, and how often it has counted.
struct TaskStateInfo {
    int taskId = 0;
    int completeTime = 0;
    RECORD(TaskStateInfo, taskId, completeTime);
};

// The main tasks that are under way. They come with stories and count what the player does; who watches them finds out
// when one is complete.
class TaskModel {
public:
    static TaskModel& Instance();

    Saved<Dict<int, Rec<TaskStateInfo>>> taskStateDic{
        "TaskStateDic", WhenMissing::CreateEmpty, {22, "taskDicKeyList", "taskDicValueList", WhenAbsent::Clear}};

    void CreateTaskInfo(int taskId);
    void RemoveTask(int taskId);
    // Removes it and begins the story that follows. False when there is none.
    bool MainTaskComplete(int taskId) { return MainTasksComplete({taskId}); }
    // All are gone before anybody hears of the first, and each story begins whatever the others did.
    bool MainTasksComplete(const std::vector<int>& taskIds);
    // Something has happened that tasks of a type count. Most of them list the items that they mean.
    void Count(int type, const std::string& itemId);
    // What the story asks for outside the map is done, whichever map the player is on. Nothing when it isn't asked for.
    void Finish(int taskId);

    // The clouds over a land have parted, which some tasks ask for by their numbers.
    void LandOpened();

    static Rec<TaskInfo> RowOf(int taskId);
    static std::vector<ItemReawrdInfo> RewardsOf(int taskId);
    // Whether the land has none of it any more, nor any under its clouds.
    static inline Hook<bool(const std::string& itemId)> isGone;
    // A later part of the game knows that what it asks for was done before it came.
    static inline Hook<bool(const TaskInfo& task)> isDone;
    // Begins the story that a finished task leads to, if there is one.
    static inline Hook<bool(int taskId)> storyFollows;
    // Counted often enough, or impossible by now: the friend is here already, the trees are gone, all land is open.
    bool IsComplete(const TaskStateInfo& task) const;

    // How far it has come, from 0 to 1, with what is begun of the next that counts
    float ShareOf(const TaskStateInfo& task) const;
    // Whoever looks after such things adds how much is done of as many as are still wanted: half a rock is 0.5.
    static inline Hook<float(const TaskInfo& task, int wanted)> begun;
    // And tells whenever one comes further. Those who show it ask a moment later, when it is saved.
    static inline Hook<void()> comesFurther;

private:
    TaskModel();
    void Advance(const Rec<TaskStateInfo>& task);
};
