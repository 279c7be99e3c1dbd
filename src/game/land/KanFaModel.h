#pragma once

#include <string>
#include <vector>

#include "game/core/Saved.h"
#include "game/core/rows/KanFaInfo.h"

// A tree, a rock or another object that is worked off step by step.
struct KanFaStateInfo {
    enum State { Idle, Working, Done };

    int step = 0;            // steps done
    std::string localplace;  // its cell
    int leftTime = 0;        // of the running step, counted from curTime
    int64_t lastTime = 0;
    int64_t curTime = 0;
    int workerId = 0;
    std::vector<std::string> dropList;  // what waits to be placed
    int state = Idle;
    int watchTvTime = 0;  // videos that may still shorten the step
    int mineId = 0;
    int64_t mineStartTime = 0;
    int finishid = 0;  // offer to finish at once
    std::vector<std::string> buffList;
    int mineLeftTime = 0;  // how long the object itself stays; 0 for ever
    int64_t createTime = 0;
    int64_t seenTime = 0;  // since then it counts how long
    std::vector<std::string> overlayids;  // others that wait in the same place

    // Steps whose goods the player has taken
    int StepsTaken() const { return step - (state == Done); }
    void AddIdToOverlayList(const std::string& id) { overlayids.push_back(id); }
    int64_t GetLeftLimitTime();

    RECORD(KanFaStateInfo, step, localplace, leftTime, lastTime, curTime, workerId, dropList, state, watchTvTime, mineId,
           mineStartTime, finishid, buffList, mineLeftTime, createTime, seenTime, overlayids);
};

// All of them on the main map, one a cell.
class KanFaModel {
public:
    static KanFaModel& Instance();

    Saved<std::vector<Rec<KanFaStateInfo>>> kanFaList{
        "kanFaList", WhenMissing::CreateEmpty, {9, "kanFaStateList", "", WhenAbsent::Clear}};

    Rec<KanFaStateInfo> GetKanFaStateInfo(const std::string& localPos) const;
    Rec<KanFaStateInfo> GetStateInfoByMineId(int mineId) const;
    Rec<KanFaInfo> GetConfigKanFa(const std::string& itemId) const;
    void AddKanFaState(const Rec<KanFaStateInfo>& stateInfo);
    void RemoveKanFa(const Rec<KanFaStateInfo>& info);
    // Those of cells on which nothing is felled any more: the board may have been saved later than this list when a game was
    // killed, and what comes there next would begin half felled.
    void ForgetFelled();
};
