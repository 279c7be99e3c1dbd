/*
 * Shows one main task of the current island with its progress, first reward and explanation, and
 * finds the way to what a task still needs. OpenFor puts the id on the dialog, and InitUI,
 * InitDesc and ClickSearchBtn each look the table row up from it again. SoughtFor turns a row into
 * the id of the item to find, and NextFor turns it into an object to show. The search button uses
 * the first of them, while LeadOn works without a dialog and goes through the second.
 */
#include "game/maps/island/LandTaskDialog.h"

#include <algorithm>
#include <ranges>

#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/widgets/FillRow.h"
#include "engine/widgets/Slider.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/IslandFinds.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandSources.h"
#include "game/maps/island/IslandTasks.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/LandNpcItem.h"
#include "game/maps/island/LandStatueItem.h"
#include "game/ui/RewardCell.h"
#include "game/ui/Rewards.h"

COMPONENT(LandTaskDialog, BaseDialog, ClickSearchBtn);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

void LandTaskDialog::OpenFor(int taskId) {
    DialogManager::Open<LandTaskDialog>("LandTaskDialog")->taskId = taskId;
}

void LandTaskDialog::InitUI() {
    auto row = IslandTasks::GetMainTaskInfo(taskId);
    auto island = Data().Island();
    // The task has to be in the island's own list as well as in the table; if either is lacking,
    // the dialog closes before anything is drawn.
    auto task = island ? First(island->mainTaskIds, [this](const auto& state) { return state->taskId == taskId; }) : nullptr;
    if (!row || !task)
        return CloseAction();
    // Progress can run past the goal, so it is cut off there: 7 of 5 reads "5/5". The bar divides
    // by at least 1, which keeps a goal of 0 from dividing by zero.
    int done = std::min(task->curnum, task->totalNnum);
    At<Image>("view/icon").SetPicture(IslandTasks::PictureOf(*row));
    At<Label>("view/taskname").SetText(IslandTasks::NameOf(*row));
    At<Slider>("view/bar").SetValue(float(done) / float(std::max(1, task->totalNnum)));
    At<Label>("view/bar/text").SetText(ToText(done) + "/" + ToText(task->totalNnum));
    auto rewards = Rewards::Read(row->rewardnum);
    At<Object>("view/reward").SetActive(!rewards.empty());
    if (!rewards.empty())
        At<RewardCell>("view/reward").Show(rewards.front());
    InitDesc();
}

// The things that lead there, grey until they were found, or a few words
void LandTaskDialog::InitDesc() {
    constexpr int kWords = 2;
    auto row = IslandTasks::GetMainTaskInfo(taskId);
    bool words = row->desctype == kWords;
    At<Object>("view/chain").SetActive(!words);
    At<Object>("view/desc").SetActive(words);
    if (words)
        return At<Label>("view/desc").SetText(Texts::WithSprites(ToInt(row->descstr)));
    auto ids = Split(row->descstr, ',');
    FillRow(At<Object>("view/chain"), ids, [&](Object& cell, const std::string& id) {
        Image& icon = cell.At<Image>("icon");
        icon.SetPicture(ItemRows::IconOf(id));
        icon.SetLook(IslandFinds::ItemIsActivity(ToInt(id)) ? Look::Normal : Look::Grey);
        cell.Find("jt")->SetActive(id != ids.back());
    });
}

// Whom or what one has to find. What is broken is mended with what it lacks.
static std::string SoughtFor(const LandMainTaskInfo& task) {
    const std::string place = ToText(task.icon);
    if (task.taskType < LandMainTaskState::Trade)
        return Split(task.canshu, ',').front();
    // For a repair, the icon is the id of the broken thing. While that thing is on the board, the
    // part it needs is sought, otherwise the broken thing itself.
    const auto repair = task.taskType == LandMainTaskState::Repair ? IslandRows::GetFixInfo(place) : nullptr;
    return repair && ItemCreateFactory::Shown()->GetItemByItemId(place) ? ToText(repair->needId) : place;
}

// A trader is shown as soon as there is something to hand over, or to take.
static Object* NextFor(const LandMainTaskInfo& task) {
    const auto trader = task.taskType == LandMainTaskState::Trade ? LandNpcItem::Find(1) : nullptr;
    if (trader && (trader->Owes() || trader->Missing().empty()))
        return &trader->Owner();
    return IslandSources::Next(trader ? trader->Missing() : SoughtFor(task));
}

bool LandTaskDialog::LeadOn() {
    // Goes from the back of the list. Finished tasks get no row and are passed over, and a task
    // with nothing to show leaves the turn to the one before it. There must be an island when this
    // is called.
    for (const auto& task : Data().Island()->mainTaskIds | std::views::reverse)
        if (const auto row = task->Done() ? nullptr : IslandTasks::GetMainTaskInfo(task->taskId); row && IslandSources::Show(NextFor(*row)))
            return true;
    return IslandSources::Show(LandStatueItem::NextPiece()) || IslandSources::Show(IslandSources::OfStars());
}

void LandTaskDialog::ClickSearchBtn() {
    if (const auto row = IslandTasks::GetMainTaskInfo(taskId))
        IslandSources::LeadTo(SoughtFor(*row));
    CloseAction();
}
