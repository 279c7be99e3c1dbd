#pragma once

#include <string>
#include <vector>

#include "game/core/ItemIds.h"
#include "game/core/Saved.h"
#include "game/core/rows/FarmInfo.h"
#include "game/core/rows/ItemInfo.h"
#include "game/life/producers/Job.h"

// A stall of an animal farm: empty, or with an animal that gives something now and then, until it has given all it has.
struct LivesFramsInfo {
    enum State { Empty, Ready, Growing, Spent, Clearing, Cleared };

    std::string itemId;  // of the animal
    int position = 0;
    int state = Empty;
    int pickTime = 0;    // things that the animal has given
    int64_t curTime = 0;
    int leftTime = 0;    // of what runs, counted from curTime
    int watchTime = 0;
    int workdId = 0;
    std::vector<std::string> RewardList;  // what waits to be taken
    std::vector<std::string> buffList;

    Rec<FarmInfo> Row() const;
    bool HasGoods() const { return state == Ready || state == Cleared; }
    static Job JobOf(const Rec<LivesFramsInfo>& info);

    RECORD(LivesFramsInfo, itemId, position, state, pickTime, curTime, leftTime, watchTime, workdId, RewardList, buffList);
};

// A cow shed or a chicken coop. Four parts are brought to it and a worker builds it; then it has stalls for animals.
struct LivesFarmsStateInfo {
    enum State { Asleep, Collecting, Assembled, Building, Built };
    static constexpr int kParts = 4, kStalls = 4;

    std::string itemId;
    int state = Asleep;
    int letfTime = 0;     // of the building, counted from curTime
    int64_t curTime = 0;
    int preItemNum = 0;   // of its parts on the board
    int curItemNum = 0;   // parts that it has
    std::string preItemId;
    int watchTime = 0;
    int workId = 0;
    int finishid = 0;
    std::vector<Rec<LivesFramsInfo>> liveFarmsList;
    int leftItemNum = 0;  // animals that wait for a stall

    Rec<LivesFramsInfo> GetEmptyFarmInfo() const;
    // Each stall once, in its place, and with what it should have ready
    void MakeStalls();
    // A save may have missed that it is complete, or lack stalls.
    void AfterLoad();
    static Job JobOf(const Rec<LivesFarmsStateInfo>& info);

    RECORD(LivesFarmsStateInfo, itemId, state, letfTime, curTime, preItemNum, curItemNum, preItemId, watchTime, workId,
           finishid, liveFarmsList, leftItemNum);
};

// Both of them. What happens to one, or to an animal in it, is done and saved here.
class LivesFarmsModel {
public:
    using Farm = Rec<LivesFarmsStateInfo>;
    using Stall = Rec<LivesFramsInfo>;
    static LivesFarmsModel& Instance();

    Saved<std::vector<Farm>> liveFarmsStateList{
        "liveFarmsStateList", WhenMissing::CreateEmpty, {25, "livesFarmsStateList", "", WhenAbsent::Clear}};

    static std::string AnimalOf(const std::string& farmId) { return farmId == ItemIds::coop ? ItemIds::hen : ItemIds::cow; }
    // Where the animal lives; a field is at home where it lies.
    static std::string HomeOf(const std::string& itemId) {
        return itemId == ItemIds::hen ? ItemIds::coop : itemId == ItemIds::cow ? ItemIds::cowShed : itemId;
    }
    // How many of these the animals that have come still give, at least
    int StillGives(const std::string& goods) const;
    // So many cows or hens wait for a stall that its buyer would never see it grown.
    bool IsFull(const ItemInfo& young) const;

    Farm GetLiveFarmSateInfoByItemId(const std::string& itemId);
    Farm GetStateInfoByPreItemId(const std::string& preItemId);
    // Parts on the board are counted anew, and the screen hears of those that have changed.
    void CountParts();

    // A part is brought to it. False when it wants none.
    bool AddPart(const Farm& farm);
    void Build(const Farm& farm);
    void Stop(const Farm& farm);
    void Complete(const Farm& farm);

    // An animal moves in, or waits for a stall.
    void TakeIn(const Farm& farm);
    // The last of its goods is taken, and a waiting animal may move in: what experience that gives.
    int Harvested(const Farm& farm, const Stall& stall);
    void Grown(const Stall& stall);
    // A spent animal says good-bye. False when stamina is short.
    bool Clear(const Stall& stall);
    void Save() { liveFarmsStateList.SaveSoon(); }
};
