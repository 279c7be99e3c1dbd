/*
 * Holds the state of the valley and the rules by which one change leads to another. Enter fits a
 * saved record to the tables; after that, work runs from SetOut over BeginWork to Complete, which
 * pays out, opens areas and counts for tasks. A finished task in turn starts those that follow it.
 * The state lies in three records that are saved apart: npcPos has the two explorers, explorData
 * the things, the clocks of other work and what waits in the basket, and taskInfos the tasks. A
 * change in one of them needs that record's own Save.
 */
#include "game/maps/valley/ExplorModel.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/draw/Pictures.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/Models.h"
#include "game/core/Unseen.h"
#include "game/maps/valley/ExplorGround.h"
#include "game/maps/valley/ExplorOpenCtl.h"
#include "game/story/Stories.h"

static const bool s_model = Models::Add<ExplorModel>();

static ExplorOpenCtl& Ctl() { return ExplorOpenCtl::Instance(); }
using Config = ExplorConfigManager;

void ExplorData::AfterLoad() {
    // Area 0 is taken out as well and put back in front, so it is there exactly once: 3, 0, 9
    // becomes 0, 3.
    std::erase_if(openareaids, [](int area) { return area <= 0 || area >= ExplorGround::parts; });
    openareaids.insert(openareaids.begin(), 0);
}

ExplorModel& ExplorModel::Instance() {
    static ExplorModel model;
    return model;
}

// They may come from a version with other tasks.
ExplorModel::ExplorModel() {
    // The methods below use the row of a listed task without asking whether there is one, so tasks
    // without a row must not stay in the list.
    taskInfos.onRead.Add([this] {
        Unseen(taskInfos).Sort(taskInfos, [](const auto& task) { return bool(Config::GetTaskConfig(task->taskid)); });
    });
    ExplorOpenCtl::ending.Add([this](int64_t end) { CompleteAll(end); });
    ExplorOpenCtl::settles.Add([this](std::vector<ItemReawrdInfo>& rewards) { rewards = TakeGifts(); });
    ExplorOpenCtl::forgotten.Add([this] { Forget(); });
    // Who has found the way alone, or comes too late, isn't asked any more.
    Stories::isPast.Add([this](int story) { return story == ExplorOpenCtl::invitation && (explorData || !Ctl().IsOpen()); });
}

void ExplorModel::Enter() {
    if (!explorData || explorData->explorid == 0) {
        explorData = std::make_shared<ExplorData>();
        explorData->explorid = ExplorOpenCtl::id;
        explorData->openareaids = {0};
    }
    DropStrays();
    for (const auto& place : Config::Things()) {
        auto thing = GetSceneItemData(place->itemindex);
        if (!thing) {
            // Only a new entry takes its objid from the table: in an old one Complete or
            // RepairNextItem may have changed it, and that has to last.
            thing = explorData->sceneItemDatas.emplace_back(std::make_shared<ExplorSceneItemData>());
            thing->itemindex = place->itemindex;
            thing->objid = place->objid;
        }
        thing->arenaid = place->arenaid;  // a newer game may have it elsewhere
        // Worked out from the open areas at each Enter, so it stays right for a thing that has
        // moved to another area.
        thing->isopen = AreaIsOpen(place->arenaid);
    }
    explorData.Save();
    if (!npcPos || !npcPos->firstnpc || !npcPos->firstnpc->roleId) {
        npcPos = std::make_shared<ExplorNpcPos>();
        int role = 0;
        for (auto* explorer : {&npcPos->firstnpc, &npcPos->secondnpc}) {
            *explorer = std::make_shared<ExplorNpcInfo>();
            (*explorer)->roleId = ++role;
        }
        npcPos.Save();
    }
    GoOnWithTasks();
}

