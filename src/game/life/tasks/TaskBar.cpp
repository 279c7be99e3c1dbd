#include "game/life/tasks/TaskBar.h"

#include <algorithm>
#include <map>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/Slider.h"
#include "game/board/ItemPanel.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/tasks/DailyTaskBtn.h"
#include "game/life/tasks/NewbieTaskModel.h"
#include "game/life/tasks/Recipes.h"
#include "game/life/tasks/TaskCompleteDlg.h"
#include "game/life/tasks/TaskDialog.h"
#include "game/life/tasks/TasksComp.h"
#include "game/net/AdManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideButtons.h"

COMPONENT(TaskBar, Component, OpenTaskDialog, Go, ToggleMore);

constexpr int kFirstOrder = 6010;  // the task
constexpr float kAtOnce = 1;       // seconds until something has its moment
constexpr float kSoon = 0.3f;      // until a card shows what has been done for it

// Done tasks

// The friend whom a task is about, if it is about one.
static std::string FriendOf(int taskId) {
    Rec<TaskInfo> row = TaskModel::RowOf(taskId);
    return row && row->taskType == TaskInfo::MeetFriend ? Listed(row->canshu).front() : "";
}

// Friends are introduced by a dialog of their own, unless they were here before anybody asked for them.
static bool Introduces(const TaskStateInfo& task) { return task.completeTime > 0 && !FriendOf(task.taskId).empty(); }

// All others that are done are told together. Both dialogs pay the tasks and remove them.
static Object* OpenTaskDone(const DlgInfo& info) {
    const TaskModel& model = TaskModel::Instance();
    Rec<TaskStateInfo> asked = model.taskStateDic.Get(info.data);
    if (!asked)
        return nullptr;
    if (Introduces(*asked))
        return DialogManager::Call("OpenRoleDialog", std::pair(info.data, FriendOf(info.data)));
    std::vector<int> done{info.data};
    for (const auto& [taskId, task] : model.taskStateDic)
        if (taskId != info.data && model.IsComplete(*task) && !Introduces(*task)) {
            done.push_back(taskId);
            PopupQueue::DropFromList(DlgInfo{TaskBar::taskDone, taskId});
        }
    auto dialog = DialogManager::Open<TaskCompleteDlg>("TaskCompDlg", "");
    dialog->UpdateDlg(std::move(done));
    return &dialog->Owner();
}

static const bool s_opener = PopupQueue::AddOpener(TaskBar::taskDone, OpenTaskDone);

void TaskBar::TaskCompleteFun(const EventData& event) { PopupQueue::AskFor({taskDone, event.data.To<int>()}); }

// Who wakes up before the story has asked for them is introduced all the same; the task pays later.
void TaskBar::FriendCame(const EventData& event) {
    ReciveTask(event);
    const auto* friendly = event.data.If<Rec<ItemInfo>>();
    if (!friendly)
        return;
    After(&Owner(), kAtOnce, [whom = (*friendly)->itemId] {
        const auto& tasks = TaskModel::Instance().taskStateDic;
        if (std::ranges::none_of(tasks, [&](const auto& task) { return FriendOf(task.first) == whom; }))
            PopupQueue::OpenDiaogByName("friend" + whom, 0, [=] { return DialogManager::Call("OpenRoleDialog", std::pair(0, whom)); });
    });
}

// The bar

// Whoever has met some friends is invited to the game's page, until they have been there.
static void InviteToPage() {
    constexpr int kInvitation = 18010;
    if (Store::Int("addFaceBook") == 0 && GameData::Instance().playInfo->roleLevel > 1)
        TaskModel::Instance().CreateTaskInfo(kInvitation);
}

void TaskBar::OnCreate() { m_light = &Owner().Add<GoalLight>(); }

