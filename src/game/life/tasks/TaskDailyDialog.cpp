/*
 * Fills the goals panel with the daily tasks and runs the track of chests that belongs to them.
 * All state lives in DailyTaskModel: the track asks for it through the callbacks set in OnCreate,
 * and ShowProgress hands over the gifts and the position.
 */
#include "game/life/tasks/TaskDailyDialog.h"

#include "engine/core/Clock.h"
#include "game/core/CommonUtils.h"
#include "game/life/tasks/DailyTaskModel.h"

COMPONENT(TaskDailyDialog, GoalsPanel);

static DailyTaskModel& Model() { return DailyTaskModel::Instance(); }

static RewardCell::State StateOf(int chest) {
    switch (Model().dailyStateInfo->rewards.at(size_t(chest))) {
        case DailyStateInfo::Claimable: return RewardCell::Ready;
        case DailyStateInfo::Taken: return RewardCell::Taken;
        default: return RewardCell::Waiting;
    }
}

void TaskDailyDialog::OnCreate() {
    m_chests->state = [](int chest, bool) { return StateOf(chest); };
    m_chests->take = [](int chest, bool) { Model().TakeChest(chest); };
    m_chests->dress = [](int chest, Object& cell) {
        cell.Find("free/num")->SetActive(false);  // there is one of each
        Dress(cell, StateOf(chest), chest == Model().CurrentChest());
    };
}

const Goals& TaskDailyDialog::All() const { return Model(); }

Goals::List TaskDailyDialog::Shown() const { return Model().InOrder(); }

void TaskDailyDialog::Fill(TaskItem& row, const Rec<Goal>& goal) { row.UpdateItemInfo(Model(), goal); }

// A point in time, not a duration: the time left today is added to now.
int64_t TaskDailyDialog::End() const { return Clock::Now() + CommonUtils::GetDayFreshLeft(); }

void TaskDailyDialog::ShowProgress() {
    std::vector<TrackStep> chests;
    for (int day = 0; day < DailyStateInfo::chests; ++day)
        chests.push_back({{Model().GiftOf(day)}});
    m_chests->SetSteps(std::move(chests));
    const int all = Model().GetTotalTaskNum();
    const bool whole = Model().dailyStateInfo->_taskAllComplete;
    // Finished days plus the share of today: with rewardDay 2 and 3 of 6 tasks done the track
    // stands at 2.5. Once the whole day is complete, rewardDay alone counts; a day without tasks
    // would otherwise divide by zero.
    const float today = whole || !all ? 0 : float(Model().GetCompleteNum()) / float(all);
    HopTo(*m_chests, float(Model().dailyStateInfo->rewardDay) + today);
}
