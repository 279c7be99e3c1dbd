/*
 * Supplies the daily tasks to the shared list panel and paints the row of reward chests. The
 * dialog keeps no state of its own: ShowProgress repaints every chest from DailyTaskModel, and a
 * tap asks that model whether the chest can be taken.
 */
#include "game/tasks/TaskDailyDialog.h"

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/CommonUtils.h"
#include "game/tasks/DailyTaskModel.h"
#include "game/ui/BaseDialog.h"

COMPONENT(TaskDailyDialog, Component, ClickGetReward);

Goals::List TaskDailyDialog::Shown() const { return DailyTaskModel::Instance().InOrder(); }

void TaskDailyDialog::Fill(TaskItem& row, const Rec<Goal>& goal) { row.UpdateItemInfo(DailyTaskModel::Instance(), goal); }

int TaskDailyDialog::SecondsLeft() const { return CommonUtils::GetDayFreshLeft(); }

void TaskDailyDialog::ShowProgress() {
    const DailyTaskModel& model = DailyTaskModel::Instance();
    const DailyStateInfo& state = *model.dailyStateInfo;
    Object* row = Owner().Find("chests");
    for (int day = 0; day < DailyStateInfo::chests; ++day) {
        // One index serves the cell and both state arrays, so the children of "chests" must stand
        // in the order of the days. It counts from 0, and day 0 is labelled 1.
        Object* chest = row->ChildAt(day);
        int now = state.rewards[size_t(day)];
        chest->Find("icon")->Get<Image>()->SetPicture(GameModelManager::Instance().IconOf(state.dailyRewards[size_t(day)]));
        // Claimable and Taken share the free plate; the light and the check below tell them apart.
        chest->Find("plate")->Get<Image>()->SetPicture(now == DailyStateInfo::Locked ? "skin/cell_locked" : "skin/cell_free");
        chest->Find("day/num")->Get<Label>()->SetText(ToText(day + 1));
        chest->Find("light")->SetActive(now == DailyStateInfo::Claimable);
        chest->Find("check")->SetActive(now == DailyStateInfo::Taken);
        chest->Find("chose")->SetActive(day == model.CurrentChest());
    }
}

void TaskDailyDialog::ClickGetReward(int day) {
    auto* dialog = Owner().GetUp<BaseDialog>();
    Object* chest = Owner().Find("chests")->ChildAt(day);
    const auto& items = DailyTaskModel::Instance().dailyStateInfo->dailyRewards;
    // An empty string means that nothing was handed over, and the tap then explains what the chest
    // holds.
    if (std::string item = DailyTaskModel::Instance().TakeChest(day); !item.empty())
        dialog->FlyItemToUIShip(chest->Find("icon"), item, 1);
    else
        dialog->ClickDescPage(GameModelManager::Instance().GetItemInfoById(items.at(size_t(day))), chest);
}
