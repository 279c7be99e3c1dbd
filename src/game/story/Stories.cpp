/*
 * Decides which story begins and remembers how far each has come. What happens in the game is
 * matched against apperaType and apperaCanshu in the story table, and Begin sends PLAYSTORY for
 * the first line that fits. A story can wait in a saved list through Await until Told or Drop
 * takes it out, while a separate mark names the one being told. Told also records it in storyList,
 * unless it belongs to an event, and WentOnAfter and IsDone read that list later. TellMissed
 * searches the table for stories whose condition is met already.
 */
#include "game/story/Stories.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Log.h"
#include "engine/core/Registry.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/TaskModel.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/StoryRows.h"

// One call starts one story at most: a story can have several lines in the table, and the search
// stops at the first that fits.
template <class Fits>
static bool Begin(Fits&& fits) {
    for (const auto& line : StoryRows::listStory())
        if (fits(*line)) {
            EventManager::dispatchEvent(EventType::PLAYSTORY, line->id);
            return true;
        }
    return false;
}

// Which items bring it, as soon as the player has the level, and the land where they are needed: "LEVEL;[ITEM,ITEM];LAND".
static std::vector<std::string> FirstSights(const StoryInfo& line) {
    const GameData& game = GameData::Instance();
    auto parts = Split(line.apperaCanshu, ';');
    // For level 8 with land 4 open, "7;[12,13];4" gives the items of [12,13]; at level 6, or
    // without that land, the list is empty. So an empty list also means that it is too early.
    bool ready = parts.size() >= 2 && ToInt(parts[0]) <= game.playInfo->playerLevel &&
                 (parts.size() == 2 || Holds(game.playInfo->openMapTypeList, ToInt(parts[2])));
    return ready ? Listed(parts[1]) : std::vector<std::string>();
}

static bool HasSeen(const std::vector<std::string>& items) {
    return std::ranges::any_of(items, [](const std::string& id) { return GameData::Instance().GetTuJianRewardInfo(id) != nullptr; });
}

// Hooks TaskDone up to TaskModel at program start; the comma gives the static a value whatever Add
// returns.
static const bool s_follows = (TaskModel::storyFollows.Add(Stories::TaskDone), true);

static bool IsOfLand(const StoryInfo& line, int mapType) {
    return line.apperaType == "3" && line.apperaCanshu == ToText(mapType);
}

// What is asked for last is told first: the land's own story while one sees it. The other leads away, to what the player has for it.
void Stories::LandOpened(int mapType) {
    Begin([=](const StoryInfo& line) {
        // The bracket and semicolon keep land 4 from matching land 14, and entries that name no
        // land don't fit.
        return line.apperaType == "6" && line.apperaCanshu.ends_with("];" + ToText(mapType)) && HasSeen(FirstSights(line));
    });
    // The result of the first search isn't looked at, so both stories can be asked for.
    Begin([=](const StoryInfo& line) { return IsOfLand(line, mapType); });
}

bool Stories::TaskDone(int taskId) {
    return Begin([=](const StoryInfo& line) { return line.apperaType == "2" && line.apperaCanshu == ToText(taskId); });
}

bool Stories::WentOnAfter(const std::string& taskId) {
    const auto& told = GameData::Instance().playInfo->storyList;
    return std::ranges::any_of(StoryRows::listStory(), [&](const auto& line) {
        return line->apperaType == "2" && line->apperaCanshu == taskId && Holds(told, line->id);
    });
}

void Stories::ItemMade(const std::string& itemId) {
    Begin([&](const StoryInfo& line) { return line.apperaType == "6" && Holds(FirstSights(line), itemId); });
}

void Stories::ItemFound(const std::string& itemId) {
    Begin([&](const StoryInfo& line) { return line.apperaType == "5" && Holds(FirstSights(line), itemId); });
}

std::vector<std::string> Stories::ThingsOf(int storyId) {
    const auto line = First(StoryRows::listStory(), [=](const auto& line) { return line->id == storyId; });
    return line && (line->apperaType == "5" || line->apperaType == "6") ? FirstSights(*line) : std::vector<std::string>();
}

void Stories::Felled(const std::string& itemId) {
    Begin([&](const StoryInfo& line) { return line.apperaType == "4" && Holds(Listed(line.apperaCanshu), itemId); });
}

void Stories::Play(int storyId) {
    Begin([=](const StoryInfo& line) { return line.id == storyId; });
}

bool Stories::IsWritten(int storyId) {
    const auto& lines = StoryRows::listStory();
    return std::any_of(lines.begin(), lines.end(), [=](const auto& line) { return line->id == storyId; });
}

bool Stories::IsOfEvent(int storyId) {
    static constexpr int kTheirs[] = {2310, 2610, 3510, 3511, 3512, 3513, 3520, 3530, 3540, 3570, 3580, 3590, 3591,
                                      3592, 3593, 3620, 3630, 3640, 3650, 3660, 3670, 3680, 3690, 3700, 3710, 3720,
                                      3730, 3740, 3750, 3760, 3770, 3780, 3790, 3901, 3902, 3940, 3950, 3960, 7240,
                                      18101, 18103, 18105, 18107, 18109};
    return Holds(kTheirs, storyId);
}

