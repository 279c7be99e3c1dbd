/*
 * Keeps a button's counter and red dot in step with the daily, weekly and newbie tasks while it is
 * shown. OnShow and OnHide go through the same event list with the same handler, so every listener
 * that is added is removed again.
 */
#include "game/tasks/DailyTaskBtn.h"

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "game/core/GameData.h"
#include "game/tasks/DailyTaskModel.h"
#include "game/tasks/NewbieTaskModel.h"
#include "game/tasks/WeeklyTaskModel.h"
#include "game/ui/DialogManager.h"
#include "game/ui/SideButtons.h"

COMPONENT(DailyTaskBtn, Component, UpdateView, OpenDailyTaskDlg);

// A new player has it from the first friend on.
static const bool s_button = SideButtons::Add({"goals", 1, "dailyTask", [] {
    // Until Tasks is open, a level above 0 and an unfinished newbie task are both needed.
    const PlayInfo& player = *GameData::Instance().playInfo;
    return player.FunIsOpen(PlayInfo::Tasks) || (player.roleLevel > 0 && !NewbieTaskModel::Instance().taskAllComplete());
}});

constexpr EventType kNews[] = {EventType::UpDateDailyTaskEvent, EventType::UpDateWeeklyTaskEvent,
                               EventType::UpDateNewbieTaskEvent};

void DailyTaskBtn::OnShow() {
    for (EventType news : kNews)
        EventManager::addEventListener(news, {this, &DailyTaskBtn::OnNews});
}

void DailyTaskBtn::OnHide() {
    for (EventType news : kNews)
        EventManager::removeEventListener(news, {this, &DailyTaskBtn::OnNews});
}

void DailyTaskBtn::UpdateView() {
    auto& daily = DailyTaskModel::Instance();
    auto& weekly = WeeklyTaskModel::Instance();
    daily.InitDailyList();
    weekly.InitWeeklyList();
    int done = daily.GetCompleteNum(), all = daily.GetTotalTaskNum();
    Owner().Find("tfbox")->SetActive(all > 0);
    Owner().Find("tfbox/text")->Get<Label>()->SetText(ToText(done) + "/" + ToText(all));
    // The text counts daily tasks alone, say 3/8, but the dot adds the rewards of all three
    // models, so it can light up for a weekly reward while no daily one waits.
    int waits = daily.GetRewardNum() + weekly.GetRewardNum() + NewbieTaskModel::Instance().GetRewardNum();
    Owner().Find("redPoint")->SetActive(waits > 0);
}

void DailyTaskBtn::OpenDailyTaskDlg() { DialogManager::Call("OpenDailyTaskDlg"); }