void TaskBar::OnShow() {
    InviteToPage();
    NewbieTaskModel::Instance().InitNewbieList();
    Hear(true);
    ItemCreateManager::arrived.Add(this, {Came::Made, Came::Begun}, [this](const ItemInfo&, Object*) { UpdateProgress(); });
    TaskModel::comesFurther.Add(this, [this] { After(&Owner(), kSoon, [this] { UpdateProgress(); }); });
    UpdateAddTask(false);
}

void TaskBar::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::COMPLETETASK, &TaskBar::TaskCompleteFun},
        {EventType::RECIVETASKCOMPLETE, &TaskBar::ReciveTask},
        {EventType::COMPOSEROLEISOK, &TaskBar::FriendCame},
        {EventType::UPDATETASKEVENT, &TaskBar::UpdateTaskEvent},
        {EventType::TASKCOMPLETETASK, &TaskBar::TasksComplete},
        {EventType::OPENFUNEVENT, &TaskBar::FunctionOpened},
        {EventType::CLOSELEVELDIALOG, &TaskBar::LevelTaken},
    });
}

// As long as nothing greater is to be seen, and nothing opens on the map beside it, whose button it would cover
static Task ShowProgress(Ref<Object> note, bool complete) {
    constexpr int kAlmostThere = 260, kWellDone = 2823;
    co_await Until([] { return !PopupQueue::MapCovered(); });
    if (!note)
        co_return;
    note->At<Label>("text").SetText(Texts::Of(complete ? kWellDone : kAlmostThere));
    Tweens::Kill(note);
    note->SetActive(true);
    note->SetAlpha(1);
    Sequence::On(note).Wait(2.7f).Append(FadeTo(note, 0, 0.3f)).OnEnd([note] { note->SetActive(false); });
    co_await Until([=] { return !note || !note->Active() || PopupQueue::MapHidden() || ItemPanel::Covered() != Rect(); });
    if (note)
        note->SetActive(false);
}

void TaskBar::UpdateTaskEvent(const EventData& event) {
    const auto* task = event.data.If<Rec<TaskStateInfo>>();
    auto item = task ? Owner().Find(ToText((*task)->taskId)) : nullptr;
    if (!item)
        return;
    if (!item->Active()) {
        item->SetFirst();
        m_page = 0;
        ShowFirst();
    }
    UpdateTaskItem(item, **task);
    PunchScale(item, 0.12f, 0.2f);
    Start(ShowProgress(item->Find("progress"), TaskModel::Instance().IsComplete(**task)));
    if ((*task)->completeTime == TaskModel::RowOf((*task)->taskId)->jindu)
        AdManager::GameBuryingPoint(item->Name());
}

// What is done already when it is asked for, or when a friend comes, is no answer to this deed. The first friend brings the button of
// the first steps.
void TaskBar::ReciveTask(const EventData&) {
    m_gone = PopupQueue::kOver;
    UpdateAddTask(true);
    m_gone = PopupQueue::kDeed;
    SideButtons::Update();
}

// The latest in the story comes first; what takes days, such as a statue, is among the last, and after it what waits for a level.
int TaskBar::PlaceOf(int taskId) const { return m_awaited.contains(taskId) ? -1 : TaskModel::RowOf(taskId)->sortIndex; }

void TaskBar::FindAwaited() {
    m_awaited.clear();
    for (const auto& [taskId, task] : TaskModel::Instance().taskStateDic)
        if (Rec<TaskInfo> row = TaskModel::RowOf(taskId))
            if (const int level = TaskDialog::AwaitedLevel(*row))
                m_awaited[taskId] = level;
}

