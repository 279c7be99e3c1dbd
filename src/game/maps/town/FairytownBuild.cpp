/*
 * Shows how far one house or statue has come and answers taps on it. UpdateBuild works out m_state
 * from the town's data and sets the marks, the scaffold and the ghost to match. ClickMark goes by
 * that stored state, so UpdateBuild has to run again after the data changes.
 */
#include "game/maps/town/FairytownBuild.h"

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/core/GameData.h"
#include "game/core/TaskModel.h"
#include "game/core/Texts.h"
#include "game/life/tasks/TaskDialog.h"
#include "game/maps/town/FairytownDataCtl.h"
#include "game/maps/town/FairytownDialogs.h"

COMPONENT(FairytownBuild, Component, ClickMark);

static FairytownDataCtl& Town() { return FairytownDataCtl::Instance(); }

void FairytownBuild::UpdateBuild(int areaId, int partId) {
    constexpr int kNewcomer = 6;  // sees what comes next, and no more
    m_areaId = areaId;
    m_partId = partId;
    bool statue = partId == FairytownAreaInfo::kStatue;
    bool itsTurn = statue || Town().fairytownData->PrePartIsComplete(partId, areaId);
    // Being buildable goes before the other two. With house 2 built and house 3 still away, house
    // 3 is Waiting; with house 2 not built, it is Locked. A statue has no predecessor and so is
    // not Locked here.
    m_state = Town().CanBuild(areaId, partId) ? Buildable : itsTurn ? Waiting : Locked;
    // Up to level 6 a locked house is hidden altogether; from level 7 on it shows its lock.
    Owner().SetActive(statue || GameData::Instance().playInfo->playerLevel > kNewcomer || m_state != Locked);
    Owner().Find("keyi")->SetActive(m_state == Buildable);
    Owner().Find("waiting")->SetActive(m_state == Waiting);
    Owner().Find("build")->SetActive(m_state == Locked);
    Owner().Parent()->Find("scaffold")->SetActive(m_state == Buildable);
    // What can be built shines through already.
    if (auto ghost = PartOf<Sprite>(Owner().Parent()->Find("ghost"))) {
        ghost->SetTint(Color(255, 255, 255).WithAlpha(m_state == Buildable ? 0.72f : 0.5f));
        ghost->SetFlat(Color(255, 255, 255), m_state == Buildable ? 0.15f : 0.9f);
    }
}

void FairytownBuild::ClickMark() {
    if (m_state == Buildable)
        return Owner().SendUp("ShowBuildAction", m_partId);
    Sounds::Play("object_tap");
    if (m_state == Waiting)
        return Explain();
    m_saying = Start(SayLater());
}

// A street has one task for all its houses.
static int TaskOfHouse(const std::string& wanted) {
    // Takes the first street task whose comma-separated list holds the wanted id. The result 0
    // means that there is none, and Explain then opens the general description.
    for (const auto& [taskId, state] : TaskModel::Instance().taskStateDic)
        if (auto task = TaskModel::RowOf(taskId); task && task->taskType == TaskInfo::BuildStreet && Holds(Split(task->descStr, ','), wanted))
            return taskId;
    return 0;
}

void FairytownBuild::Explain() const {
    if (m_partId == FairytownAreaInfo::kStatue) {
        FairytownHelp::Open(FairytownAreaInfo::StatueOf(m_areaId));
        return;
    }
    // Asks for the house that the town looks for now, not for m_partId.
    const int task = TaskOfHouse(ToText(Town().GetCurActivityItem()));
    if (task == 0)
        DialogManager::Open("FairytwonDesc", "popup_open");
    else
        DialogManager::Open<TaskDialog>("taskdialog")->UpdateTaskInfo(task);
}

Task FairytownBuild::SayLater() {
    constexpr int kOthersFirst = 1322;
    m_qipao->SetActive(true);
    m_qipao->At<Label>("text").SetText(Texts::Of(kOthersFirst));
    co_await Seconds(1.5f);
    m_qipao->SetActive(false);
}
