#pragma once

#include <string>
#include <vector>

#include "engine/core/Clock.h"
#include "game/core/Hooks.h"
#include "game/core/ItemReawrdInfo.h"
#include "game/core/Saved.h"

// What a merge for a statue's gifts has to be, how often, and what that pays.
struct StatueLevelGiftInfo {
    int statueId = 0;
    int id = 0;
    int needitemId = 0;
    int neednumitem = 0;
    std::string reward1, reward2;  // "item,count"

    RECORD(StatueLevelGiftInfo, statueId, id, needitemId, neednumitem, reward1, reward2);
};

struct StatueGiftState {
    enum State { Counting, Done, Claimed };

    int id = 0;
    int state = Counting;
    int needitemId = 0;
    int totalitem = 0;
    int curitemnum = 0;
    int langeid = 0;

    RECORD(StatueGiftState, id, state, needitemId, totalitem, curitemnum, langeid);
};

struct StatueGiftStateInfo {
    enum OpenState { NotYet, Open, Closed };

    int64_t openTime = 0;
    int lastTime = 2592000;  // seconds that an open track lasts which isn't bought
    bool isbuy = false;
    int statueId = 0;
    int openState = NotYet;
    std::vector<Rec<StatueGiftState>> giftStates;

    int64_t EndTime() { return Clock::End(openTime, lastTime); }
    bool HasRewards() const;

    RECORD(StatueGiftStateInfo, openTime, lastTime, isbuy, statueId, openState, giftStates);
};

struct StatueLevelGiftData {
    std::vector<Rec<StatueGiftStateInfo>> statueGiftStateInfos;
    RECORD(StatueLevelGiftData, statueGiftStateInfos);
};

struct ActivityData {
    Rec<StatueLevelGiftData> statueLevelGiftData;
    RECORD(ActivityData, statueLevelGiftData);
};

// The gifts of five statues. Once a statue stands, merges of its family count towards them. The first that is earned opens
// the track for thirty days; bought within them, it pays all that is and will be earned, and stays until that is claimed.
class StatueGifts {
public:
    using Track = Rec<StatueGiftStateInfo>;
    static constexpr const char* price = "immediately_complete_the_package4_12.99";
    static StatueGifts& Instance();

    Saved<Rec<ActivityData>> activityData{"activitydata", WhenMissing::CreateEmpty, {65, "activityData"}};

    // In the order of the statues; made when they are first asked for.
    std::vector<Track>& Tracks();
    Track GetGiftStatueState(int statueId);
    bool StatueLevelGiftIsOpen();
    bool HasReward();
    static Rec<StatueLevelGiftInfo> GetStatueLevelGiftInfo(int statueId, int id);
    static std::vector<ItemReawrdInfo> RewardsOf(const StatueLevelGiftInfo& row);
    // All that a track pays, each item once.
    std::vector<ItemReawrdInfo> GetStatueGiftRewards(int statueId);

    // One more gift is earned.
    static inline Hook<void(const StatueGiftStateInfo& track)> earned;

    // A merge has made this.
    void UpdateStatueLevelGiftProgress(int itemId);
    void UpdateLeftTime();
    void Buy(int statueId);
    // False when it can't be claimed. Whoever asks gives the rewards, in the same step.
    bool Claim(const Track& track, const Rec<StatueGiftState>& step);

private:
    StatueGifts();
    void Close(const Track& track);
};
