/*
 * Shows the icon and rewards of a finished task and pays them at the first tap. UpdateDlg has to
 * come before that tap, which pays for the id kept there, hands it to the callback and closes the
 * dialog.
 */
#include "game/ui/TaskCompleteDlg.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/GameModelManager.h"
#include "game/core/TaskModel.h"
#include "game/ui/Rewards.h"

COMPONENT(TaskCompleteDlg, BaseDialog, ClickBtnEvent);

static std::vector<ItemReawrdInfo> RewardsOf(int taskId) {
    std::vector<ItemReawrdInfo> rewards;
    // "5,10;7,1" becomes {5, 10} and {7, 1}. An entry without exactly two parts is skipped, and an
    // unknown task gives an empty list.
    if (Rec<TaskInfo> row = TaskModel::RowOf(taskId))
        for (const std::string& entry : Split(row->rewards, ';'))
            if (auto parts = Split(entry, ','); parts.size() == 2)
                rewards.push_back({ToInt(parts[0]), ToInt(parts[1])});
    return rewards;
}

void TaskCompleteDlg::UpdateDlg(int taskId) {
    m_taskId = taskId;
    if (Rec<TaskInfo> row = TaskModel::RowOf(taskId))
        Owner().Find("view/icon")->Get<Image>()->SetPicture(GameModelManager::Instance().IconOf(row->taskIcon));
    Spin(Owner().Find("view/rays"), 24);
    Rewards::Show(Owner().Find("view/rewards"), RewardsOf(taskId), 0.35f);
}

void TaskCompleteDlg::ClickBtnEvent() {
    // Sets the flag and returns its old value in one step, so further taps while the dialog closes
    // pay nothing.
    if (std::exchange(isClick, true))
        return;
    Rewards::Grant(RewardsOf(m_taskId));
    Rewards::Fly(RewardsOf(m_taskId), Owner().Find("view/rewards")->Position());
    // Paid and gone in one frame: a restart finds neither it nor a second reward.
    if (closeCallBack)
        closeCallBack(m_taskId);
    CloseAction();
}
