#include "game/maps/island/LandStories.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/EventManager.h"
#include "game/core/rows/StoryRows.h"
#include "game/maps/island/IslandCells.h"
#include "game/maps/island/IslandPopups.h"
#include "game/maps/island/IslandTasks.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaMapData.h"
#include "game/story/Stories.h"
#include "game/story/StoryDialogNew.h"
#include "game/story/StroyDialogNoRole.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideButtons.h"

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

constexpr int kEntered = 1;  // the island still has to explain itself

// Stories that fit every island. In these the island's own people speak as number 0.
static Table<StoryInfo> s_stories("storyList", "IsolaExcel");

static BaseStoryDialog::Lines LinesOf(int storyId) {
    auto lines = s_stories.All([=](const auto& line) { return line.id == storyId; });
    for (auto& line : lines)
        if (auto island = Data().Island(); island && !line->speakId) {
            line = std::make_shared<StoryInfo>(*line);
            line->speakId = island->activityId * 10 + 1;
        }
    return lines;
}

// An island may have words of its own for what is said on any of them after a task: 72815, 72825 … The others say it in the
// words of their theme.
static int WordsAfterTask(int task) {
    int island = Data().IslandId(), own = island * 100 + 10 * task + 5;
    return Stories::IsWritten(own) ? own : IsolaMapData::LookOf(island).talks + task;
}

int LandStories::AboutStatue(int pieces) {
    constexpr int kFirst = 99320, kWays = 4;
    int island = Data().IslandId();
    return kFirst + (2 * island + island / 100) % kWays * 10 + pieces;
}

constexpr int kAfterTasks = 99100, kAnyStatue = 99110, kArrival = 99120;

// Statues are spoken of at the beginning and with each of their pieces. Where nobody has written what is said on that
// island, the words for any statue do.
static int WordsFor(int storyId) {
    constexpr int kFirst = 2620, kOthers = 4021, kLast = 4079;
    if (Stories::IsWritten(storyId))
        return storyId;
    if (storyId >= kFirst && storyId <= kFirst + 80)
        return LandStories::AboutStatue((storyId - kFirst) / 10);
    if (storyId >= kOthers && storyId <= kLast)
        return LandStories::AboutStatue((storyId - kOthers) % 10);
    switch (int which = storyId % 10; storyId - which) {
    case kAfterTasks: return WordsAfterTask(which);
    case kAnyStatue: return LandStories::AboutStatue(which);
    case kArrival: return IsolaMapData::LookOf(Data().IslandId()).talks;
    default: return storyId;
    }
}

static int OpeningOf(const LandActivityInfo& island) {
    int own = island.activityId * 100;
    return Stories::IsWritten(own) ? own : kArrival;
}

using Wishes = IslandTasks::List<LandMainTaskState>;

// The first tasks are given once.
static Wishes Give(int frontId) {
    auto island = Data().Island();
    return !island || (!frontId && island->completetasknum) ? Wishes() : IslandTasks::UpdateMainTaskInfo(frontId);
}

static std::vector<BaseStoryDialog::Offer> Offers(const Wishes& tasks) {
    std::vector<BaseStoryDialog::Offer> offers;
    for (const auto& task : tasks)
        if (auto row = IslandTasks::GetMainTaskInfo(task->taskId))
            offers.push_back({IslandTasks::PictureOf(*row), task->totalNnum, IslandTasks::NameOf(*row)});
    return offers;
}

// Whoever is to reach or to mend something is shown where it is.
static void ShowPlace(const Wishes& tasks) {
    auto board = ItemCreateFactory::Shown();
    for (const auto& task : tasks) {
        bool isPlace = task->taskType == LandMainTaskState::Place || task->taskType == LandMainTaskState::Repair;
        Object* place = board && isPlace ? board->GetItemByItemId(ToText(task->taskItemId)) : nullptr;
        if (!place)
            continue;
        EventManager::dispatchEvent(EventType::MOVECAMERA, place->Position());
        if (task->taskType == LandMainTaskState::Place)
            place->Send("ShowArrowPaths");
        else
            place->Send("ShowJianTou", 3.f);
    }
}

