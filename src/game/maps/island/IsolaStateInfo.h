#pragma once

#include <string>
#include <vector>

#include "game/core/BoxModel.h"
#include "game/core/BuildModel.h"
#include "game/core/FeiJiInfo.h"
#include "game/core/Stamina.h"
#include "game/maps/island/IsolaExcelData.h"
#include "game/maps/island/LandActivityInfo.h"
#include "game/shop/goods/BuyTiLiInfo.h"

// Something that is felled on an island.
struct IsolaFelledStateInfo {
    enum State { Finished = -1, Idle, Working, Dropping };

    int itemId = 0;
    std::string localplace;
    int curStep = 0;
    int state = Idle;
    int cdTime = 0;
    int64_t preTime = 0;
    int watchTvTime = 0;
    std::vector<std::string> dropList;
    RECORD(IsolaFelledStateInfo, itemId, localplace, curStep, state, cdTime, preTime, watchTvTime, dropList);
};

// What still waits on a cell for room around it.
struct IsolaDropInfo {
    std::string localPos;
    std::vector<std::string> dropItemList;
    RECORD(IsolaDropInfo, localPos, dropItemList);
};

// A spring of stamina on an island. It gives three times, an hour apart.
struct TiLiItemInfo {
    static constexpr int kRest = 3600;

    int collecttime = 0;          // how often it gave
    int64_t lastcollecttime = 0;
    std::string localpos;
    std::vector<std::string> dropList;

    bool GetIsCanCollect() { return !dropList.empty() || GetLeftTime() < 0; }
    int64_t GetLeftTime();
    RECORD(TiLiItemInfo, collecttime, lastcollecttime, localpos, dropList);
};

// How often one of the islands that take turns was chosen.
struct LandOpenTimeInfo {
    int openId = 0;
    int openTime = 0;
    int iscomplete = 0;
    RECORD(LandOpenTimeInfo, openId, openTime, iscomplete);
};

struct LandSellInfo {
    int activityId = 0;
    int64_t startTime = 0;
    Rec<LandActivitySellInfo> sellInfo;
    RECORD(LandSellInfo, activityId, startTime, sellInfo);
};

// All that is remembered of the islands: the one that stays, the one that is open for a while, what was ever found on
// any of them, and everything about the visit that goes on now.
struct IsolaStateInfo {
    static constexpr int kLastLevel = 12;

    Rec<LandActivityInfo> fixedLandInfo, landActivityInfo;
    std::vector<int> openMapTypeList;
    std::vector<int> activityItemList;      // the book: found on any island,
    std::vector<int> tempActivityItemList;  // found on this visit,
    std::vector<int> mapOpenItemList;       // found on this island's map,
    std::vector<int> getRewardItemList;     // and what was taken for it
    std::vector<Rec<IsolaFelledStateInfo>> felledStateList;
    std::vector<Rec<LandOpenTimeInfo>> openTimeInfos;
    int starNum = 0;
    int starLevel = 0;
    float starLastPro = 0;  // as the track was last shown
    std::vector<int> openActivityIds;
    std::vector<Rec<BoxStateInfo>> boxList;
    std::vector<Rec<BuildInfo>> buildList;
    std::vector<Rec<TiLiItemInfo>> tiLiItemInfos;
    std::vector<Rec<IsolaDropInfo>> dropInfoList;
    std::vector<Rec<BuyTiLiInfo>> buyTiLiList;  // the ways to stamina that its shop has
    Dict<std::string, int> materialShopBuyTimeDic;  // saved as the two lists below
    std::vector<Rec<FeiJiInfo>> feijiList;
    bool isBuy = false;  // the track's paid row
    std::vector<int> getStarNoramlReward, getStarBuyReward;  // levels
    Rec<LandSellInfo> landSellInfo;
    bool tiLiShopIsOpen = false;
    int firstEnter = 0;
    bool hasBuydisCount = false;
    std::vector<std::string> buyShopTimeKeys;
    std::vector<int> buyShopTimeValues;
    int fellGuidCount = 0;
    int playCdTime = 0;       // seconds until the next video that shortens a build
    int64_t cdStartTime = 0;
    std::vector<int> headRewardIdList, statueRewardIdList;
    bool enertyispen = false;
    int extendTili = 0;       // stamina that was left over from the last island
    int tiLiNum = 0;
    int64_t recoverTiLiTime = 0;
    int boughtTili = -1;      // of these: they are spent last, and go on to the next island. -1 when nobody tells

    // The island that the player is on, or may go to: the one that is open for a while, or else the one that stays.
    Rec<LandActivityInfo> GetLandActivityInfo() const;
    // Its player has been there or has bought its golden row: it stays theirs, whatever becomes of the device's clock.
    bool IsJoined(const LandActivityInfo& run) const { return run.enterred || isBuy; }
    // They have left something there, and it has to say farewell to them.
    bool KnowsPlayer(const LandActivityInfo& run) const { return IsJoined(run) || starLevel > 0; }
    LandActivityState StateOf(const LandActivityInfo& run) const;

    // The star track
    bool AllRewardHasGet() const;
    bool TrackIsDone() const { return starLevel >= kLastLevel && AllRewardHasGet(); }

    // The islands that take turns: the one that came least often is next.
    int GetOpenIdByOpenTime(const std::vector<int>& ids);

    // Stamina of its own
    int GetIsolaMaxTili() const;
    void AddTili(int points);
    void AddBoughtTili(int points);
    // Puts in what has come back by now, and tells how much that is.
    int RecoverTili();
    int RecoverTili(int64_t until);
    // Seconds until the next point; 0 when it is full.
    int NextTili() { return TiLi().Next(); }
    int64_t UntilTiliIsFull() { return TiLi().UntilFull(); }
    bool CountTiLiEnough();
    bool IsCanPlayBuildVideo();
    std::vector<Rec<BuyTiLiInfo>>& GetBuyTiLiList();
    int GetMaterialBuyTime(const std::string& key) const { return materialShopBuyTimeDic.Get(key); }

    void BeforeSave();
    void AfterLoad();
    RECORD(IsolaStateInfo, fixedLandInfo, landActivityInfo, openMapTypeList, activityItemList, tempActivityItemList,
           mapOpenItemList, getRewardItemList, felledStateList, openTimeInfos, starNum, starLevel, starLastPro,
           openActivityIds, boxList, buildList, tiLiItemInfos, dropInfoList, buyTiLiList, feijiList, isBuy, getStarNoramlReward,
           getStarBuyReward, landSellInfo, tiLiShopIsOpen, firstEnter, hasBuydisCount, buyShopTimeKeys, buyShopTimeValues,
           fellGuidCount, playCdTime, cdStartTime, headRewardIdList, statueRewardIdList, enertyispen, extendTili, tiLiNum,
           recoverTiLiTime, boughtTili);
    static constexpr int kUnsaved = 1;  // the dictionary

private:
    Stamina TiLi();
    void TellOfFull(bool wasFull) const;
};
