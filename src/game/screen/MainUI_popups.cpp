#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Slider.h"
#include "game/board/TaskDialog.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/screen/MainUI.h"
#include "game/ui/StoryDialogNew.h"
#include "game/ui/TaskCompleteDlg.h"

void MainUI::PlayStoryEvent(const EventData& event) {
    constexpr int kToldAgain = 2310;
    const int* id = event.data.If<int>();
    const auto& told = GameData::Instance().playInfo->storyList;
    if (id && (*id == kToldAgain || std::find(told.begin(), told.end(), *id) == told.end()))
        Queue({Popup::Story, *id});
}

void MainUI::Queue(Popup popup) {
    if (std::find(m_popups.begin(), m_popups.end(), popup) != m_popups.end())
        return;
    m_popups.push_back(popup);
    if (!m_opening.Running())
        m_opening = Start(OpenPopups());
}

Task MainUI::OpenPopups() {
    auto covered = [] {
        Object* canvas = Scene::Find("Canvas");
        return canvas->Find("guideDlg") || canvas->Find("StroyDialogNew") || canvas->Find("TaskCompDlg") || DialogManager::IsOpen("LevelDialog");
    };
    while (!m_popups.empty()) {
        co_await Seconds(1);
        if (covered())
            continue;
        Popup next = m_popups.front();
        m_popups.pop_front();
        Open(next);
    }
}

void MainUI::Open(Popup popup) {
    if (popup.kind == Popup::Story) {
        DialogManager::Open<StoryDialogNew>("StroyDialogNew", "")->UpdateBySotryId(popup.id);
        GameData& game = GameData::Instance();
        game.playInfoCtl.AddStoryId(popup.id);
        game.playInfo.Save();
        return;
    }
    auto* dialog = DialogManager::Open<TaskCompleteDlg>("TaskCompDlg", "quest_completed");
    dialog->UpdateDlg(popup.id);
    dialog->closeCallBack = [self = Ref<MainUI>(this)](int taskId) {
        TaskModel::Instance().MainTaskComplete(taskId);
        if (self)
            self->UpdateAddTask();
    };
}

// Task bar

void MainUI::UpdateTaskEvent(const EventData& event) {
    if (const auto* task = event.data.If<Rec<TaskStateInfo>>())
        if (Object* item = m_taskBar->Find(ToText((*task)->taskId))) {
            UpdateTaskItem(item, **task);
            PunchScale(item, 0.12f, 0.2f);
        }
}

void MainUI::UpdateAddTask() {
    m_taskBar->DestroyChildren();
    for (const auto& [taskId, task] : TaskModel::Instance().taskStateDic) {
        if (!TaskModel::RowOf(taskId))
            continue;
        Object* item = Layouts::Create("taskItem", m_taskBar);
        item->SetName(ToText(taskId));
        item->Get<Button>()->argument = ToText(taskId);
        UpdateTaskItem(item, *task);
    }
}

void MainUI::UpdateTaskItem(Object* item, const TaskStateInfo& task) {
    Rec<TaskInfo> row = TaskModel::RowOf(task.taskId);
    int done = std::min(task.completeTime, row->jindu);
    item->Find("icon")->Get<Image>()->SetPicture("itemIcon/" + GameModelManager::Instance().GetPicByItemId(row->taskIcon));
    item->Find("text")->Get<Label>()->SetText(CommonUtils::WithSprites(ToInt(row->namestr)));
    item->Find("bar")->Get<Slider>()->SetValue(float(done) / float(row->jindu));
    item->Find("bar/text")->Get<Label>()->SetText(ToText(done) + "/" + ToText(row->jindu));
    if (TaskModel::Instance().IsComplete(task))
        Queue({Popup::TaskDone, task.taskId});
}

void MainUI::OpenTaskDialog(int taskId) {
    if (auto* dialog = DialogManager::Open<TaskDialog>("taskdialog"))
        dialog->UpdateTaskInfo(taskId);
}
