/*
 * Shows the island's main tasks as a column of cards with the overall progress beside them.
 * UpdateView does the whole repaint from the island's data, on showing and on each of the three
 * events heard between OnShow and OnHide. It also queues the celebration of finished tasks, so a
 * task that was done but not yet paid comes up again the next time the column is shown.
 */
#include "game/maps/island/LandMainTaskList.h"

#include <algorithm>
#include <ranges>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/FillRow.h"
#include "engine/widgets/Slider.h"
#include "game/maps/island/IslandTasks.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/LandMainTaskComplete.h"
#include "game/maps/island/LandTaskDialog.h"
#include "game/ui/DialogManager.h"
#include "game/ui/SideButtons.h"

COMPONENT(LandMainTaskList, Component, UpdateView, ClickCompleteItem);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

// Other maps have a column for tasks of their own.
static const bool s_button = SideButtons::Add({"landtasks", 1, "landtasknode", [] {
    auto island = IsolaDataCtl::IsThere() ? Data().Island() : nullptr;
    // With no task left the column stays as long as one has been done, since the gift is opened
    // from it.
    return island && (!island->mainTaskIds.empty() || island->completetasknum);
}});

void LandMainTaskList::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::UPDATELANDMAINTASKEVENT, &LandMainTaskList::OnNews},
        {EventType::LANDMAINTASKREMOVEEVENT, &LandMainTaskList::OnRemoveMainTaskEvent},
        {EventType::RECIVETASKCOMPLETE, &LandMainTaskList::OnNews},
    });
}

// One step closer to the gift
void LandMainTaskList::OnRemoveMainTaskEvent(const EventData&) {
    UpdateView();
    PunchScale(Owner().Find("completereward"), 0.2f, 0.6f);
}

void LandMainTaskList::OnShow() {
    Hear(true);
    UpdateView();
}

void LandMainTaskList::UpdateView() {
    auto island = Data().Island();
    if (!island)
        return;
    // The list is walked backwards: tasks stored as 1, 2, 3 appear as 3, 2, 1.
    FillRow(At<Object>("tasks/content"), island->mainTaskIds | std::views::reverse,
            [this](Object& item, const auto& task) { UpdateTaskItem(item, *task); });
    FitList(int(island->mainTaskIds.size()));
    // This happens at each repaint, so the same task can be queued more than once; the function
    // left by Queue opens nothing for one that is already paid.
    for (const auto& task : island->mainTaskIds)
        if (task->Done())
            LandMainTaskComplete::Queue(task);
    int all = IslandTasks::CountAll();
    // The 1 keeps an island without counted tasks from dividing by zero.
    At<Slider>("completereward/bar").SetValue(float(island->completetasknum) / float(std::max(1, all)));
    At<Label>("completereward/bar/text").SetText(ToText(island->completetasknum) + "/" + ToText(all));
    // 1 is the state in which the reward dialog lets the gift be taken.
    Owner().Find("completereward/redPoint")->SetActive(island->freeCompleteState == 1);
}

// It ends above the buttons, and half a card says that there are more. Below a short one the island can be dragged.
void LandMainTaskList::FitList(int tasks) {
    constexpr float kCard = 106, kMost = 3.5f;  // with the gap after it
    auto list = Owner().Find("tasks");
    // Two tasks make it 212 high, three 318, and from four on it stays at 371.
    list->SetSize({list->Size().x, std::min(float(tasks), kMost) * kCard});
}

void LandMainTaskList::UpdateTaskItem(Object& item, const LandMainTaskState& task) {
    auto row = IslandTasks::GetMainTaskInfo(task.taskId);
    if (!row)
        return item.SetActive(false);
    item.At<Image>("icon").SetPicture(IslandTasks::PictureOf(*row));
    item.At<Label>("text").SetText(IslandTasks::NameOf(*row));
    // Progress beyond the goal is cut off: 7 of 5 fills the bar and reads 5/5.
    item.At<Slider>("bar").SetValue(float(std::min(task.curnum, task.totalNnum)) / float(std::max(1, task.totalNnum)));
    item.At<Label>("bar/text").SetText(ToText(std::min(task.curnum, task.totalNnum)) + "/" + ToText(task.totalNnum));
    auto button = item.Get<Button>();
    // A card may have been filled before. Without clearing, one tap would also open the tasks it
    // showed earlier.
    button->clicked.Clear();
    button->clicked.Listen(this, [id = task.taskId] { LandTaskDialog::OpenFor(id); });
}

void LandMainTaskList::ClickCompleteItem() { DialogManager::Call("LandMainTaskReward"); }
