#pragma once

#include <string>
#include <vector>

#include "game/core/Saved.h"
#include "game/core/rows/CastleInfo.h"
#include "game/life/producers/Job.h"

// A factory: it gives something for stamina so many times, then it has to be rebuilt. Rebuilding it often enough gives it a
// star, and with it better goods.
struct CastleStateInfo {
    enum StateType { CANSHENGCHAN, INSHENGCHAN, NEEDJIANZAO, INJIANZAO, INREWARD };

    std::string localplace;  // its cell
    int castleStarLevel = 1;
    int castNum = 0;         // times that it has given something since it was built
    int castLevelExp = 0;    // rebuilt so often since its last star
    int state = CANSHENGCHAN;
    int cdTime = 0;          // of the building, counted from currentTime
    std::vector<std::string> createItemList;  // what waits to be taken
    int64_t currentTime = 0;
    int watchTvTime = 0;     // videos that may still shorten the building
    int workerId = 0;
    int finishid = 0;
    Rec<CastleInfo> castleInfo;  // the row of its star
    std::vector<std::string> buffList;

    bool UsedUp() const { return castNum == castleInfo->chanChuNum; }
    // Without what makes building quicker.
    int FullBuildTime() const;
    static Job JobOf(const Rec<CastleStateInfo>& info);

    RECORD(CastleStateInfo, localplace, castleStarLevel, castNum, castLevelExp, state, cdTime, createItemList, currentTime,
           watchTvTime, workerId, finishid, castleInfo, buffList);
};

// All factories of the main map, one a cell. What happens to one is done and saved here.
class CastleModel {
public:
    using Factory = Rec<CastleStateInfo>;
    static CastleModel& Instance();

    Saved<std::vector<Factory>> stateInfoList{
        "CastleList", WhenMissing::CreateEmpty, {45, "stateInfoList", "", WhenAbsent::Clear}};

    Factory GetCastleStateInfo(const std::string& localPos) const;
    // That on a cell, with the row that it has today. It is made when there is none; some stand as ruins at first.
    Factory At(const std::string& itemId, const std::string& localPos);
    Factory Create(const std::string& itemId, const std::string& localPos);
    void Move(const Factory& factory, const std::string& localPos);

    // Its goods are rolled. False when stamina is short.
    bool Produce(const Factory& factory);
    // The last of its goods is taken.
    void Harvested(const Factory& factory);
    void Build(const Factory& factory);
    void Stop(const Factory& factory);
    void Complete(const Factory& factory);
    void Save() { stateInfoList.SaveSoon(); }
};