// The record may come from a version with other things.
void ExplorModel::DropStrays() {
    // Things go first, because work is then checked against the ones that are left.
    std::erase_if(explorData->sceneItemDatas, [](const auto& thing) { return !RowOf(*thing); });
    std::erase_if(explorData->clocks, [this](const auto& clock) {
        return !clock->workdstate || !GetSceneItemData(clock->workobjindex) || !PlaceOf(clock->workobjindex);
    });
    // A clock without a thing is erased above, but the two explorers stay and are merely set free;
    // -1 stands for no thing.
    for (const auto& explorer : Explorers())
        if (explorer->workdstate && (!GetSceneItemData(explorer->workobjindex) || !PlaceOf(explorer->workobjindex))) {
            explorer->workdstate = 0;
            explorer->workobjindex = -1;
            npcPos.Save();
        }
}

// What follows on a finished task runs, whatever has become of the one that once came next.
void ExplorModel::GoOnWithTasks() {
    // Runs over a copy, since BeginAfter can add to taskInfos, and a loop over the list itself
    // would break.
    for (const auto& task : std::vector<TaskRow>(taskInfos))
        if (task->state)
            BeginAfter(*Config::GetTaskConfig(task->taskid));
}

void ExplorModel::Forget() {
    explorData.OnNeverMet();
    taskInfos.OnNeverMet();
    npcPos.OnNeverMet();
}

// Things

const std::vector<ExplorModel::Thing>& ExplorModel::Things() const {
    static const std::vector<Thing> kNone;
    return explorData ? explorData->sceneItemDatas : kNone;
}

ExplorModel::Thing ExplorModel::GetSceneItemData(int index) const {
    return First(Things(), [=](const auto& thing) { return thing->itemindex == index; });
}

std::vector<ExplorModel::Thing> ExplorModel::GetOpneSceneDatas(int objid) const {
    std::vector<Thing> things;
    std::ranges::copy_if(Things(), std::back_inserter(things),
                         [=](const auto& thing) { return thing->objid == objid && thing->isopen && !IsDone(*thing); });
    return things;
}

ExplorModel::Thing ExplorModel::GetNoOpenSceneData(int objid) const {
    return First(Things(), [=](const auto& thing) { return thing->objid == objid && !thing->isopen && !IsDone(*thing); });
}

Rec<ExplorItemConfig> ExplorModel::RowOf(const ExplorSceneItemData& thing) { return Config::GetExplorItemConfig(thing.objid); }

Rec<ExplorPlace> ExplorModel::PlaceOf(int index) {
    return First(Config::Things(), [=](const auto& place) { return place->itemindex == index; });
}

std::string ExplorModel::LookOf(const ExplorSceneItemData& thing) {
    std::string picture = "valley/" + ToText(thing.objid);
    return thing.isrepair && Pictures::Find(picture + "_after") ? picture + "_after" : picture;
}

ExplorModel::Thing ExplorModel::FirstOf(int objid) const {
    // Searched for in the table and not in the record, so a thing is found by its first objid even
    // after it has turned into another.
    auto place = First(Config::Things(), [=](const auto& row) { return row->objid == objid; });
    return place ? GetSceneItemData(place->itemindex) : nullptr;
}

bool ExplorModel::AreaIsOpen(int area) const { return Holds(explorData->openareaids, area); }

void ExplorModel::OpenArea(int area) {
    if (!AddOnce(explorData->openareaids, area))
        return;
    for (const auto& thing : explorData->sceneItemDatas)
        thing->isopen |= thing->arenaid == area;
    explorData.Save();
}

bool ExplorModel::AnswersTap(const ExplorSceneItemData& thing) const {
    // While the run is off there is no row and so no answer. A thing that somebody works on
    // doesn't answer either, nor one that waits for a task which isn't running.
    auto row = IsOn() ? RowOf(thing) : nullptr;
    return row && thing.isopen && !IsDone(thing) && !At(thing.itemindex) && (!row->needtaskopen || IsNeedInTask(thing.objid));
}

void ExplorModel::Deliver(ExplorSceneItemData& thing, const ItemReawrdInfo& items) {
    // The id is put in once for each piece, as HasGot counts entries: 3 pieces of one item make
    // three.
    thing.needitems.insert(thing.needitems.end(), size_t(items.itemNum), items.itemId);
    explorData.Save();
}

bool ExplorModel::HasGot(const ExplorSceneItemData& thing, const ItemReawrdInfo& need) {
    return std::ranges::count(thing.needitems, need.itemId) >= need.itemNum;
}

