/*
 * Keeps a track of gifts for each of five statues: merges count its steps up, time closes it, and
 * a purchase makes its steps claimable. Arriving items drive UpdateStatueLevelGiftProgress, a hook
 * drives UpdateLeftTime each second, and the shop's offer calls Buy. Steps go from Counting to
 * Done to Claimed; a track opens with its first Done step and closes when its time is over or all
 * is claimed. The saved records are the only state; they are matched with the table on reading,
 * and changes to them are saved soon and told by events.
 */
#include "game/life/producers/StatueGifts.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/core/EventManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/core/Unseen.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/producers/StatueModel.h"
#include "game/net/Purchases.h"
#include "game/ui/PaidTwice.h"

using Track = StatueGifts::Track;

static Table<StatueLevelGiftInfo> s_rows("statueLevelGiftInfos", "ActivityExcel");
static const bool s_model = Models::Add<StatueGifts>();
static const bool s_goods =
    Purchases::AddOffer("statueGifts", [](const std::string& statueId) { StatueGifts::Instance().Buy(ToInt(statueId)); });
// Instance is called inside the hooks and not here, so the model isn't built while the program's
// static objects are still being set up.
static const bool s_hears = [] {
    ItemCreateManager::arrived.Add({Came::Made, Came::Begun}, [](const ItemInfo& info, Object*) {
        StatueGifts::Instance().UpdateStatueLevelGiftProgress(ToInt(info.itemId));
    });
    Hooks::eachSecond.Add([] { StatueGifts::Instance().UpdateLeftTime(); });
    return true;
}();

StatueGifts& StatueGifts::Instance() {
    static StatueGifts gifts;
    return gifts;
}

// Says only that a step is done. Whether the track is bought, and the step can be claimed, is for
// the caller to ask, as HasReward does.
bool StatueGiftStateInfo::HasRewards() const {
    return First(giftStates, [](const auto& step) { return step->state == StatueGiftState::Done; }) != nullptr;
}

static Track NewTrack(int statueId) {
    auto track = std::make_shared<StatueGiftStateInfo>();
    track->statueId = statueId;
    // The statue's id has to be that of an existing item, since its name is read without a test.
    int name = ToInt(ItemRows::GetItemInfoById(ToText(statueId))->itemName);
    for (const auto& row : s_rows.All([&](const auto& row) { return row.statueId == statueId; }))
        track->giftStates.push_back(std::make_shared<StatueGiftState>(StatueGiftState{
            .id = row->id, .needitemId = row->needitemId, .totalitem = row->neednumitem, .langeid = name}));
    return track;
}

static const std::vector<int> kStatues{800, 810, 861, 862, 863};

// Each of the five has its track, with all its steps.
static void Complete(std::vector<Track>& tracks) {
    // A saved track stays the same object, with its purchase and times. If steps 1 and 2 are saved
    // and the table has 1, 2 and 3, the saved two keep their counts and a fresh 3 is added. A
    // saved step also keeps its own goal, even where the table's row now has another number.
    std::vector<Track> whole;
    for (int statueId : kStatues) {
        Track track = First(tracks, [=](const auto& known) { return known->statueId == statueId; }), fresh = NewTrack(statueId);
        for (auto& step : fresh->giftStates)
            if (auto known = track ? First(track->giftStates, [&](const auto& one) { return one->id == step->id; }) : nullptr)
                step = known;
        if (track)
            track->giftStates = fresh->giftStates;
        whole.push_back(track ? track : fresh);
    }
    tracks = std::move(whole);
}

StatueGifts::StatueGifts() {
    activityData.onRead.Add([this] {
        // Unseen gets the saved lists before Complete runs, because Complete drops every track and
        // step that the tables don't know.
        Unseen(activityData).Sort(Tracks(), [](const Track& track) { return Holds(kStatues, track->statueId); });
        for (const Track& track : Tracks())
            Unseen(activityData, ToText(track->statueId)).Sort(track->giftStates, [&](const auto& step) {
                return bool(GetStatueLevelGiftInfo(track->statueId, step->id));
            });
        Complete(Tracks());
    });
}

// Returns the saved list itself, so a change to a track is a change to the record and needs a
// SaveSoon.
std::vector<Track>& StatueGifts::Tracks() {
    if (!activityData->statueLevelGiftData)
        activityData->statueLevelGiftData = std::make_shared<StatueLevelGiftData>();
    auto& tracks = activityData->statueLevelGiftData->statueGiftStateInfos;
    if (tracks.empty())
        Complete(tracks);
    return tracks;
}

// Null for an id that isn't one of the five.
Track StatueGifts::GetGiftStatueState(int statueId) {
    return First(Tracks(), [&](const auto& track) { return track->statueId == statueId; });
}

bool StatueGifts::StatueLevelGiftIsOpen() {
    return First(Tracks(), [](const auto& track) { return track->openState == StatueGiftStateInfo::Open; }) != nullptr;
}

