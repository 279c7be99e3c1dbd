#include "game/ui/TaskCompleteDlg.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/TaskModel.h"

COMPONENT(TaskCompleteDlg, BaseDialog, ClickBtnEvent);

using Rewards = std::vector<std::pair<std::string, int>>;

static Rewards RewardsOf(int taskId) {
    Rewards rewards;
    if (Rec<TaskInfo> row = TaskModel::RowOf(taskId))
        for (const std::string& entry : Split(row->rewards, ';'))
            if (auto parts = Split(entry, ','); parts.size() == 2)
                rewards.emplace_back(parts[0], ToInt(parts[1]));
    return rewards;
}

void TaskCompleteDlg::UpdateDlg(int taskId) {
    m_taskId = taskId;
    auto show = [](Object* image, const std::string& id) {
        image->Get<Image>()->SetPicture("itemIcon/" + GameModelManager::Instance().GetPicByItemId(id));
    };
    if (Rec<TaskInfo> row = TaskModel::RowOf(taskId))
        show(Owner().Find("view/icon"), row->taskIcon);
    RotateTo(Owner().Find("view/rays"), 360, 24).SetEase(Ease::Linear).SetLoops(-1);
    Object* list = Owner().Find("view/rewards");
    Object* model = list->ChildAt(0);
    for (const auto& [id, count] : RewardsOf(taskId)) {
        Object* cell = model->Copy(list);
        show(cell->Find("icon"), id);
        cell->Find("num")->Get<Label>()->SetText("+" + ToText(count));
    }
    model->SetActive(false);
}

void TaskCompleteDlg::ClickBtnEvent() {
    if (std::exchange(isClick, true))
        return;
    auto& game = GameData::Instance();
    auto& profile = game.playInfo;
    Vec3 from = Owner().Find("view/rewards")->Position();
    for (const auto& [id, count] : RewardsOf(m_taskId)) {
        if (id == "2015")
            profile->gold += count;
        else if (id == "2075")
            profile->zuanShi += count;
        else if (id == "2077")
            profile->curExp += count;
        else if (id == "2078")
            profile->tiLi += count;
        Hooks::rewardFlies(id, from, count);
    }
    profile.Save();
    // Paid and gone in one frame: a restart finds neither it nor a second reward.
    if (closeCallBack)
        closeCallBack(m_taskId);
    CloseAction();
}