// New ones stand before all others, until the next come. Where one is done, the list folds: its last card would be left alone.
void TaskBar::UpdateAddTask(bool areNew) {
    const auto& tasks = TaskModel::Instance().taskStateDic;
    FindAwaited();
    for (Object* item : std::vector(Owner().Children()))
        if (!tasks.Has(ToInt(item->Name()))) {
            item->Destroy();
            m_page = 0;
        }
    auto staying = Owner().Children();
    std::ranges::stable_sort(staying, {}, [this](const Object* item) { return PlaceOf(ToInt(item->Name())); });
    for (Object* item : staying)
        item->SetFirst();
    std::vector<int> coming;
    for (const auto& [taskId, task] : tasks)
        if (auto item = Owner().Find(ToText(taskId)))
            UpdateTaskItem(item, *task);
        else if (TaskModel::RowOf(taskId))
            coming.push_back(taskId);
    if (!coming.empty())
        m_page = 0;
    std::ranges::stable_sort(coming, {}, [=, this](int taskId) { return areNew ? TaskModel::RowOf(taskId)->sortIndex : PlaceOf(taskId); });
    for (int taskId : coming)
        AddTask(taskId);
    ShowFirst();
}

// What has waited for the new level comes forward to its place. Where nothing has, what one follows stays on top.
void TaskBar::BringForward() {
    std::vector<int> due;
    for (const auto& [taskId, level] : m_awaited)
        if (level <= GameData::Instance().playInfo->playerLevel)
            due.push_back(taskId);
    if (due.empty())
        return;
    for (int taskId : due) {
        m_awaited.erase(taskId);
        const auto& cards = Owner().Children();
        const auto next = std::ranges::find_if(cards, [=, this](const Object* card) { return PlaceOf(ToInt(card->Name())) <= PlaceOf(taskId); });
        Owner().Find(ToText(taskId))->SetSiblingIndex(int(next - cards.begin()));
    }
    m_page = 0;
    ShowFirst();
}

// The first one alone. The arrow turns to two after two, as many as have room above the buttons, and at the end back to it.
void TaskBar::ShowFirst() {
    constexpr int kRoom = 2;
    std::vector<Object*> items;
    std::ranges::copy_if(Owner().Children(), std::back_inserter(items), [](Object* item) { return !item->Dying(); });
    const int count = int(items.size());
    if ((m_page - 1) * kRoom >= count)
        m_page = 0;
    const int first = std::max(m_page - 1, 0) * kRoom, end = std::min(count, m_page ? first + kRoom : 1);
    for (int i = 0; i < count; ++i) {
        items[size_t(i)]->SetActive(i >= first && i < end);
        auto more = items[size_t(i)]->Find("more");
        more->SetActive(i == end - 1 && count > 1);
        more->Find("arrow")->SetLocalScale({1, end == count ? -1.f : 1.f, 1});
        more->At<Label>("num").SetText(end == count ? "" : "+" + ToText(count - end));
    }
    m_light->ShowGoalOf(items.empty() ? 0 : ToInt(items.front()->Name()));
}

void TaskBar::ToggleMore() {
    ++m_page;
    Sounds::Play("popup_tabs");
    ShowFirst();
}

// Some bring a function of the display with them.
static void OpenFunctionOf(int taskId) {
    static const std::map<int, int> kFunctions{{kFirstOrder, PlayInfo::Orders}, {9060, PlayInfo::Shop}};
    auto function = kFunctions.find(taskId);
    if (function == kFunctions.end() || GameData::Instance().playInfo->FunIsOpen(function->second))
        return;
    GameData::Instance().playInfoCtl.AddOpenFun(function->second);
    if (function->second == PlayInfo::Orders)
        AdManager::GameBuryingPoint("20305");
}

// What stands on the map already counts for a task that asks for having it.
static void CountWhatIsThere(TaskStateInfo& task) {
    constexpr int kHaveItem = 32;
    Rec<TaskInfo> row = TaskModel::RowOf(task.taskId);
    if (row->taskType != kHaveItem || task.completeTime > 0)
        return;
    for (const std::string& id : Listed(row->canshu))
        task.completeTime += int(ItemCreateManager::Instance()->GetItemListByItemId(id).size());
    TaskModel::Instance().taskStateDic.Save();
}

