#pragma once

#include <functional>
#include <utility>

#include "game/core/Hook.h"
#include "game/core/Saved.h"
#include "game/maps/valley/ExplorRecords.h"
#include "game/maps/valley/ExplorTables.h"

// What happens in the valley, without a screen: its things and parts, the two explorers' work, the tasks and the boxes. Each
// operation changes and saves all that follows from it in one step.
class ExplorModel {
public:
    using Thing = Rec<ExplorSceneItemData>;
    using Explorer = Rec<ExplorNpcInfo>;
    using TaskRow = Rec<ExplorTaskInfo>;

    static ExplorModel& Instance();
    ExplorModel();

    Saved<Rec<ExplorData>> explorData{"explorscenedata", WhenMissing::Skip, {}};
    Saved<std::vector<Rec<ExplorTaskInfo>>> taskInfos{"explortaskinfo", WhenMissing::CreateEmpty, {}};
    Saved<Rec<ExplorNpcPos>> npcPos{"explornpcpos", WhenMissing::Skip, {}};

    // The player comes into the valley: whatever isn't there yet is made. Things that the tables have got since come, too.
    void Enter();
    void Forget();
    // Until the expedition is over, which may be while its land is still on the screen. Then there is nothing and nobody here.
    bool IsOn() const { return explorData && npcPos; }

    // Things
    Thing GetSceneItemData(int index) const;
    std::vector<Thing> GetOpneSceneDatas(int objid) const;  // open, and not done
    Thing GetNoOpenSceneData(int objid) const;
    static Rec<ExplorItemConfig> RowOf(const ExplorSceneItemData& thing);
    static Rec<ExplorPlace> PlaceOf(int index);
    // The picture of how it looks by now
    static std::string LookOf(const ExplorSceneItemData& thing);
    // What stands, or stood, where the tables put a thing of that kind first
    Thing FirstOf(int objid) const;
    static bool IsDone(const ExplorSceneItemData& thing) { return thing.isremove || thing.isrepair; }
    bool AreaIsOpen(int area) const;
    void OpenArea(int area);
    // Somebody could work on it now.
    bool AnswersTap(const ExplorSceneItemData& thing) const;
    // So many items are brought to it.
    void Deliver(ExplorSceneItemData& thing, const ItemReawrdInfo& items);
    static bool HasGot(const ExplorSceneItemData& thing, const ItemReawrdInfo& need);
    static bool MaterialIsEnough(const ExplorSceneItemData& thing);

    // Work. Whoever sets out has paid; after a kill they go on from there.
    std::vector<Explorer> Explorers() const;
    // They, and the clocks of what goes on by itself
    std::vector<Explorer> Works() const;
    Explorer At(int index) const;
    void SetOut(ExplorNpcInfo& explorer, const ExplorSceneItemData& thing);
    void BeginWork(ExplorNpcInfo& explorer);
    Explorer StartBuildFun(const ExplorSceneItemData& thing);  // nobody has to stay with it
    int GetLeftTime(ExplorNpcInfo& explorer) const;
    void FinishNow(ExplorNpcInfo& explorer);
    struct Done {
        int index = 0, area = 0, guest = 0;  // a part that opens, and another thing that changes with it; 0 for none
        int tili = 0, points = 0;
        bool scores = false, sprints = false;  // where the points count
        std::vector<std::string> items;      // for the blanket; they are the caller's to place or to store
    };
    Done Complete(ExplorNpcInfo& explorer);
    // What was done by then counts, whether anybody has seen it or not.
    void CompleteAll(int64_t end);
    void AddItemsToStore(const std::vector<std::string>& items);

    // Tasks
    std::vector<TaskRow> GetNoCompleteTask() const;
    int CountDone() const;
    bool IsNeedInTask(int id) const;
    void CheckTaskIsComplete(int objid);                  // a thing is done
    void Found(const std::string& itemId);                // it lies on the blanket: for the picture book, too
    bool Begin();                                         // with the first task; false when it has begun before
    // A thing that a task wants, and for which there are enough of an item by now. Each task tells of it once.
    Thing CheckCanCompleteTask(const ItemReawrdInfo& items);
    static inline Hook<void(const ExplorTaskConfig& task)> taskcompleteevent;
    static inline Hook<void()> taskprogressevent;  // some of what one wants is done

    // A task's story is told when the screen is free, which may be on a later visit.
    std::vector<int> StoriesDue() const { return explorData ? explorData->storiesDue : std::vector<int>(); }
    void StoryTold(int story);

    // Gifts for so many tasks, by their place in the list
    bool GiftIsTaken(const ExplorTaskProgress::Gift& gift) const;
    void TakeGift(const ExplorTaskProgress::Gift& gift);
    // All that are won and not taken yet: they are the caller's to pay.
    std::vector<ItemReawrdInfo> TakeGifts();

    // Boxes
    bool BoxIsOpen(const ExplorBoxPlace& box) const;
    void AddBoxToOpen(const ExplorBoxPlace& box);

private:
    const std::vector<Thing>& Things() const;
    void CheckTaskIsComplete(const std::string& itemId);
    void DropStrays();
    void GoOnWithTasks();
    void AddTaskInfo(int taskId);
    void AwaitStory(int story);
    void BeginAfter(const ExplorTaskConfig& task);
    void Finish(ExplorTaskInfo& task);
    int RepairNextItem(int objid);
};