bool ExplorModel::MaterialIsEnough(const ExplorSceneItemData& thing) {
    return std::ranges::all_of(RowOf(thing)->GetNeedItems(), [&](const auto& need) { return HasGot(thing, need); });
}

// Work

std::vector<ExplorModel::Explorer> ExplorModel::Explorers() const {
    return npcPos ? std::vector{npcPos->firstnpc, npcPos->secondnpc} : std::vector<Explorer>();
}

std::vector<ExplorModel::Explorer> ExplorModel::Works() const {
    // These are copies of the pointers, explorers first, so a caller can go on looping while
    // Complete erases clocks from the record.
    auto works = Explorers();
    if (explorData)
        works.insert(works.end(), explorData->clocks.begin(), explorData->clocks.end());
    return works;
}

ExplorModel::Explorer ExplorModel::At(int index) const {
    return First(Works(), [=](const auto& explorer) { return explorer->workdstate && explorer->workobjindex == index; });
}

void ExplorModel::SetOut(ExplorNpcInfo& explorer, const ExplorSceneItemData& thing) {
    explorer.workdstate = 1;
    explorer.workobjindex = thing.itemindex;
    BeginWork(explorer);
    if (int tili = RowOf(thing)->needtili)
        Ctl().UpdateTiLiData(-tili);
}

void ExplorModel::BeginWork(ExplorNpcInfo& explorer) {
    auto thing = GetSceneItemData(explorer.workobjindex);
    // Start and length are kept and the time left is worked out from them, so nothing has to count
    // down.
    explorer.cdtime = RowOf(*thing)->needtime;
    explorer.worktime = Clock::Now();
    npcPos.Save();
}

ExplorModel::Explorer ExplorModel::StartBuildFun(const ExplorSceneItemData& thing) {
    auto clock = explorData->clocks.emplace_back(std::make_shared<ExplorNpcInfo>());
    SetOut(*clock, thing);
    // SetOut has saved npcPos, but the clock lies in explorData.
    explorData.Save();
    return clock;
}

int ExplorModel::GetLeftTime(ExplorNpcInfo& explorer) const {
    // With a length of 60, work begun 45 seconds ago has 15 left, and begun 70 seconds ago it has
    // 0, not -10. Work that hasn't begun has its whole length left.
    return explorer.worktime ? std::max(0, explorer.cdtime - int(Clock::Since(explorer.worktime))) : explorer.cdtime;
}

void ExplorModel::FinishNow(ExplorNpcInfo& explorer) {
    // With no length the time left is 0 and the work counts as done; Complete still has to follow.
    // Both records are saved, as the worker may be in either.
    explorer.cdtime = 0;
    npcPos.Save();
    explorData.Save();
}

// Another thing changes with it: whoever was found comes to the camp.
int ExplorModel::RepairNextItem(int objid) {
    auto things = GetOpneSceneDatas(objid);
    auto row = things.empty() ? nullptr : RowOf(*things.front());
    if (!row || !row->repairid)
        return 0;
    // Complete saves this change along with its own.
    things.front()->objid = row->repairid;
    return things.front()->itemindex;
}