void TaskBar::AddTask(int taskId) {
    OpenFunctionOf(taskId);
    Rec<TaskStateInfo> task = TaskModel::Instance().taskStateDic.Get(taskId);
    CountWhatIsThere(*task);
    Object* item = Layouts::Create("taskItem", &Owner());
    item->SetFirst();
    item->SetName(ToText(taskId));
    for (const char* part : {"", "go"})
        item->At<Button>(part).argument = ToText(taskId);
    item->SetLocalScale(0);
    ScaleTo(item, 1, 0.35f).SetEase(Ease::OutBack);
    UpdateTaskItem(item, *task);
}

static void Fill(Slider& bar, const TaskStateInfo& task) {
    const float share = TaskModel::Instance().ShareOf(task);
    Tweens::Kill(&bar.Owner());
    if (share != bar.Value())
        NumberTo(&bar.Owner(), bar.Value(), share, 0.4f, [&bar](float value) { bar.SetValue(value); });
}

void TaskBar::UpdateTaskItem(Object* item, const TaskStateInfo& task) {
    Rec<TaskInfo> row = TaskModel::RowOf(task.taskId);
    bool complete = TaskModel::Instance().IsComplete(task);
    int done = complete ? row->jindu : task.completeTime;
    item->At<Image>("icon").SetPicture(TaskDialog::PictureOf(*row));
    item->At<Label>("text").SetText(Texts::WithSprites(ToInt(row->namestr)));
    Fill(item->At<Slider>("bar"), task);
    item->At<Label>("bar/text").SetText(TaskDialog::ProgressOf(*row, done));
    item->Find("go")->SetActive(!complete);
    if (complete)
        After(&Owner(), kAtOnce, [done = DlgInfo{taskDone, task.taskId}, gone = m_gone] { PopupQueue::AskFor(done, gone); });
}

// What somebody wishes for has a site now, what lay there of it has become something else, or more of it is done.
void TaskBar::UpdateProgress() {
    for (Object* item : Owner().Children())
        if (auto task = TaskModel::Instance().taskStateDic.Get(ToInt(item->Name())); task && !TaskModel::Instance().IsComplete(*task)) {
            item->At<Label>("bar/text").SetText(TaskDialog::ProgressOf(*TaskModel::RowOf(task->taskId), task->completeTime));
            Fill(item->At<Slider>("bar"), *task);
        }
}

// Who doesn't want to wait for its moment taps.
bool TaskBar::TakeDone(int taskId) {
    Rec<TaskStateInfo> task = TaskModel::Instance().taskStateDic.Get(taskId);
    bool done = task && TaskModel::Instance().IsComplete(*task);
    if (done) {
        PopupQueue::DropFromList(DlgInfo{taskDone, taskId});
        PopupQueue::AskFor({taskDone, taskId});
    }
    return done;
}

void TaskBar::OpenTaskDialog(int taskId) {
    if (TakeDone(taskId))
        return;
    DialogManager::Open<TaskDialog>("taskdialog")->UpdateTaskInfo(taskId);
}

void TaskBar::Go(int taskId) {
    if (Rec<TaskInfo> task = TaskModel::RowOf(taskId); task && !TakeDone(taskId))
        TaskDialog::Lead(*task);
}

// Beside the story

void TaskBar::FunctionOpened(const EventData& event) {
    const int* function = event.data.If<int>();
    auto popups = Scene::Find<PopupQueue>();
    if (popups && function && *function == PlayInfo::Tasks)
        popups->AddDlgToList({DailyTaskBtn::guide}, PopupQueue::kStays);
}

void TaskBar::LevelTaken(const EventData&) {
    BringForward();
    PopupQueue::AskFor({Recipes::popup, GameData::Instance().playInfo->playerLevel}, PopupQueue::kStays);
}

// Some first steps are done by the land as it lies there: nothing is praised before the player knows of the lists.
void TaskBar::TasksComplete(const EventData& event) {
    auto [text, icon] = event.data.To<std::pair<int, std::string>>();
    if (Scene::Find("PrefabmainPanel/goals/dailyTask"))
        Start(TasksComp::Praise(text, icon));
}
