/*
 * Links the stories and lessons of the main map to events. A requested story is noted as owed
 * through Stories and asked for again on the first frame, so one that could not begin earlier gets
 * another chance. Opened land with a lesson starts Teach, which waits for the stories before it
 * puts the lesson into the PopupQueue.
 */
#include "game/board/Chapters.h"

#include <algorithm>

#include "engine/core/Scene.h"
#include "engine/data/Store.h"
#include "game/board/GuideDlg.h"
#include "game/core/GameData.h"
#include "game/core/Stories.h"
#include "game/core/rows/MapUnLockInfo.h"
#include "game/net/AdManager.h"
#include "game/ui/PopupQueue.h"

COMPONENT(Chapters, Component);

constexpr int kLesson = 6;    // the popup
constexpr int kWorkers = 30;  // the story in which they come

// Registers the opener under the same number that Teach queues; the map type travels as the
// popup's data.
[[maybe_unused]] static const bool s_lesson =
    PopupQueue::AddOpener(kLesson, [](const DlgInfo& info) { return GuideDlg::OpenFor(info.data); });

void Chapters::OnShow() {
    EventManager::addEventListener(EventType::PLAYSTORY, {this, &Chapters::StoryAsked});
    EventManager::addEventListener(EventType::OPENYUNEVENT, {this, &Chapters::LandOpened});
}

void Chapters::OnHide() {
    EventManager::removeEventListener(EventType::PLAYSTORY, {this, &Chapters::StoryAsked});
    EventManager::removeEventListener(EventType::OPENYUNEVENT, {this, &Chapters::LandOpened});
}

void Chapters::OnFirstFrame() {
    for (int story : Stories::Owed())
        EventManager::dispatchEvent(EventType::PLAYSTORY, story);
}

void Chapters::StoryAsked(const EventData& event) {
    int story = event.data.To<int>();
    if (story == kWorkers)
        AdManager::GameBuryingPoint("20301");
    // A story already in the saved list is not owed again, or Teach would go on waiting for it.
    const auto& told = GameData::Instance().playInfo->storyList;
    if (std::find(told.begin(), told.end(), story) == told.end())
        Stories::Owe(story);
}

void Chapters::LandOpened(const EventData& event) {
    if (const auto* area = event.data.If<Rec<MapUnLockInfo>>(); area && GuideDlg::HasLesson((*area)->mapType))
        Start(Teach((*area)->mapType));
}

Task Chapters::Teach(int mapType) {
    co_await Seconds(0.5f);
    // Both must hold: no story is still owed, and no storyId is left in the store.
    co_await Until([] { return Stories::Owed().empty() && !Store::Has("storyId"); });
    if (auto* queue = Scene::Find<PopupQueue>())
        queue->AddDlgToList({kLesson, mapType});
}
