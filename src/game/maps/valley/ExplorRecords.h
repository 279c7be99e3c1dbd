#pragma once

#include <string>
#include <vector>

#include "game/core/BoxModel.h"
#include "game/core/SharedRecords.h"
#include "game/shop/goods/BuyTiLiInfo.h"
#include "game/shop/goods/StaminaBank.h"

// All that is saved of an expedition

// The sprint of its first days: stamina that is spent passes levels.
struct ExplorSprintData {
    int lasttime = 259200;
    int completetili = 0;         // towards the next level
    std::vector<int> rewardlist;  // levels whose reward is taken
    int completelevel = 0;
    RECORD(ExplorSprintData, lasttime, completetili, rewardlist, completelevel);
    void AfterLoad();
};

struct ExplorOpenData {
    int explordId = 0;
    int64_t opentime = 0;
    int lasttime = 432000;
    int tili = 0;
    int score = 0;  // towards the next level
    std::vector<int> normalrewards, viprewards;
    bool isvip = false;
    std::vector<int> firstrecharges;  // packs for the explorers that are sold once, from 1 on
    int64_t recovertilitime = 0;
    int64_t workTvTime = 0;  // when a video last shortened some work
    std::vector<int> hasGetItems, hasRewardItems;  // of the picture book
    Rec<TiliBankData> tilibankdata;
    Rec<ExplorSprintData> explorSprintData;
    std::vector<Rec<BuyTiLiInfo>> buyTiLiList;
    int curscorelevel = 0;
    RECORD(ExplorOpenData, explordId, opentime, lasttime, tili, score, normalrewards, viprewards, isvip, firstrecharges, recovertilitime,
           workTvTime, hasGetItems, hasRewardItems, tilibankdata, explorSprintData, buyTiLiList, curscorelevel);
    void AfterLoad();
};

// A thing of the valley
struct ExplorSceneItemData {
    int itemindex = 0;
    int objid = 0;          // what it is by now
    bool isrepair = false;  // done, and stays
    bool isremove = false;
    bool isopen = false;    // its part is
    std::vector<int> needitems;  // what has been brought to it, one by one
    int arenaid = 0;
    RECORD(ExplorSceneItemData, itemindex, objid, isrepair, isremove, isopen, needitems, arenaid);
};

// One of the two explorers. What they are sent to is theirs from the first step on, and its time runs: who leaves the valley right
// after finds it done. Who stays sees the work begin when they are there.
// What goes on by itself has such a record, too, with nobody's role.
struct ExplorNpcInfo {
    int roleId = 0;
    int workdstate = 0;     // 1 when sent
    int workobjindex = -1;
    int cdtime = 0;
    int64_t worktime = 0;   // when they set out, then when the work began
    RECORD(ExplorNpcInfo, roleId, workdstate, workobjindex, cdtime, worktime);
};

struct ExplorData {
    int explorid = 0;
    std::vector<Rec<ExplorSceneItemData>> sceneItemDatas;
    std::vector<int> openareaids;
    std::vector<std::string> storeHouses;  // what found no room on the blanket, in its order
    std::vector<int> receivedtasks;        // gifts for so many tasks that are taken
    std::vector<int> openboxlist, buyspeciallist;
    std::vector<int> storiesDue;           // that nobody has told to their end yet
    bool saidFarewell = false;             // all is found, and everybody has hidden once more
    std::vector<Rec<BoxStateInfo>> feijieItems;  // things that are being taken apart: here that takes no time
    std::vector<Rec<ExplorNpcInfo>> clocks;      // of what goes on by itself
    RECORD(ExplorData, explorid, sceneItemDatas, openareaids, storeHouses, receivedtasks, openboxlist, buyspeciallist, feijieItems,
           storiesDue, saidFarewell, clocks);
    void AfterLoad();
};

struct ExplorTaskInfo {
    int taskid = 0;
    int completenum = 0;
    int state = 0;  // 1 when it is done
    std::vector<int> showitemlist;  // items for which it has pointed at a thing that wants them
    RECORD(ExplorTaskInfo, taskid, completenum, state, showitemlist);
};

struct ExplorNpcPos {
    Rec<ExplorNpcInfo> firstnpc, secondnpc;
    RECORD(ExplorNpcPos, firstnpc, secondnpc);
};