ExplorModel::Done ExplorModel::Complete(ExplorNpcInfo& explorer) {
    auto thing = GetSceneItemData(explorer.workobjindex);
    auto row = RowOf(*thing);
    explorer.workdstate = explorer.cdtime = 0;
    explorer.workobjindex = -1;
    explorer.worktime = 0;
    npcPos.Save();

    // Asked before the points are added below, so that work which fills the last level still shows
    // its points.
    Done done{.index = thing->itemindex, .points = row->needtili, .scores = Ctl().NextLevel().second > 0,
              .sprints = Ctl().SprintIsOpen() && Ctl().openData->explorSprintData->completelevel < ExplorOpenCtl::levels};
    // What stays either turns into another thing, and then isn't marked as mended, or is marked
    // so. Of the other types, Goes marks the thing as removed.
    if (row->type == ExplorItemConfig::Stays && row->repairid)
        thing->objid = row->repairid;
    else if (row->type == ExplorItemConfig::Stays)
        thing->isrepair = true;
    else
        thing->isremove = row->type == ExplorItemConfig::Goes;
    if (done.area = PlaceOf(thing->itemindex)->openareaid; done.area)
        OpenArea(done.area);
    auto drop = Config::GetDropItems(row->dropid);
    done.items = std::move(drop.items);
    if (done.tili = drop.tili; done.tili)
        Ctl().UpdateTiLiData(done.tili);
    Ctl().AddPoints(done.points);
    Ctl().AddExplorSprintCost(done.points);
    if (row->openpreid)
        done.guest = RepairNextItem(row->openpreid);
    // If the explorer is a clock, it leaves the list here and lives on just as long as the
    // caller's own pointer, so it isn't touched any more below.
    std::erase_if(explorData->clocks, [](const auto& clock) { return !clock->workdstate; });
    explorData.Save();
    // Asks by the row's objid, since the thing may have another by now. It comes last, after the
    // save, because it can finish tasks and set off events.
    CheckTaskIsComplete(row->objid);
    return done;
}

void ExplorModel::CompleteAll(int64_t end) {
    if (!IsOn())
        return;
    // Complete relies on each piece of work having its thing and its place, so strays must go
    // first.
    DropStrays();
    // Begun at 1000 with a length of 60, work counts for an end of 1060 but not for 1059. Its
    // items are counted as found, not laid on the blanket.
    for (const auto& explorer : Works())
        if (explorer->workdstate && explorer->worktime && explorer->worktime + explorer->cdtime <= end)
            for (const std::string& item : Complete(*explorer).items)
                Found(item);
}

void ExplorModel::Found(const std::string& itemId) {
    Ctl().AddItemToHasGet(ToInt(itemId));
    CheckTaskIsComplete(itemId);
}

void ExplorModel::AddItemsToStore(const std::vector<std::string>& items) {
    explorData->storeHouses.insert(explorData->storeHouses.end(), items.begin(), items.end());
    explorData.Save();
}

// Tasks

std::vector<ExplorModel::TaskRow> ExplorModel::GetNoCompleteTask() const {
    std::vector<TaskRow> running;
    std::ranges::copy_if(taskInfos, std::back_inserter(running), [](const auto& task) { return task->state == 0; });
    return running;
}

int ExplorModel::CountDone() const { return int(taskInfos.size() - GetNoCompleteTask().size()); }

bool ExplorModel::IsNeedInTask(int id) const {
    return std::ranges::any_of(GetNoCompleteTask(), [=](const auto& task) { return Config::GetTaskConfig(task->taskid)->Needs(id); });
}

bool ExplorModel::Begin() {
    constexpr int kFirst = 1010, kArrival = 800010;
    if (!taskInfos.empty())
        return false;
    AwaitStory(kArrival);
    AddTaskInfo(kFirst);
    return true;
}

// What lies on the blanket already counts.
void ExplorModel::AddTaskInfo(int taskId) {
    auto row = Config::GetTaskConfig(taskId);
    // An unknown task or one already listed changes nothing. So the chain can be gone through
    // again at each Enter, and tasks that name each other don't run in a circle.
    if (!row || std::ranges::any_of(taskInfos, [=](const auto& task) { return task->taskid == taskId; }))
        return;
    auto task = std::make_shared<ExplorTaskInfo>();
    task->taskid = taskId;
    taskInfos.push_back(task);
    taskInfos.Save();
    const auto& cells = GlobalManager::explormapctl().m_openDic;
    bool isThere = row->tasktype != ExplorTaskConfig::OnThings && std::ranges::any_of(cells, [&](const auto& cell) {
        return row->Needs(ToInt(cell.second->itemId));
    });
    // The task is in the list by now, which it has to be: Finish can come back to this method for
    // the tasks that follow.
    if (isThere)
        Finish(*task);
}

void ExplorModel::AwaitStory(int story) {
    if (explorData && story && AddOnce(explorData->storiesDue, story))
        explorData.Save();
}

void ExplorModel::StoryTold(int story) {
    if (explorData && std::erase(explorData->storiesDue, story))
        explorData.Save();
}

