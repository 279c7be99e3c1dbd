#pragma once

#include <functional>

#include "game/core/TaskModel.h"
#include "game/ui/BaseDialog.h"

// What a task of the story asks for and why, how far it has come, and what it pays. Its button shows the player where to
// go on.
class TaskDialog : public BaseDialog {
public:
    void UpdateTaskInfo(int taskId);
    void ClicklXunZhao();
    void ClickShuoMing();
    // Shows the player where to go on with it.
    static void Lead(const TaskInfo& task);
    // The cell of the main map on which that is, or ""
    static std::string GoalOf(const TaskInfo& task);
    // The level for which it waits, because nothing gives what it asks for before, and what lies there isn't enough to begin with. 0 for
    // all others.
    static int AwaitedLevel(const TaskInfo& task);
    // What it is about; of a street that comes home house by house, the one whose turn it is
    static std::string PictureOf(const TaskInfo& task);
    // "1/3", or that one more is wanted of what lies there already
    static std::string ProgressOf(const TaskInfo& task, int done);
    // The thing for which the fairy town waits now; none while something can be built there.
    static inline std::function<std::string()> townWants = [] { return std::string(); };
    // The thing whose house is the next to be built there, whether it lies on the land or has been sent home
    static inline std::function<std::string()> townBuilds = [] { return std::string(); };

private:
    void ShowWish(int taskId);
    void ShowRewards();
    void ShowChain();

    Rec<TaskInfo> m_taskInfo;
};
