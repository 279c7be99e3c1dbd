#pragma once

#include <string>
#include <vector>

#include "game/core/ItemReawrdInfo.h"
#include "game/core/Tables.h"
#include "game/core/rows/MapTileInfo.h"
#include "game/core/rows/ShopInfo.h"
#include "game/core/rows/TuJianInfo.h"

// Clouds over a part of an island. They can be cleared when the key item was met and the neighbouring part is open.
struct IsolaMapUnLockInfo {
    int activityId = 0;
    int mapType = 0;
    int needItem = 0;
    int needUnLockType = 0;
    RECORD(IsolaMapUnLockInfo, activityId, mapType, needItem, needUnLockType);
};

// A step in which something is felled.
struct IsolaFelledInfo {
    int sortId = 0;
    int itemId = 0;
    int step = 0;
    std::string desc;
    int needTiLi = 0;
    int needTime = 0;
    int addExp = 0;
    int dropId = 0;
    int yuanDiItemId = 0;  // what stays in its place after the last step
    int kid = 0;           // 1: it grows back
    RECORD(IsolaFelledInfo, sortId, itemId, step, desc, needTiLi, needTime, addExp, dropId, yuanDiItemId, kid);
};

// A level of an island's star track. Its rewards stand there for each stage of the season. Like those of traders, rows belong
// to one island or to a kind of them: 0, 3 with traders, 5 wide and gone after four days.
struct LandStarLevelInfo {
    int activityId = 0;
    int level = 0;
    int needStar = 0;  // from the level before
    int addTiLit = 0;  // stamina, or gems with the last level
    std::vector<std::string> rewardList1, rewardListNum1, rewardList2, rewadListNum2;
    int monthlyscore = 0;
    RECORD(LandStarLevelInfo, activityId, level, needStar, addTiLit, rewardList1, rewardListNum1, rewardList2, rewadListNum2,
           monthlyscore);
};

struct LandActivitySellInfo {
    int activityId = 0;
    int conditionLevel = 0;
    float needdollar = 0;
    float needRmb = 0;
    std::vector<std::string> sellItems, sellnums;
    int desc1 = 0;
    RECORD(LandActivitySellInfo, activityId, conditionLevel, needdollar, needRmb, sellItems, sellnums, desc1);
};

struct LandActivityConfig {
    int activityId = 0;
    int sceneId = 0;
    std::string guoshis;      // what the bag's button lists, joined by ";"
    int rewardId = 0;         // for the statue
    int needId = 0;
    std::string rewardTypeA;  // a decoration
    std::string rewardTypeB;  // a portrait or its frame
    std::string rewardTypeC;  // a costume, as the second of two values
    int npc1id = 0, npc2id = 0;
    int maintaskitemId = 0;   // the first of eight that are shown when all is done

    int GetDressId() const;
    RECORD(LandActivityConfig, activityId, sceneId, guoshis, rewardId, needId, rewardTypeA, rewardTypeB, rewardTypeC, npc1id,
           npc2id, maintaskitemId);
};

// What a trader wants and gives. Rows of traders and of main tasks belong to one island by its number, or to all islands
// of a kind that have none of their own: 3 for those with traders, 5 for the wide ones. Things are those of the first
// island; on another one they mean what it has in their place.
struct LandExChangeTaskInfo {
    int taskId = 0;
    int taskType = 0;         // whose: the first trader's or the second's
    int taskIndex = 0;        // its place in the chain
    std::string needitems;    // "2312,3;2322,1"
    std::string rewarditems;
    int activityId = 0;
    int needitemName = 0, exchangName = 0, npcdes1 = 0, npcdes2 = 0;

    std::vector<ItemReawrdInfo> GetNeedItems() const;
    std::vector<ItemReawrdInfo> GetRewardItems() const;
    RECORD(LandExChangeTaskInfo, taskId, taskType, taskIndex, needitems, rewarditems, activityId, needitemName, exchangName,
           npcdes1, npcdes2);
};

struct LandMainTaskInfo {
    int taskid = 0;
    int taskname = 0;
    int frontId = 0;     // the task after which it comes
    int taskType = 0;
    std::string canshu;  // item and count, or a count alone for trades
    int icon = 0;
    int storyId = 0;
    std::string rewardnum;
    int desctype = 0;
    std::string descstr;
    int landId = 0;
    RECORD(LandMainTaskInfo, taskid, taskname, frontId, taskType, canshu, icon, storyId, rewardnum, desctype, descstr, landId);
};

// Merging these asks first.
struct ItemExtraTipsInfo {
    std::string itemId;
    int special = 0;  // 0: always; else only as long as there are fewer than two
    RECORD(ItemExtraTipsInfo, itemId, special);
};

// Somebody who stands on an island and takes things.
struct ExchangNpcInfo {
    // When the last one of the first two kinds goes, what has waited for that
    // changes (families 2017 and 2018). The last one comes when nobody else is left who goes.
    enum Type { First = 1, Second = 2, Treasure = 3, Last = 4, Repeating = 6 };

    int itemId = 0;
    std::string position;
    std::string needItemId;
    std::string needNum;
    int yuandiId = 0;  // what they leave behind when they go
    int dropId = 0;    // what a trade brings; 0: they go
    int activityid = 0;
    int type = 0;
    std::string dropstr;

    std::vector<std::string> GetNeedItems() const;
    std::vector<std::string> GetNeeNums() const;
    RECORD(ExchangNpcInfo, itemId, position, needItemId, needNum, yuandiId, dropId, activityid, type, dropstr);
};

struct LandFixInfo {
    int itemId = 0;
    int needId = 0;
    int openyun = 0;       // the part of the island that it opens
    std::string fixani;
    std::string openneed;  // cells of what must be felled first
    int activityid = 0;

    std::vector<std::string> GetNeedLocals() const;
    RECORD(LandFixInfo, itemId, needId, openyun, fixani, openneed, activityid);
};

// What designers write about all islands. Each island's land is a list of its own.
struct IsolaExcelData {
    static Table<IsolaMapUnLockInfo> isolaMapUnlockList;
    static Table<IsolaFelledInfo> isolaFelledList;
    static Table<ShopInfo> activityShopList;
    static Table<TuJianInfo> activityAtlasList;
    static Table<LandStarLevelInfo> starLevelList;
    static Table<LandActivitySellInfo> landSellList;
    static Table<LandActivityConfig> landConfigList;
    static Table<LandExChangeTaskInfo> exChangeTaskInfos;
    static Table<LandMainTaskInfo> mainTaskInfos;
    static Table<ItemExtraTipsInfo> itemExtraTipsInfos;
    static Table<ExchangNpcInfo> exchangNpcInfos;
    static Table<LandFixInfo> landFixInfos;
};
