/*
 * Celebrates one finished main task and pays for it on a tap. Queue leaves a function in the popup
 * queue; when its turn comes, that opens the dialog and hands it the task, from which InitUI takes
 * picture, title, speaker and rewards. ClickBtnEvent pays, removes the task, starts its story and
 * lets LandMainRewardDlg see whether the island's gift is due.
 */
#include "game/maps/island/LandMainTaskComplete.h"

#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/SpeakerInfo.h"
#include "game/core/rows/StoryRows.h"
#include "game/maps/island/IslandPopups.h"
#include "game/maps/island/IslandTasks.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/LandMainRewardDlg.h"
#include "game/maps/island/LandStories.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"

COMPONENT(LandMainTaskComplete, BaseDialog, ClickBtnEvent);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

// Being in mainTaskIds means that a task has yet to be paid; without an island none is.
static bool IsListed(const Rec<LandMainTaskState>& task) {
    auto island = Data().Island();
    return island && Holds(island->mainTaskIds, task);
}

void LandMainTaskComplete::Queue(const Rec<LandMainTaskState>& task) {
    // The task's id is part of the name, so two tasks done at once have an entry each.
    PopupQueue::OpenDiaogByName("LandTaskComplete" + ToText(task->taskId), IslandPopups::TaskDone, [=]() -> Object* {
        // Looked up when the turn comes, not when queued: the task may have been paid or the
        // island may have gone meanwhile.
        if (!IsListed(task) || DialogManager::IsOpen("LandTaskComplete"))
            return nullptr;
        auto dialog = DialogManager::Open<LandMainTaskComplete>("LandTaskComplete", "quest_completed");
        // InitUI closes the dialog if it finds no task, so this has to be set before that runs.
        dialog->m_maintaskstate = task;
        return &dialog->Owner();
    });
}

static int TitleOf(int taskType) {
    return taskType == LandMainTaskState::Repair ? 126701 : taskType == LandMainTaskState::Search ? 7031 : 300;
}

void LandMainTaskComplete::InitUI() {
    auto row = m_maintaskstate ? IslandTasks::GetMainTaskInfo(m_maintaskstate->taskId) : nullptr;
    if (!row)
        return CloseAction();
    At<Image>("view/icon").SetPicture(IslandTasks::PictureOf(*row));
    At<Label>("view/caitiao/title").SetText(Texts::Of(TitleOf(row->taskType)));
    Spin(&At<Object>("view/rays"), 24);
    // What was mended is the second neighbour's.
    int speakers = Data().Island()->activityId * 10;
    // Speakers are numbered by island: on 502 a repair looks for 5022 and falls back on 5021, and
    // other tasks take 5021 at once.
    auto speaker = row->taskType == LandMainTaskState::Repair ? StoryRows::GetSpeaker(speakers + 2) : nullptr;
    if (!speaker)
        speaker = StoryRows::GetSpeaker(speakers + 1);
    At<Object>("view/role").SetActive(bool(speaker));
    if (speaker)
        At<Figure>("view/role").SetData(speaker->figure);
    Rewards::Show(&At<Object>("view/rewards"), Rewards::Read(row->rewardnum), 0.35f);
}

// Paid, gone and followed by its story in one step: a restart finds neither it nor a second reward.
void LandMainTaskComplete::ClickBtnEvent() {
    if (Closing() || !IsListed(m_maintaskstate))
        return;
    auto row = IslandTasks::GetMainTaskInfo(m_maintaskstate->taskId);
    Vec3 place = At<Object>("view/rewards").Position();
    for (const ItemReawrdInfo& reward : Rewards::Read(row->rewardnum)) {
        // Sparks are no goods to grant: they go to the island's own count, and AddTiLiNum gets the
        // place they come from.
        if (reward.itemId == ToInt(ItemIds::islandSpark)) {
            Data().AddTiLiNum(reward.itemNum, place);
            continue;
        }
        Rewards::Grant({reward});
        Rewards::Fly({reward}, place);
    }
    // From here on IsListed is false for this task, so neither another tap nor an entry still in
    // the queue can pay it again.
    IslandTasks::RemoveMainTask(m_maintaskstate);
    LandStories::Follow(row->storyId, row->taskid);
    LandMainRewardDlg::QueueWhenAllDone();
    CloseAction();
}