void ExplorModel::Finish(ExplorTaskInfo& task) {
    auto row = Config::GetTaskConfig(task.taskid);
    // A find finishes its task in one step, so the count is raised to the full number.
    task.completenum = std::max(task.completenum, row->completetime);
    task.state = 1;
    taskInfos.Save();
    AwaitStory(row->storyid);
    Ctl().AddPoints(row->rewardscore);
    taskcompleteevent(*row);
    BeginAfter(*row);
}

void ExplorModel::BeginAfter(const ExplorTaskConfig& task) {
    for (const std::string& next : Split(task.chufataskids, ','))
        if (!next.empty())
            AddTaskInfo(ToInt(next));
}

// It counts for all that want it, but is the last piece of one only.
void ExplorModel::CheckTaskIsComplete(int objid) {
    for (const auto& task : GetNoCompleteTask()) {
        auto row = Config::GetTaskConfig(task->taskid);
        if (!row->Needs(objid))
            continue;
        // Say two tasks want it: the first goes from 0 to 1 of 3, the second from 2 to 3 of 3 and
        // is finished. The loop ends there, so a third that wants it too isn't counted up.
        if (++task->completenum >= row->completetime)
            return Finish(*task);
        taskInfos.Save();
        taskprogressevent();
    }
}

void ExplorModel::CheckTaskIsComplete(const std::string& itemId) {
    // A find finishes every running task that wants it. The list is a copy made before the loop,
    // and Finish sets off events, so the state is asked again.
    for (const auto& task : GetNoCompleteTask())
        if (task->state == 0 && Config::GetTaskConfig(task->taskid)->Needs(ToInt(itemId)))
            Finish(*task);
}

ExplorModel::Thing ExplorModel::CheckCanCompleteTask(const ItemReawrdInfo& items) {
    for (const auto& task : GetNoCompleteTask())
        for (const std::string& id : Split(Config::GetTaskConfig(task->taskid)->needitem, ',')) {
            auto things = GetOpneSceneDatas(ToInt(id));
            if (things.empty() || Holds(task->showitemlist, items.itemId))
                continue;
            // The items must cover a whole need by themselves: with 2 in hand a need of 3 is
            // passed over, as is one already met. The item is then noted in showitemlist, so a
            // task points out a thing for it once.
            for (const auto& need : RowOf(*things.front())->GetNeedItems())
                if (need.itemId == items.itemId && need.itemNum <= items.itemNum && !HasGot(*things.front(), need)) {
                    task->showitemlist.push_back(items.itemId);
                    taskInfos.Save();
                    return things.front();
                }
        }
    return nullptr;
}

// A gift is known by its number of tasks, so no two may share one.
bool ExplorModel::GiftIsTaken(const ExplorTaskProgress::Gift& gift) const { return Holds(explorData->receivedtasks, gift.tasks); }

void ExplorModel::TakeGift(const ExplorTaskProgress::Gift& gift) {
    AddOnce(explorData->receivedtasks, gift.tasks);
    explorData.Save();
}

std::vector<ItemReawrdInfo> ExplorModel::TakeGifts() {
    std::vector<ItemReawrdInfo> rewards;
    // Each gift is marked before its rewards are handed back, so a second call gives nothing for
    // it. The record is asked for first, as GiftIsTaken needs it.
    for (const auto& gift : Config::GetExplorTaskProgress())
        if (explorData && gift.tasks <= CountDone() && !GiftIsTaken(gift)) {
            TakeGift(gift);
            std::ranges::copy(gift.rewards, std::back_inserter(rewards));
        }
    return rewards;
}

// Boxes

bool ExplorModel::BoxIsOpen(const ExplorBoxPlace& box) const {
    // Sold boxes have a list of their own. AddBoxToOpen must choose by the same question, or an
    // opened box would still look closed.
    return Holds(box.IsSold() ? explorData->buyspeciallist : explorData->openboxlist, box.boxindex);
}

void ExplorModel::AddBoxToOpen(const ExplorBoxPlace& box) {
    AddOnce(box.IsSold() ? explorData->buyspeciallist : explorData->openboxlist, box.boxindex);
    explorData.Save();
}
