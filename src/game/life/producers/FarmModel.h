#pragma once

#include <string>
#include <vector>

#include "game/core/Saved.h"
#include "game/core/rows/FarmInfo.h"
#include "game/life/producers/Job.h"

// A field. It is ripe when it comes, grows anew after each harvest, and withers after the last; cleared away, it leaves a
// gift and its cell.
struct FarmStateInfo {
    enum State { Ripe = 1, Growing, Withered, Clearing, Cleared };

    std::string itemId;
    std::string localplace;  // its cell
    int state = Ripe;
    int clickTime = 0;       // harvests taken
    int64_t curTime = 0;
    int watchTvTime = 0;
    int leftTime = 0;        // of what runs, counted from curTime
    int workerId = 0;
    int finishnowId = 0;
    std::vector<std::string> itemList;  // what waits to be taken
    std::vector<std::string> buffList;

    Rec<FarmInfo> Row() const;
    static Job JobOf(const Rec<FarmStateInfo>& info);

    RECORD(FarmStateInfo, itemId, localplace, state, clickTime, curTime, watchTvTime, leftTime, workerId, finishnowId,
           itemList, buffList);
};

// All fields of the main map, one a cell. What happens to one is done and saved here.
class FarmModel {
public:
    using Farm = Rec<FarmStateInfo>;
    static FarmModel& Instance();

    Saved<std::vector<Farm>> farmStateList{"FarmStateList", WhenMissing::CreateEmpty, {6, "farmStateList", "", WhenAbsent::Clear}};

    Farm GetFarmStateInfo(const std::string& localPos) const;
    // How many of these all fields still give, at least
    int StillGives(const std::string& goods) const;
    Farm Create(const std::string& itemId, const std::string& localPos);
    void Move(const Farm& farm, const std::string& localPos);
    void Remove(const Farm& farm);

    // The last of its goods is taken.
    void Harvested(const Farm& farm);
    void Ripen(const Farm& farm);
    // False when stamina is short.
    bool Clear(const Farm& farm);
    void Cleared(const Farm& farm);
    void Save() { farmStateList.SaveSoon(); }

    // The same for one field or animal, after so many harvests and with these ready
    static int LeftOf(const FarmInfo& row, int harvests, const std::vector<std::string>& ready);
    // How long something takes to grow, with what makes it quicker.
    static int GrowingTime(int seconds);
};
