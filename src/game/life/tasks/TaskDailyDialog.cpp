#include "game/life/tasks/TaskDailyDialog.h"

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "game/core/CommonUtils.h"
#include "game/life/tasks/DailyTaskModel.h"
#include "game/ui/BaseDialog.h"
#include "game/ui/RewardCell.h"

COMPONENT(TaskDailyDialog, Component);

void TaskDailyDialog::OnCreate() {
    constexpr float kTilt = 4;
    Object* row = Owner().Find("chests");
    for (int day = 1; day < DailyStateInfo::chests; ++day)
        row->ChildAt(0)->Copy(row)->SetLocalRotation(day % 2 ? kTilt : -kTilt);
}

Goals::List TaskDailyDialog::Shown() const { return DailyTaskModel::Instance().InOrder(); }

void TaskDailyDialog::Fill(TaskItem& row, const Rec<Goal>& goal) { row.UpdateItemInfo(DailyTaskModel::Instance(), goal); }

int64_t TaskDailyDialog::End() const { return Clock::Now() + CommonUtils::GetDayFreshLeft(); }

static RewardCell::State StateOf(int chest) {
    switch (chest) {
        case DailyStateInfo::Claimable: return RewardCell::Ready;
        case DailyStateInfo::Taken: return RewardCell::Taken;
        default: return RewardCell::Waiting;
    }
}

void TaskDailyDialog::ShowProgress() {
    const DailyTaskModel& model = DailyTaskModel::Instance();
    const DailyStateInfo& state = *model.dailyStateInfo;
    for (int day = 0; day < DailyStateInfo::chests; ++day) {
        Object* chest = Owner().Find("chests")->ChildAt(day);
        auto cell = chest->Get<RewardCell>();
        cell->Show(model.GiftOf(day), StateOf(state.rewards[size_t(day)]));
        cell->take = [this, day, chest] { TakeChest(day, chest); };
        chest->Find("num")->SetActive(false);  // there is one of each
        chest->Find("mark/num")->Get<Label>()->SetText(ToText(day + 1));
        chest->Find("mark")->Get<Image>()->SetPicture(day == model.CurrentChest() ? "skin/disc_done" : "skin/disc");
    }
}

void TaskDailyDialog::TakeChest(int day, Object* chest) {
    ItemReawrdInfo gift = DailyTaskModel::Instance().GiftOf(day);
    if (!DailyTaskModel::Instance().TakeChest(day).empty())
        Owner().GetUp<BaseDialog>()->Give(gift, chest->Position());
}
