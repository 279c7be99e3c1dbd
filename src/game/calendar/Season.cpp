/*
 * Works out from the calendar which stage of the repeating seasons it is, and collects the things
 * made in it. The constructor hooks in EachSecond, which lets SetSeasonInfo compute the stage anew
 * and saves when it has changed, and AddSeasonReward, which checks each arriving item against that
 * stage. Both work on the saved seasonInfo.
 */
#include "game/calendar/Season.h"

#include <numeric>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/core/Calendar.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/PlayerView.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemPrefaScript.h"

static const bool s_model = Models::Add<Season>(42);

void SeasonInfo::SetSeasonInfo(const ActivityServerInfo& entry) {
    constexpr int64_t kDay = 86400;
    auto starts = Calendar::Starts(entry);
    if (starts.empty())
        return;
    startTime = starts.front();
    stageList.clear();
    for (const std::string& days : Split(entry.activity_param, ','))
        if (int length = ToInt(days); length > 0)
            stageList.push_back(length);
    cycleDay = std::accumulate(stageList.begin(), stageList.end(), 0);
    if (Clock::Now() < startTime) {
        stage = 0;
        return;
    }
    // With stages of 30 and 20 days, 85 days after the start are 35 days into a cycle of 50. The
    // loop takes off the first 30, and 5 days into stage 2 leave 15.
    int64_t gone = cycleDay ? (Clock::Now() - startTime) % (cycleDay * kDay) : 0;
    for (size_t i = 0; i < stageList.size(); gone -= stageList[i++] * kDay)
        if (gone < stageList[i] * kDay) {
            stage = int(i) + 1;
            stageLeftTime = int(stageList[i] * kDay - gone);
            return;
        }
}

Season& Season::Instance() {
    static Season season;
    return season;
}

Season::Season() {
    PlayerView::Now().seasonStage = [this] { return seasonInfo->stage; };
    Hooks::eachSecond.Add(49, this, [this] { EachSecond(); });
    ItemCreateManager::arrived.Add(kId, {Came::Made, Came::Built, Came::Dropped},
                                   [this](const ItemInfo& info, Object*) { AddSeasonReward(info); });
}

void Season::EachSecond() {
    constexpr int kFirstLevel = 10;  // of players who take part
    Rec<ActivityServerInfo> entry = Calendar::Find(kId);
    if (!entry || GameData::Instance().playInfo->playerLevel < kFirstLevel)
        return;
    int before = seasonInfo->stage;
    seasonInfo->SetSeasonInfo(*entry);
    // stageLeftTime is new by now as well, but only a new stage is saved.
    if (seasonInfo->stage == before)
        return;
    if (seasonInfo->stage)
        AddOnce(seasonInfo->openSeasonIds, seasonInfo->stage);
    seasonInfo.Save();
}

void Season::AddSeasonReward(const ItemInfo& item) {
    // In stage 3 only family 43 counts, and an item that is listed already is passed over.
    if (seasonInfo->stage == 0 || ToInt(item.itemType) != kFamilies + seasonInfo->stage || Holds(seasonInfo->seasonRewardList, item.itemId))
        return;
    seasonInfo->seasonRewardList.push_back(item.itemId);
    // Saved before the listeners hear of it.
    seasonInfo.Save();
    EventManager::dispatchEvent(EventType::GETSEASONREWARDEVENT, item.itemId);
    EventManager::dispatchEvent(EventType::UPDATESEASONREDSTATE);
}