constexpr int kFirstPlot = 4071;  // brings the first piece of the statue on island 407

static void Close(int storyId) {
    Stories::Ended(storyId);
    if (storyId == kFirstPlot)
        IslandCells::AddPlotId(1);
    auto island = Data().Island();
    bool isNew = Data().isolaStateInfo->firstEnter == kEntered;
    if (isNew && island && island->typindex >= LandActivityInfo::Costumes && WordsFor(storyId) == WordsFor(OpeningOf(*island)))
        DialogManager::Call("OpenLandDesc");
}

// Some are played on a stage, and one reads only what is said there.
static BaseStoryDialog* OpenDialog(int words) {
    static const std::vector<int> kPlayed{72800, 72825, 72835};
    auto act = std::find(kPlayed.begin(), kPlayed.end(), words);
    if (act == kPlayed.end())
        return DialogManager::Open<StoryDialogNew>("StroyDialogNew", "").Get();
    auto story = DialogManager::Open<StroyDialogNoRole>("StroyDialogNoRole", "");
    story->ShowInSceneAni("InScene728", "stand" + ToText(int(act - kPlayed.begin()) + 1));
    return story;
}

static void Tell(int storyId, const Wishes& tasks = {}) {
    int words = WordsFor(storyId);
    if (!Stories::IsWritten(words) && LinesOf(words).empty())
        return;
    Store::SetInt(Stories::BeingTold(), storyId);
    PopupQueue::OpenDiaogByName("StroyDialog" + ToText(storyId), IslandPopups::Story, [=]() -> Object* {
        BaseStoryDialog* story = OpenDialog(words);
        auto lines = LinesOf(words);
        story->UpdateBySotryId(words, lines.empty() ? StoryRows::listStory() : lines);
        Store::SetInt(Stories::BeingTold(), storyId);  // whoever leaves in the middle hears it again, whatever words it has borrowed
        story->giveTasks = [=] { return Offers(tasks); };
        story->closeCallBack = [=](int) {
            Close(storyId);
            ShowPlace(tasks);
        };
        return &story->Owner();
    });
}

void LandStories::OpenStoryDlg(int storyId) { Tell(storyId); }

void LandStories::Follow(int storyId, int frontId) {
    auto tasks = Give(frontId);
    SideButtons::Update();
    Tell(storyId, tasks);
}

// Somebody left before it could begin.
static bool OwesFirstPlot(const LandActivityInfo& island) {
    return island.activityId == kFirstPlot / 10 && Data().isolaStateInfo->firstEnter > kEntered && !Holds(island.completeplots, 1);
}

void LandStories::Begin() {
    auto island = Data().Island();
    if (!island || Data().State() == LandActivityState::END)
        return;
    int& firstEnter = Data().isolaStateInfo->firstEnter;
    bool isNew = !firstEnter, tellsMore = island->typindex >= LandActivityInfo::Costumes;
    if (isNew) {
        firstEnter = kEntered;
        Data().SaveIsolaStateInfo();
        Store::Delete(Stories::BeingTold());  // in an earlier run, or on an island that shares the scene
    }
    int left = Store::Int(Stories::BeingTold());
    if (!left && OwesFirstPlot(*island))
        left = kFirstPlot;
    if (left)
        Tell(left);
    IslandTasks::CatchUp();
    Follow(isNew && tellsMore ? OpeningOf(*island) : 0, 0);
    // What there is to do there is told until somebody has read it.
    if (firstEnter == kEntered && (isNew ? !tellsMore : !left))
        PopupQueue::OpenDiaogByName("LandStarDescDlg", IslandPopups::Story, [] { return DialogManager::Call("OpenLandDesc"); });
}
