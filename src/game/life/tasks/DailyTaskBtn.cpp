/*
 * Shows on a button how far today's tasks are and lights its dot when a reward or a fresh list
 * waits. While the button is on screen, news from the daily, weekly and newbie lists makes
 * UpdateView read the models again. Pressing it opens the task dialog, and also drops the queued
 * guide, whose mask points a player at this button.
 */
#include "game/life/tasks/DailyTaskBtn.h"

#include "engine/assets/Layouts.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/widgets/Slider.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/life/tasks/DailyTaskModel.h"
#include "game/life/tasks/NewbieTaskModel.h"
#include "game/life/tasks/WeeklyTaskModel.h"
#include "game/ui/DialogManager.h"
#include "game/ui/GuideBase.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/RedPoint.h"
#include "game/ui/SideButtons.h"

COMPONENT(DailyTaskBtn, Component, UpdateView, OpenDailyTaskDlg);

// A new player has it from the first friend on.
static const bool s_button = SideButtons::Add({"goals", 1, "dailyTask", [] {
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
    // Drawing a new list announces it, which can call UpdateView again from in here. That ends by
    // itself, as the inner call finds the list filled and draws nothing.
    daily.InitDailyList();
    weekly.InitWeeklyList();
    int done = daily.GetCompleteNum(), all = daily.GetTotalTaskNum();
    Owner().Find("tfbox")->SetActive(all > 0);
    // Three of four tasks give 0.75 and "3/4". With no tasks the bar stays at 0 instead of
    // dividing by zero.
    At<Slider>("tfbox/bar").SetValue(all ? float(done) / float(all) : 0);
    At<Label>("tfbox/bar/text").SetText(ToText(done) + "/" + ToText(all));
    int waits = daily.GetRewardNum() + weekly.GetRewardNum() + NewbieTaskModel::Instance().GetRewardNum();
    auto dot = Owner().Find("redPoint");
    // Daily rewards, chests included, decide how pressing the dot is; weekly and newbie ones alone
    // leave it at Waits.
    dot->Get<RedPoint>()->pressing = daily.GetRewardNum() > 0 ? RedPoint::EndsToday : RedPoint::Waits;
    dot->SetActive(waits > 0 || daily.isNew);
}

// The first time that there are tasks of the day, the player is led to them.
static Object* ShowDailyGuid(const DlgInfo&) {
    constexpr int kWhatTheyBring = 760;
    auto button = Scene::Find("PrefabmainPanel/goals/dailyTask");
    // Without the button there is nothing to point at, so no mask is made.
    if (!button)
        return nullptr;
    Object* mask = Layouts::Create("dailyMask", Scene::Find("Canvas"));
    mask->At<Label>("frame/said/text").SetText(Texts::WithSprites(kWhatTheyBring));
    mask->Get<GuideBase>()->Guid(button, GuideBase::Rounded);
    mask->Get<GuideBase>()->ShowArrowUI(button, GuideBase::kBelow);
    return mask;
}

static const bool s_guide = PopupQueue::AddOpener(DailyTaskBtn::guide, ShowDailyGuid);

void DailyTaskBtn::OpenDailyTaskDlg() {
    // Looked up before the dialog opens, since the mask both tells the dialog that the guide led
    // here and has to leave afterwards.
    auto mask = Scene::Find("dailyMask");
    PopupQueue::DropFromList(guide);  // nobody has to be led to where they have been
    DialogManager::Call("OpenDailyTaskDlg", mask ? Value(true) : Value());
    if (mask)
        mask->Get<GuideBase>()->Leave();
    UpdateView();
}