static Registry<int, std::function<void()>>& Sequels() {
    // Built at first use, because AddSequel can be called while statics of other files are
    // initialised, in an order that isn't fixed.
    static Registry<int, std::function<void()>> sequels("the story with a sequel");
    return sequels;
}

bool Stories::AddSequel(int storyId, std::function<void()> sequel, CodePlace code) {
    return Sequels().Add(storyId, std::move(sequel), code);
}

void Stories::Ended(int storyId) {
    if (const auto sequel = Sequels().Find(storyId))
        Guard("sequel", *sequel);
}

// Stories that wait

std::string Stories::BeingTold(const std::string& map) {
    // "LandActivity7" gives the key "storyIdLandActivity7", while maps that aren't named here
    // share plain "storyId".
    const bool ownStories = map.starts_with("LandActivity") || map.starts_with("ExploreLand") || map == "FairytownScene" ||
                            map == "ZoomScene";
    return "storyId" + (ownStories ? map : "");
}

std::string Stories::BeingTold() { return BeingTold(Scene::Name()); }

constexpr const char* kDue = "storiesDue";

std::vector<int> Stories::Due() {
    std::vector<int> due;
    // Ids that no longer stand in the table are left out here, and the next SaveDue drops them
    // from the store too.
    for (const std::string& id : Split(Store::Text(kDue), ','))
        if (IsWritten(ToInt(id)))
            due.push_back(ToInt(id));
    return due;
}

bool Stories::IsLandDue(int mapType) {
    const auto due = Due();
    return std::ranges::any_of(StoryRows::listStory(), [&](const auto& line) { return IsOfLand(*line, mapType) && Holds(due, line->id); });
}

static void SaveDue(const std::vector<int>& due) {
    std::string text;
    for (int id : due)
        text += (text.empty() ? "" : ",") + ToText(id);
    text.empty() ? Store::Delete(kDue) : Store::SetText(kDue, text);
}

void Stories::Await(int storyId) {
    std::vector<int> due = Due();
    // Ids without a line in the table and those already waiting are ignored, so a second call
    // neither doubles a story nor changes its turn.
    if (!IsWritten(storyId) || Holds(due, storyId))
        return;
    due.push_back(storyId);
    SaveDue(due);
}

void Stories::Drop(int storyId) {
    std::vector<int> due = Due();
    if (std::erase(due, storyId))
        SaveDue(due);
    // The mark may belong to another story, which must stay marked.
    if (Store::Int(BeingTold()) == storyId)
        Store::Delete(BeingTold());
}

void Stories::Told(int storyId) {
    GameData& game = GameData::Instance();
    // Stories of events skip the record, which leaves them free to be told again; the waiting list
    // and the mark are cleared for both kinds.
    if (!IsOfEvent(storyId)) {
        game.playInfoCtl.AddStoryId(storyId);
        game.playInfo.Save();
    }
    Drop(storyId);
}

// Missed stories

// A task that some story has handed out, and that is no longer there.
static bool IsDone(const std::string& taskId) {
    const auto& told = GameData::Instance().playInfo->storyList;
    const auto& lines = StoryRows::listStory();
    bool handedOut = std::any_of(lines.begin(), lines.end(), [&](const auto& line) {
        // A story that is recorded but still marked as being told hasn't been finished, so its
        // tasks don't count as handed out.
        bool toItsEnd = std::count(told.begin(), told.end(), line->id) && Store::Int(Stories::BeingTold()) != line->id;
        return toItsEnd && Holds(Split(line->taskIds, ','), taskId);
    });
    return handedOut && !TaskModel::Instance().taskStateDic.Has(ToInt(taskId));
}

static bool IsOldFriend(const std::string& itemId) {
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(itemId);
    int latest = GameData::Instance().playInfo->roleLevel;
    return item && item->IsFriend() && itemId != CommonUtils::GetRoleItemIdByRoleLv(latest);
}

// Of friends and lands only the latest has its turn, unless there is a task to hand out: whoever comes back to find many
// new stories isn't held up by them.
static bool HasCome(const StoryInfo& line) {
    const GameData& game = GameData::Instance();
    if (line.apperaType == "2")
        return IsDone(line.apperaCanshu);
    if (line.apperaType == "3") {
        const auto& lands = game.playInfo->openMapTypeList;
        auto land = std::ranges::find(lands, ToInt(line.apperaCanshu));
        // With lands 1, 2 and 4 open in that order, the story of 4 comes, that of 2 only if it has
        // tasks, and that of 3 not at all.
        return land != lands.end() && (land + 1 == lands.end() || !line.taskIds.empty());
    }
    // Types other than 2, 3 and 6 get an empty list here and so end with false.
    auto items = line.apperaType == "6" ? FirstSights(line) : std::vector<std::string>();
    return std::any_of(items.begin(), items.end(), [&](const std::string& id) {
        return game.GetTuJianRewardInfo(id) && (!IsOldFriend(id) || !line.taskIds.empty());
    });
}

void Stories::TellMissed() {
    // Unlike Begin, this goes through the whole table and can send several stories; sortId 1 picks
    // the opening line of each. Whether one has been told isn't asked here.
    for (const auto& line : StoryRows::listStory())
        if (line->sortId == 1 && HasCome(*line))
            EventManager::dispatchEvent(EventType::PLAYSTORY, line->id);
}
