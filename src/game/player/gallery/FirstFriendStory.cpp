/*
 * Completes main task 1080 once its stored count stands at 2 and the player isn't being led to the
 * hidden things, and adds a test row that replays story 10.
 */
#include "game/player/gallery/FirstFriendStory.h"

#include "engine/data/Store.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/TaskModel.h"
#include "game/player/gallery/FindFaultDataCtl.h"
#include "game/story/Stories.h"
#include "game/ui/TestCtl.h"

constexpr const char* kKey = "task1080";
constexpr int kWaits = 2;

bool ShowMergryJuqing() {
    constexpr int kFirstFriend = 1080;
    if (Store::Int(kKey) != kWaits || FindFaultDataCtl::Instance().findFaultData->isIngoodsguide)
        return false;
    // With the entry gone first, a later call finds nothing waiting, and the task isn't completed
    // again.
    Store::Delete(kKey);
    TaskModel::Instance().MainTaskComplete(kFirstFriend);
    EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
    return true;
}

static const bool s_row = TestCtl::Add(20, {"prop/book", "150666", [](const std::string&) {
    constexpr int kFirstStory = 10;
    std::erase(GameData::Instance().playInfo->storyList, kFirstStory);
    Stories::Play(kFirstStory);
    return true;
}});
