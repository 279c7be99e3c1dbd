#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/data/Store.h"
#include "game/calendar/TimedEvent.h"
#include "game/core/GameData.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/PlayerRows.h"
#include "game/core/rows/StoryRows.h"
#include "game/player/display/MainUI.h"
#include "game/story/Stories.h"
#include "game/story/StoryDialogNew.h"
#include "game/ui/NewGetRewardDlg.h"
#include "game/ui/PopupQueue.h"

constexpr int kPostcard = 2310;  // from the zoo, told again as often as it comes

// Whatever the last coin brings, such as a new level, comes after the story.
static Object* OpenStory(const DlgInfo& info) {
    if (!Stories::IsWritten(info.data))
        return nullptr;
    if (Object* waits = PopupQueue::AfterLastCoin(info))
        return waits;
    auto story = DialogManager::Open<StoryDialogNew>("StroyDialogNew", "");
    story->UpdateBySotryId(info.data);
    story->told = Stories::Told;
    story->closeCallBack = Stories::Ended;
    return &story->Owner();
}

static Object* OpenLevelUpDlg(const DlgInfo&) { return DialogManager::Open("LevelDialog", ""); }

static Object* OpenItemRewardDlog(const DlgInfo& info) {
    auto dialog = DialogManager::Open<NewGetRewardDlg>("NewGetRewardDlg");
    dialog->InitRewardPanel(info.itemReawrds, {});
    return &dialog->Owner();
}

static const bool s_openers[] = {
    PopupQueue::AddOpener(MainUI::kStory, OpenStory),
    PopupQueue::AddOpener(MainUI::kLevelUp, OpenLevelUpDlg),
    PopupQueue::AddOpener(MainUI::kRewards, OpenItemRewardDlog),
};

void MainUI::QueueOnce(int dlgId, int data) {
    if (!m_popups->IsInDlg(dlgId, data))
        m_popups->AddDlgToList({dlgId, data});
}

// A level is taken when the last icon of its experience has arrived.
void MainUI::OpenLevelUp() {
    const GameData& game = GameData::Instance();
    Rec<LevelInfo> level = PlayerRows::GetLevelUpInfo(game.playInfo->playerLevel);
    if (level && std::min(game.UIInfo.curExp, game.playInfo->curExp) >= level->needExp)
        QueueOnce(kLevelUp, 0);
}

// That of an event that is over, or of an island, has lost its sense.
static bool IsLate(int story) {
    return !Stories::IsWritten(story) || Stories::isPast(story) || std::ranges::any_of(TimedEvent::All(), [=](const TimedEvent* event) {
        return event->GetPlan().story == story && !event->IsOpen();
    });
}

// What was being told when the game was closed goes on first, then come those that waited. The queue shows what it gets last.
void MainUI::ResumeStories() {
    std::vector<int> stories = Stories::Due();
    std::ranges::reverse(stories);
    if (int broken = Store::Int("storyId")) {
        std::erase(stories, broken);
        stories.push_back(broken);
    }
    for (int story : stories)
        IsLate(story) ? Stories::Drop(story) : QueueOnce(kStory, story);
}

// A friend's first words, unless they hand out a task
static bool IsChat(int story) {
    const auto line = First(StoryRows::listStory(), [=](const auto& line) { return line->id == story; });
    return line && line->taskIds.empty() && std::ranges::any_of(Stories::ThingsOf(story), [](const std::string& id) {
        Rec<ItemInfo> item = ItemRows::GetItemInfoById(id);
        return item && item->IsFriend();
    });
}

// A new level brings recipes and land already, and a new friend a present and a task: what else comes with them waits until
// the player has played on.
static bool HasTime(int story) {
    constexpr int kFirstPet = 120200;
    return story == kPostcard || story == kFirstPet || IsChat(story);
}

static bool IsOfTask(int story) {
    const auto line = First(StoryRows::listStory(), [=](const auto& line) { return line->id == story; });
    return line && line->apperaType == "2";
}

static bool AnotherTaskWaits(int story) {
    return std::ranges::any_of(Stories::Due(), [=](int due) { return due != story && IsOfTask(due); });
}

// Tasks that were done at once are told by one screen, and each has its own story. All of them come before what has time.
static Task TellLater(int story, Ref<PopupQueue> popups) {
    constexpr double kPlay = 20;
    const bool ofTask = IsOfTask(story);
    for (double since = Clock::Time(); Clock::Time() < since + kPlay || (!ofTask && AnotherTaskWaits(story));) {
        co_await NextFrame();
        if (PopupQueue::MapCovered() || !popups->DliListIsNull())
            since = Clock::Time();
    }
    if (Holds(Stories::Due(), story))
        PopupQueue::AskFor({MainUI::kStory, story});
}

void MainUI::PlayStoryEvent(const EventData& event) {
    int id = event.data.To<int>();
    const auto& told = GameData::Instance().playInfo->storyList;
    if (id != kPostcard && Holds(told, id))
        return;
    const bool hasTime = HasTime(id) || (IsOfTask(id) && AnotherTaskWaits(id));
    Stories::Await(id);
    if (hasTime)
        Start(TellLater(id, m_popups));
    else
        QueueOnce(kStory, id);
}
