#pragma once

#include "engine/draw/Label.h"
#include "game/core/TaskModel.h"
#include "game/screen/BaseMainUI.h"
#include "game/ui/PopupQueue.h"

// The main map's display. While it is there, stamina comes back, a point at a time up to the player's limit.
class MainUI : public BaseMainUI {
public:
    static constexpr int kStoryPopup = 1, kTaskPopup = 2;

    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;
    void OpenTaskDialog(int taskId);
    void ClickSettingBtn();
    void ClickPreviewBtn();
    // What has come back while nobody counted.
    static void RefreshLeftTime();

protected:
    void UpdateCounters() override;
    Object* CounterOf(const std::string& itemId) const override;

private:
    void PlayStoryEvent(const EventData& event);

    // Task bar
    void UpdateTaskEvent(const EventData& event);
    void ReciveTask(const EventData&) { UpdateAddTask(); }
    void UpdateAddTask();
    void UpdateTaskItem(Object* item, const TaskStateInfo& task);

    // Once a second, while there is something to count
    Task StartCountTime();
    static int64_t UpdateTiLi();
    int64_t UpdateInfiniteTiliTime();
    void ShowTiLi();

    void UpdatePreviewBtn();
    void TellShortage(const EventData& event);

    Ref<PopupQueue> m_popups;
    Ref<Object> m_taskBar = Child("tasks");
    Ref<Object> m_preview = Child("previewBtn");
    TaskRef m_Ienumer;
    Ref<Text> m_freshTiLi = Child("tili/fresh/time");
    Ref<Text> m_level = Child("head/star/level");
    Ref<Text> m_exp = Child("head/bar/text");
    Ref<Text> m_stamina = Child("tili/num");
    Ref<Text> m_energy = Child("nengliang/num");
    Ref<Text> m_coins = Child("gold/num");
    Ref<Text> m_gems = Child("zuanshi/num");
};