bool StatueGifts::HasReward() {
    return First(Tracks(), [](const auto& track) { return track->isbuy && track->HasRewards(); }) != nullptr;
}

// Rewards

Rec<StatueLevelGiftInfo> StatueGifts::GetStatueLevelGiftInfo(int statueId, int id) {
    return s_rows.First([&](const auto& row) { return row.statueId == statueId && row.id == id; });
}

std::vector<ItemReawrdInfo> StatueGifts::RewardsOf(const StatueLevelGiftInfo& row) {
    std::vector<ItemReawrdInfo> rewards;
    // A reward such as "12,3" becomes item 12, three times. An empty field or one without exactly
    // two parts is left out, so the result has none, one or two entries.
    for (const std::string* reward : {&row.reward1, &row.reward2})
        if (auto parts = Split(*reward, ','); parts.size() == 2)
            rewards.push_back({ToInt(parts[0]), ToInt(parts[1])});
    return rewards;
}

std::vector<ItemReawrdInfo> StatueGifts::GetStatueGiftRewards(int statueId) {
    std::vector<ItemReawrdInfo> all;
    for (const auto& row : s_rows.All([&](const auto& row) { return row.statueId == statueId; }))
        for (const ItemReawrdInfo& reward : RewardsOf(*row)) {
            // "12,1" in one row and "12,2" in another make one entry of item 12 with 3. Steps that
            // are already claimed count too, as this reads the table and not the track.
            auto same = std::find_if(all.begin(), all.end(), [&](const auto& other) { return other.itemId == reward.itemId; });
            if (same == all.end())
                all.push_back(reward);
            else
                same->itemNum += reward.itemNum;
        }
    return all;
}

// Counting

void StatueGifts::UpdateStatueLevelGiftProgress(int itemId) {
    for (const Track& track : Tracks()) {
        if (track->openState == StatueGiftStateInfo::Closed || !StatueModel::Instance().StatueHasComplete(ToText(track->statueId)))
            continue;
        for (const auto& step : track->giftStates) {
            // The search goes on after a hit: one item may count for several steps, and in more
            // than one track.
            if (step->needitemId != itemId || step->state != StatueGiftState::Counting)
                continue;
            // Counted up before it is compared, so with a total of 3 the third merge finishes the
            // step. Only the first finished step finds the track at NotYet and opens it.
            bool done = ++step->curitemnum >= step->totalitem, opens = done && track->openState == StatueGiftStateInfo::NotYet;
            if (done)
                step->state = StatueGiftState::Done;
            if (opens) {
                track->openState = StatueGiftStateInfo::Open;
                // The thirty days start here. With openTime left at 0 the end would lie far in the
                // past, and UpdateLeftTime would close the track within a second.
                track->openTime = Clock::Now();
            }
            activityData.SaveSoon();
            if (opens)
                EventManager::dispatchEvent(EventType::OPENSTATUELEVELGIFTEVENT);
            if (!done)
                continue;
            // Event and hook come last, so whoever hears them finds the step done and the track
            // open.
            EventManager::dispatchEvent(EventType::COMPLETESTATELEVELGIFTEVENT, track);
            earned(*track);
        }
    }
}

void StatueGifts::Close(const Track& track) {
    track->openState = StatueGiftStateInfo::Closed;
    activityData.SaveSoon();
    // The same event tells of opening and of closing, so listeners have to ask for the state.
    EventManager::dispatchEvent(EventType::OPENSTATUELEVELGIFTEVENT);
}

void StatueGifts::UpdateLeftTime() {
    for (const Track& track : Tracks())
        if (track->openState == StatueGiftStateInfo::Open && !track->isbuy && track->EndTime() <= Clock::Now())
            Close(track);
}

// A payment that arrives when the track's time is over opens it again.
void StatueGifts::Buy(int statueId) {
    Track track = GetGiftStatueState(statueId);
    // A second payment for the same track has nothing left to unlock and is made good in gems.
    if (track->isbuy)
        return GiveGemsFor(price);
    // From here on UpdateLeftTime passes the track over; it closes only through the last claim.
    track->isbuy = true;
    track->openState = StatueGiftStateInfo::Open;
    activityData.SaveSoon();
    EventManager::dispatchEvent(EventType::OPENSTATUELEVELGIFTEVENT);
}

bool StatueGifts::Claim(const Track& track, const Rec<StatueGiftState>& step) {
    if (!track->isbuy || step->state != StatueGiftState::Done)
        return false;
    // Marked before anything is given, so a second tap gets false and no second reward.
    step->state = StatueGiftState::Claimed;
    activityData.SaveSoon();
    EventManager::dispatchEvent(EventType::UPDATESTATUEGIFTLEVELEVENT);
    // No step other than a claimed one is left. A step that still counts keeps the track open.
    if (!First(track->giftStates, [](const auto& other) { return other->state != StatueGiftState::Claimed; }))
        Close(track);
    return true;
}
