#pragma once

#include <map>

#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "game/core/EventManager.h"
#include "game/core/TaskModel.h"
#include "game/life/tasks/GoalLight.h"

// The story's tasks at the edge of the main map: the next one with the way there, the others folded behind it. One that is
// done gets its moment as soon as nothing else covers the map. What the small tasks beside the story have reached is told
// here too.
class TaskBar : public Component {
public:
    static constexpr int taskDone = 2;  // the popup

    void OnCreate() override;
    void OnShow() override;
    void OnHide() override { Hear(false); }
    void OpenTaskDialog(int taskId);
    void Go(int taskId);
    void ToggleMore();

private:
    void Hear(bool on);
    void UpdateTaskEvent(const EventData& event);
    void TaskCompleteFun(const EventData& event);
    void ReciveTask(const EventData&);
    void FriendCame(const EventData& event);
    void TasksComplete(const EventData& event);
    void FunctionOpened(const EventData& event);
    void LevelTaken(const EventData&);

    int PlaceOf(int taskId) const;
    void FindAwaited();
    void UpdateAddTask(bool areNew);
    void BringForward();
    void AddTask(int taskId);
    void ShowFirst();
    void UpdateTaskItem(Object* item, const TaskStateInfo& task);
    void UpdateProgress();
    static bool TakeDone(int taskId);

    int m_page = 0;      // 0 while folded
    std::map<int, int> m_awaited;  // tasks that wait for a level, and for which
    int64_t m_gone = 0;  // when the matter of what is done is (PopupQueue.h)
    Ref<GoalLight> m_light;
};
