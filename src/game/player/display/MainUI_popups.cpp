#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/data/Store.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/GameData.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/PlayerRows.h"
#include "game/core/rows/StoryRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/player/display/MainUI.h"
#include "game/story/Stories.h"
#include "game/story/StoryDialogNew.h"
#include "game/ui/NewGetRewardDlg.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SawEnough.h"

constexpr int kPostcard = 2310;  // from the zoo, told again as often as it comes

// That of an event that is over, or of an island, has lost its sense.
static bool IsLate(int story) {
    return !Stories::IsWritten(story) || Stories::isPast(story) || std::ranges::any_of(TimedEvent::All(), [=](const TimedEvent* event) {
        return event->GetPlan().story == story && !event->IsOpen();
    });
}

static bool IsTold(int story) { return story != kPostcard && Holds(GameData::Instance().playInfo->storyList, story); }

static bool HandsOutTask(int story) {
    const auto line = First(StoryRows::listStory(), [=](const auto& line) { return line->id == story; });
    return line && !line->taskIds.empty();
}

// A friend's first words
static bool IsChat(int story) {
    return !HandsOutTask(story) && std::ranges::any_of(Stories::ThingsOf(story), [](const std::string& id) {
        Rec<ItemInfo> item = ItemRows::GetItemInfoById(id);
        return item && item->IsFriend();
    });
}

// "Tap it!" is said about what stands there: whoever was quicker knows, but not who has merged it.
static bool IsKnown(int story) {
    const auto* board = ItemCreateManager::Instance();
    const auto things = Stories::ThingsOf(story);
    auto isGone = [=](const std::string& id) {
        Rec<ItemInfo> item = ItemRows::GetItemInfoById(id);
        return board->GetItemListById(id).empty() && (!item || board->GetItemListById(item->composeId).empty());
    };
    return board && !things.empty() && !HandsOutTask(story) && !IsChat(story) && std::ranges::all_of(things, isGone);
}

// Who has already spoken of a task of their own doesn't say their first words any more.
static bool IsTooLate(int story) {
    const auto& lines = StoryRows::listStory();
    const int friendly = IsChat(story) ? First(lines, [=](const auto& line) { return line->id == story; })->speakId : 0;
    return friendly && std::ranges::any_of(lines, [=](const auto& line) {
        return line->speakId == friendly && !line->taskIds.empty() && Stories::WentOnAfter(line->taskIds);
    });
}

// Whatever the last coin brings, such as a new level, comes after the story.
static Object* OpenStory(const DlgInfo& info) {
    if (IsTold(info.data) || IsLate(info.data))
        return nullptr;
    if (IsKnown(info.data) || IsTooLate(info.data)) {
        Stories::Told(info.data);
        return nullptr;
    }
    if (Object* waits = PopupQueue::AfterLastCoin(info))
        return waits;
    if (BaseStoryDialog::EndUntold(info.data))
        return nullptr;
    auto story = DialogManager::Open<StoryDialogNew>("StroyDialogNew", "");
    story->UpdateBySotryId(info.data);
    story->told = Stories::Told;
    story->closeCallBack = Stories::Ended;
    return &story->Owner();
}

static Object* OpenLevelUpDlg(const DlgInfo&) { return DialogManager::Open("LevelDialog", ""); }

static Object* OpenItemRewardDlog(const DlgInfo& info) {
    auto dialog = DialogManager::Open<NewGetRewardDlg>("NewGetRewardDlg", "gift_open");
    dialog->InitRewardPanel(info.itemReawrds, {});
    return &dialog->Owner();
}

static const bool s_openers[] = {
    PopupQueue::AddOpener(MainUI::kStory, OpenStory),
    PopupQueue::AddOpener(MainUI::kLevelUp, OpenLevelUpDlg),
    PopupQueue::AddOpener(MainUI::kRewards, OpenItemRewardDlog),
};

// A level is taken when the last icon of its experience has arrived. One that asks for nothing is a slip of the table.
void MainUI::OpenLevelUp() {
    const GameData& game = GameData::Instance();
    Rec<LevelInfo> level = PlayerRows::GetLevelUpInfo(game.playInfo->playerLevel);
    if (level && level->needExp > 0 && std::min(game.UIInfo.curExp, game.playInfo->curExp) >= level->needExp)
        PopupQueue::AskFor({kLevelUp});
}

// What a friend of an earlier visit chats about has time, and so has where one is invited to. All else belongs to what the player has just done.
static int64_t GoneOf(int story) {
    constexpr int kFirstPet = 120200, kToTheTown = 10001;
    const bool hasTime = story == kPostcard || story == kFirstPet || story == kToTheTown || IsChat(story);
    return hasTime ? PopupQueue::kStays : PopupQueue::kDeed;
}

// What was being told when the game was closed goes on first, then come those that waited. The queue shows what it gets last.
void MainUI::ResumeStories() {
    std::vector<int> stories = Stories::Due();
    std::ranges::reverse(stories);
    const int broken = Store::Int("storyId");
    if (broken) {
        std::erase(stories, broken);
        stories.push_back(broken);
    }
    for (int story : stories)
        if (IsLate(story))
            Stories::Drop(story);
        else
            PopupQueue::AskFor({kStory, story}, story == broken ? PopupQueue::kDeed : GoneOf(story));
}

void MainUI::PlayStoryEvent(const EventData& event) {
    int id = event.data.To<int>();
    if (IsTold(id))
        return;
    Stories::Await(id);
    const bool wakes = IsChat(id) && PlayedFor() > 0;  // just now, under the player's finger
    PopupQueue::AskFor({kStory, id}, wakes ? PopupQueue::kDeed : GoneOf(id));
}
