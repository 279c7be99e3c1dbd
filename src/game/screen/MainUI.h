#pragma once

#include <deque>

#include "engine/draw/Label.h"
#include "game/core/TaskModel.h"
#include "game/screen/BaseMainUI.h"

// The main map's display. While it is there, stamina comes back, a point at a time up to the player's limit.
class MainUI : public BaseMainUI {
public:
    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;
    void OpenTaskDialog(int taskId);
    void ClickSettingBtn();
    // What has come back while nobody counted.
    static void RefreshLeftTime();

protected:
    void UpdateCounters() override;
    Object* CounterOf(const std::string& itemId) const override;

private:
    // What pops up comes one after another, when nothing else covers the map.
    struct Popup {
        enum Kind { Story, TaskDone } kind;
        int id;
        bool operator==(const Popup&) const = default;
    };
    void Queue(Popup popup);
    Task OpenPopups();
    void Open(Popup popup);
    void PlayStoryEvent(const EventData& event);

    // Task bar
    void UpdateTaskEvent(const EventData& event);
    void ReciveTask(const EventData&) { UpdateAddTask(); }
    void UpdateAddTask();
    void UpdateTaskItem(Object* item, const TaskStateInfo& task);

    Task StartCountTime();
    void TellShortage(const EventData& event);

    std::deque<Popup> m_popups;
    TaskRef m_opening;
    Ref<Object> m_taskBar = Child("tasks");
    TaskRef m_Ienumer;
    Ref<Text> m_freshTiLi = Child("tili/fresh/time");
    Ref<Text> m_level = Child("head/star/level");
    Ref<Text> m_exp = Child("head/bar/text");
    Ref<Text> m_stamina = Child("tili/num");
    Ref<Text> m_energy = Child("nengliang/num");
    Ref<Text> m_coins = Child("gold/num");
    Ref<Text> m_gems = Child("zuanshi/num");
};
