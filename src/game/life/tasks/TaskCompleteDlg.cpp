/*
 * Shows one or more finished tasks on a single card and pays for them when the button is clicked.
 * UpdateDlg has to run first: it keeps the task ids, and the click works the rewards out again
 * from those. Both go through RewardsOf, so what is shown and what is granted are added up the
 * same way. The click grants first, then closes, queues the popups that follow, and last reports
 * the tasks to TaskModel.
 */
#include "game/life/tasks/TaskCompleteDlg.h"

#include <algorithm>
#include <map>

#include "engine/anim/Tween.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Arrange.h"
#include "engine/widgets/FillRow.h"
#include "game/core/ItemIds.h"
#include "game/core/TaskModel.h"
#include "game/core/Texts.h"
#include "game/life/tasks/TaskDialog.h"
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
        case kBuildStatue: return row.taskIcon == ItemIds::frog ? 275 : 277;
        default: return 300;
    }
}

// Adds up the rewards of all tasks by item, in the order in which the items first appear. Two
// tasks that pay 5 and 10 of the same item give one entry of 15.
static std::vector<ItemReawrdInfo> RewardsOf(const std::vector<int>& taskIds) {
    std::vector<ItemReawrdInfo> all;
    for (int taskId : taskIds)
        for (const ItemReawrdInfo& reward : TaskModel::RewardsOf(taskId)) {
            auto same = std::ranges::find(all, reward.itemId, &ItemReawrdInfo::itemId);
            if (same == all.end())
                all.push_back(reward);
            else
                same->itemNum += reward.itemNum;
        }
    return all;
}

// Many that are done at once stand side by side all the same.
static void ShrinkToFit(Object& icons, int count) {
    const Arrange& row = *icons.Get<Arrange>();
    // Icons are taken to be as wide as the row is high. With a row of 500 by 100 and a gap of 20,
    // five icons need 5 * 120 - 20 = 580, so the scale is about 0.86; three need 340 and keep
    // scale 1.
    const float each = icons.Size().y + row.gap;
    icons.SetLocalScale(std::min(1.f, icons.Size().x / (float(count) * each - row.gap)));
}

void TaskCompleteDlg::UpdateDlg(std::vector<int> taskIds) {
    constexpr int kSeveral = 177201;
    m_taskIds = std::move(taskIds);
    Object& icons = At<Object>("view/icons");
    bool wakes = false;
    FillRow(icons, m_taskIds, [&](Object& icon, int taskId) {
        Rec<TaskInfo> row = TaskModel::RowOf(taskId);
        wakes = wakes || row->taskType == kWakeStatue || row->taskType == kBuildFarm;
        icon.Get<Image>()->SetPicture(TaskDialog::PictureOf(*row));
    });
    ShrinkToFit(icons, int(m_taskIds.size()));
    Sounds::Play(wakes ? "role_jihuo" : "quest_completed");
    // The list must hold at least one id, as front() on an empty one is undefined.
    const int title = m_taskIds.size() > 1 ? kSeveral : TitleOf(*TaskModel::RowOf(m_taskIds.front()));
    At<Label>("view/caitiao/title").SetText(Texts::Of(title));
    Spin(Owner().Find("view/rays"), 24);
    Rewards::Show(Owner().Find("view/rewards"), RewardsOf(m_taskIds), 0.35f);
}

// Some tasks are followed by a look at the friend whom they lead to. What is for sale waits until all has been told.
static void QueueWhatFollows(const TaskInfo& row) {
    constexpr int kRoleMerge = 41, kRoleOffer = 38, kTeachesFriends = 2130;
    static const std::map<std::string, int> kFriendOfStatue{
        {"590", 30}, {"690", 40}, {"800", 50}, {"810", 51}, {"861", 52}, {"862", 53},
        {"863", 54}, {"864", 55}, {"865", 56}, {"866", 57}, {"867", 58}, {"868", 59}};
    if (row.taskId == kTeachesFriends)
        PopupQueue::AskFor({kRoleMerge, kRoleMerge}, PopupQueue::kStays);
    // The icon alone isn't enough: the friend is looked up by it, but only a task of type
    // kWakeStatue brings the offer.
    if (auto statue = kFriendOfStatue.find(row.taskIcon); row.taskType == kWakeStatue && statue != kFriendOfStatue.end()) {
        PopupQueue::DropFromList(kRoleOffer);  // one of these bundles waits at a time
        PopupQueue::AskFor({kRoleOffer, statue->second}, PopupQueue::kStays);
    }
}

void TaskCompleteDlg::ClickBtnEvent() {
    // The flag is set by the first click and never cleared here, so further clicks pay nothing.
    if (std::exchange(isClick, true))
        return;
    // Paid and gone in one frame: a restart finds neither it nor a second reward.
    const auto rewards = RewardsOf(m_taskIds);
    Rewards::Grant(rewards);
    Rewards::Fly(rewards, Owner().Find("view/rewards")->Position());
    CloseAction();
    for (int taskId : m_taskIds)
        QueueWhatFollows(*TaskModel::RowOf(taskId));
    TaskModel::Instance().MainTasksComplete(m_taskIds);
}
