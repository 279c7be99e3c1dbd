#pragma once

#include <algorithm>
#include <string>
#include <vector>

#include "engine/data/Record.h"

enum class LandActivityState { NOOPEN, OPEN, END, CLOSE, WAITOOPEN };

// What one of the two traders wants just now.
struct NpcExchangTask {
    int taskid = 0;          // 0: nothing yet
    bool isOpened = false;   // the player has seen it
    int sortindex = 0;       // how far its chain has come
    std::vector<std::string> dropList;  // thanks that still wait for room
    RECORD(NpcExchangTask, taskid, isOpened, sortindex, dropList);
};

// A main task that the player has been given.
struct LandMainTaskState {
    enum Type { Make = 1, Search, Trade, Place, Repair };  // Place asks for something that one is shown

    int taskId = 0;
    int totalNnum = 0;
    int curnum = 0;
    int taskType = 0;
    int taskItemId = 0;
    bool Done() const { return curnum >= totalNnum; }
    RECORD(LandMainTaskState, taskId, totalNnum, curnum, taskType, taskItemId);
};

struct LandBagInfo {
    int itemId = 0;
    int itemnum = 0;
    RECORD(LandBagInfo, itemId, itemnum);
};

// What one who stands on the map still owes for a trade.
struct LandNpcInfo {
    int npcid = 0;
    std::vector<std::string> dropList;
    std::string localpos;  // empty: wherever they stand
    RECORD(LandNpcInfo, npcid, dropList, localpos);
};

// One visit to an island, from its opening to its end, with all that belongs to this visit alone. Nothing here saves;
// who changes it does (IsolaDataCtl::SaveIsolaStateInfo).
struct LandActivityInfo {
    enum Kind { Stars = 0, Costumes = 3, Trades = 4, Wide = 5 };
    static constexpr int kPermanent = 701, kNone = 6666, kStatueParts = 8, kFullSun = 100;

    int activityId = 0;
    int64_t openTime = 0;
    int gameTime = 0;        // seconds; 0 for the island that stays
    int typindex = 0;        // its kind
    int headPieceNum = 0;    // of the statue
    int64_t suntime = 0;     // when a sun last came
    int sunNengliang = kFullSun;
    int64_t sunNengliangTime = 0;
    bool isColse = false;
    Rec<NpcExchangTask> npconetask, npctwotask;
    std::vector<Rec<LandMainTaskState>> mainTaskIds;
    int completetasknum = 0;
    int freeCompleteState = 0;  // for doing all tasks: 1 waits, 2 is taken
    int buyCompleteState = 0;   // 2: bought
    std::vector<int> completeplots;
    std::vector<Rec<LandBagInfo>> landBagInfos;
    std::vector<Rec<LandNpcInfo>> landnpcinfos;
    std::vector<std::string> basedrops;        // held by the island's base
    std::vector<std::string> openbaozanglist;  // cells of opened treasures
    std::vector<std::string> fixedfixlist;     // what was repaired
    bool npcexchangguid = false;
    bool enterred = false;
    bool isOpenShowPanel = false;
    bool isOpen = false;     // its first dialog was shown
    bool hadPrize = false;   // its prize was won before it came: a box waits in its place
    bool boxIsTaken = false;

    // Whether it names an island at all.
    bool IsIsland() const { return activityId != 0 && activityId != kNone; }
    // Seconds; less than none after its end.
    int64_t GetLeftTime() const;
    // An hour is left for each day that it stays, or less.
    bool EndsSoon() const { return gameTime > 0 && GetLeftTime() <= gameTime / 24; }
    // What ends then, but not later than the island does
    int64_t EndsWith(int64_t end) const { return gameTime > 0 ? std::min(end, openTime + gameTime) : end; }

    bool FixItemIsFixed(const std::string& itemId) const;
    void AddItemToFixedList(const std::string& itemId);
    bool BaoZangIsOpen(const std::string& cell) const;
    void AddToOpenBaoZang(const std::string& cell);

    int GetBagItemNum(int itemId) const;
    int GetTotalBagNum() const;
    void AddItemToBagInfo(int itemId, int itemNum);
    void RemoveItemInBagInfo(int itemId, int itemNum);

    Rec<LandNpcInfo> GetLandNpcInfo(int npc, const std::string& cell) const;
    void AddLandNpcInfo(const Rec<LandNpcInfo>& info);
    void RemoveLandNpcInfo(const Rec<LandNpcInfo>& info);

    // Of the first trader or the second
    Rec<NpcExchangTask>& TaskOf(int trader) { return trader == 1 ? npconetask : npctwotask; }

    RECORD(LandActivityInfo, activityId, openTime, gameTime, typindex, headPieceNum, suntime, sunNengliang, sunNengliangTime,
           isColse, npconetask, npctwotask, mainTaskIds, completetasknum, freeCompleteState, buyCompleteState, completeplots,
           landBagInfos, landnpcinfos, basedrops, openbaozanglist, fixedfixlist, npcexchangguid, enterred, isOpenShowPanel,
           isOpen, hadPrize, boxIsTaken);
};
