/*
 * Supplies the weekly tasks to the shared list panel, with a bar of points and gifts that need no
 * tap. ShowProgress takes gifts only once m_arrived is set. The wait that OnShow starts sets it
 * and calls ShowProgress again, which collects what was already due.
 */
#include "game/tasks/TaskWeeklyDialog.h"

#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/Slider.h"
#include "game/core/CommonUtils.h"
#include "game/tasks/WeeklyTaskModel.h"
#include "game/ui/BaseDialog.h"

COMPONENT(TaskWeeklyDialog, Component, ClickDescPage);

static WeeklyTaskModel& Model() { return WeeklyTaskModel::Instance(); }

void TaskWeeklyDialog::OnShow() {
    GoalsPanel::OnShow();
    Start(WaitForPanel());
}

// What waited since the last visit comes when it can be seen.
Task TaskWeeklyDialog::WaitForPanel() {
    // Longer than the 0.4 seconds in which BaseDialog slides a panel in, so the gifts fly from
    // icons that have come to rest.
    co_await Seconds(0.6f);
    m_arrived = true;
    ShowProgress();
}

Goals::List TaskWeeklyDialog::Shown() const { return Model().InOrder(); }

void TaskWeeklyDialog::Fill(TaskItem& row, const Rec<Goal>& goal) {
    row.UpdateItemInfo(Model(), goal, 0, WeeklyTaskModel::PointsOf(*goal));
}

int TaskWeeklyDialog::SecondsLeft() const { return TimeUtil::GetFreshTime(); }

void TaskWeeklyDialog::ShowProgress() {
    // Taking comes before painting, so that the cells are drawn from the state that the taking
    // leaves behind.
    if (m_arrived)
        TakeGifts();
    const WeeklyStateInfo& week = *Model().weeklyStateInfo;
    int points = Model().Points();
    // The bar is full at the points of the last gift: if that needed 200, 50 points would give
    // 0.25. The casts keep the fraction.
    Owner().Find("bar")->Get<Slider>()->SetValue(float(points) / float(WeeklyStateInfo::pointsOf(WeeklyStateInfo::gifts - 1)));
    Owner().Find("points/num")->Get<Label>()->SetText(ToText(points));
    for (int gift = 0; gift < WeeklyStateInfo::gifts; ++gift) {
        Object* cell = Owner().Find("gifts")->ChildAt(gift);
        cell->Find("icon")->Get<Image>()->SetPicture(GameModelManager::Instance().IconOf(week.weeklyRewards[size_t(gift)]));
        cell->Find("num")->Get<Label>()->SetText("×" + ToText(week.weeklyRewardNum[size_t(gift)]));
        cell->Find("need")->Get<Label>()->SetText(ToText(WeeklyStateInfo::pointsOf(gift)));
        cell->Find("check")->SetActive(week.rewards[size_t(gift)]);
    }
}

void TaskWeeklyDialog::TakeGifts() {
    // Tries every gift, as one finished task may carry the points past several marks at once. A
    // count of 0 means that there was nothing to take.
    for (int gift = 0; gift < WeeklyStateInfo::gifts; ++gift)
        if (auto [item, count] = Model().TakeGift(gift); count > 0)
            Owner().GetUp<BaseDialog>()->FlyItemToUIShip(Owner().Find("gifts")->ChildAt(gift)->Find("icon"), ToText(item), count);
}

void TaskWeeklyDialog::ClickDescPage(int gift) {
    const std::string& item = Model().weeklyStateInfo->weeklyRewards.at(size_t(gift));
    Owner().GetUp<BaseDialog>()->ClickDescPage(GameModelManager::Instance().GetItemInfoById(item), Owner().Find("gifts")->ChildAt(gift));
}
