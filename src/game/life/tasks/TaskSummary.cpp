/*
 * Shows daily, weekly and newbie tasks in one dialog, one panel at a time. A tab's number is also
 * the index into the panels, the models and the red dots, which ties these together. InitUI
 * chooses where to begin from the rewards that wait in the models, and OnValueChanged switches the
 * panels. While the dialog is shown, news from the models refreshes the dots, and closing it may
 * lead on to the request for a rating.
 */
#include "game/life/tasks/TaskSummary.h"

#include "engine/core/Strings.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Toggle.h"
#include "game/core/GameData.h"
#include "game/life/tasks/DailyTaskModel.h"
#include "game/life/tasks/NewbieTaskModel.h"
#include "game/life/tasks/WeeklyTaskModel.h"
#include "game/ui/DescDialog.h"

COMPONENT(TaskSummary, BaseDialog, OnValueChanged, ClickHelp);

static const bool s_opener = DialogManager::Add("OpenDailyTaskDlg", {
    .layout = "DailyTaskDlg", .again = DialogManager::Again::Same, .sound = "popup_tabs",
    .pass = [](Object& dialog, const Value& guide) { dialog.Get<TaskSummary>()->isDailyGuid = !guide.Empty(); }});

constexpr const char* kPanels[] = {"view/panel/daily", "view/panel/weekly", "view/panel/newbie"};
constexpr EventType kNews[] = {EventType::UpDateDailyTaskEvent, EventType::UpDateWeeklyTaskEvent,
                               EventType::UpDateNewbieTaskEvent};

static int Waiting(int tab) {
    // The order has to match Tab, whose value is the index and isn't checked.
    const Goals* lists[] = {&DailyTaskModel::Instance(), &WeeklyTaskModel::Instance(), &NewbieTaskModel::Instance()};
    return lists[tab]->GetRewardNum();
}

void TaskSummary::OnShow() {
    BaseDialog::OnShow();
    for (EventType news : kNews)
        EventManager::addEventListener(news, {this, &TaskSummary::OnNews});
}

// A finished day is a good moment to ask how somebody likes the game.
static void AskForRating() {
    constexpr int kKnowsTheGame = 5;
    const PlayInfo& player = *GameData::Instance().playInfo;
    if (DailyTaskModel::Instance().DailyTaskAllComplete() && player.playerLevel >= kKnowsTheGame && player.CanOpenScored())
        DialogManager::Call("OpenScoringDlg");
}

void TaskSummary::OnHide() {
    // Hiding without closing doesn't ask for a rating, but the listeners go in both cases.
    if (Closing())
        AskForRating();
    for (EventType news : kNews)
        EventManager::removeEventListener(news, {this, &TaskSummary::OnNews});
}

void TaskSummary::AwakeUI() {
    DailyTaskModel::Instance().InitDailyList();
    DailyTaskModel::Instance().isNew = false;
    WeeklyTaskModel::Instance().InitWeeklyList();
    // Compared as a number, despite its name: 1 shows the winter view, 2 the one for Halloween, 0
    // neither.
    int season = GameData::Instance().isChristmas;
    Owner().Find("view/winter")->SetActive(season == 1);
    Owner().Find("view/halloween")->SetActive(season == 2);
}

TaskSummary::Tab TaskSummary::TabToBegin() const {
    if (isDailyGuid)
        return Daily;
    // Not the order of the enum: with rewards waiting in both Weekly and Newbie, Newbie opens.
    for (Tab tab : {Daily, Newbie, Weekly})
        if (Waiting(tab) > 0)
            return tab;
    return Daily;
}

void TaskSummary::InitUI() {
    bool all = GameData::Instance().playInfo->FunIsOpen(PlayInfo::Tasks);
    Owner().Find("view/panel/tabs")->SetActive(all);
    // m_tab starts as Newbie, so a fresh dialog gets here without the sound of a changed tab.
    if (!all)
        return OnValueChanged(Newbie);
    Owner().Find("view/panel/tabs/tab2")->SetActive(!NewbieTaskModel::Instance().taskAllComplete());
    UpdateRed();
    // The tab's number picks the child, so the toggles must come first below "tabs", in the order
    // of Tab.
    Owner().Find("view/panel/tabs")->ChildAt(TabToBegin())->Get<Toggle>()->SetOn(true);
}

void TaskSummary::UpdateRed() {
    for (int tab : {Daily, Weekly, Newbie})
        Owner().Find("view/panel/tabs/red" + ToText(tab))->SetActive(Waiting(tab) > 0);
}

void TaskSummary::OnValueChanged(int tab) {
    if (tab != m_tab)
        Sounds::Play("window_qieye");
    m_tab = tab;
    for (int other : {Daily, Weekly, Newbie})
        Owner().Find(kPanels[other])->SetActive(other == tab);
    Owner().Find("view/helpBtn")->SetActive(tab != Newbie);
}

void TaskSummary::ClickHelp() { DialogManager::Open(m_tab == Weekly ? "WeeklyTaskDesc" : "DailyTaskDesc"); }
