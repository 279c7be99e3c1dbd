#include "game/life/tasks/TaskCompleteDlg.h"

#include <map>

#include "engine/anim/Tween.h"
#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/core/EventManager.h"
#include "game/core/TaskModel.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"

COMPONENT(TaskCompleteDlg, BaseDialog, ClickBtnEvent);

namespace {
constexpr int kWakeStatue = 3, kBuildFarm = 15, kBuildStatue = 16;  // types of tasks
}

static int TitleOf(const TaskInfo& row) {
    switch (row.taskType) {
        case kWakeStatue: return 276;
        case kBuildFarm: return 271;
        case kBuildStatue: return row.taskIcon == "1029" ? 275 : 277;
        default: return 300;
    }
}

void TaskCompleteDlg::UpdateDlg(int taskId) {
    m_taskId = taskId;
    Rec<TaskInfo> row = TaskModel::RowOf(taskId);
    bool wakes = row->taskType == kWakeStatue || row->taskType == kBuildFarm;
    Sounds::Play(wakes ? "role_jihuo" : "quest_completed");
    Owner().Find("view/icon")->Get<Image>()->SetPicture(ItemRows::IconOf(row->taskIcon));
    TextAt("view/caitiao/title")->SetText(Texts::Of(TitleOf(*row)));
    Spin(Owner().Find("view/rays"), 24);
    Rewards::Show(Owner().Find("view/rewards"), TaskModel::RewardsOf(taskId), 0.35f);
}

// Some tasks are followed by a look at the friend whom they lead to. What is for sale waits until all has been told.
static void QueueWhatFollows(const TaskInfo& row) {
    constexpr int kRoleMerge = 41, kRoleOffer = 38, kTeachesFriends = 2130;
    static const std::map<std::string, int> kFriendOfStatue{
        {"590", 30}, {"690", 40}, {"800", 50}, {"810", 51}, {"861", 52}, {"862", 53},
        {"863", 54}, {"864", 55}, {"865", 56}, {"866", 57}, {"867", 58}, {"868", 59}};
    auto popups = Scene::Find<PopupQueue>();
    auto queue = [=](int popup, int data, PopupQueue::Rank rank) {
        if (popups && !popups->IsInDlg(popup, data))
            popups->AddDlgToList({popup, data}, rank);
    };
    if (row.taskId == kTeachesFriends)
        queue(kRoleMerge, kRoleMerge, PopupQueue::Answer);
    if (auto statue = kFriendOfStatue.find(row.taskIcon); row.taskType == kWakeStatue && statue != kFriendOfStatue.end())
        queue(kRoleOffer, statue->second, PopupQueue::Bundle);
}

void TaskCompleteDlg::ClickBtnEvent() {
    if (std::exchange(isClick, true))
        return;
    // Paid and gone in one frame: a restart finds neither it nor a second reward.
    Rewards::Grant(TaskModel::RewardsOf(m_taskId));
    Rewards::Fly(TaskModel::RewardsOf(m_taskId), Owner().Find("view/rewards")->Position());
    QueueWhatFollows(*TaskModel::RowOf(m_taskId));
    TaskModel::Instance().MainTaskComplete(m_taskId);
    CloseAction();
}
