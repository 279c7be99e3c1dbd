#pragma once

#include <functional>
#include <string>

#include "engine/data/Record.h"
#include "game/core/rows/BuildActStarInfo.h"

// A builder of the player, busy on a site or free.
class WorkerInfo {
public:
    int workerId = 0;
    std::string workerItemId;
    std::string position;
    int leftTime = 0;
    int state = 0;  // 0 idle, else working
    RECORD(WorkerInfo, workerId, workerItemId, position, leftTime, state);

    void ResetState();
};

// A helper that stands on the board and works for so many seconds.
struct RedWorkerInfo {
    std::string localPos;
    int leftTime = 0;
    int isCanUse = 0;  // 1 while it stands on a locked cell
    bool inworking = false;
    RECORD(RedWorkerInfo, localPos, leftTime, isCanUse, inworking);
};

struct SeasonMagicInfo {
    int addSeasonGold = 0;
    std::string position;
    int infoIndex = 0;
    RECORD(SeasonMagicInfo, addSeasonGold, position, infoIndex);
};

// A skin of decoratable scenery. Its path is the type, an underscore and a number; number 0 is the type's default.
struct AoxianDecorateInfo {
    std::string type;
    std::string path;
    int isGet = 0;
    int isUsing = 0;
    RECORD(AoxianDecorateInfo, type, path, isGet, isUsing);
};

struct RoleDressInfo {
    int roleId = 0;
    int dressId = 0;
    RECORD(RoleDressInfo, roleId, dressId);
};

// What the coin shop needs to know when coins are short.
struct OpenGoldDlgData {
    int needMoney = 0;
    std::function<void()> callBack;
};

// The player's profile: level, currencies, stamina, workers, opened functions, and the marks that other features keep
// here. Times are Unix seconds, durations seconds. It is saved whole; operations that don't save leave it to whoever
// changes more.
class PlayInfo {
public:
    // Functions of the main screen, as openFunList has them
    enum Function { Orders = 1, Shop = 2, Tasks = 4, WorkerBox = 5, TiLiShop = 6, RedWorkers = 9 };

    std::vector<Rec<WorkerInfo>> workers;
    std::vector<Rec<RedWorkerInfo>> redWorkList;
    int tiLi = 80;           // stamina
    int addextramaxtli = 0;  // raises the stamina cap
    int nengLiang = 0;       // energy, opens fog
    int gold = 0;            // coins
    int zuanShi = 0;         // gems
    int addextraexp = 0;     // percent more experience from merges
    int roleLevel = 0;       // storybook characters unlocked
    int playerLevel = 1;
    int curExp = 0;
    int levelNeed = 0;  // what this level asked for when the player was last in it
    std::vector<int> openMapTypeList;
    std::vector<std::string> diaoXiangList;  // active statues
    std::vector<int> openFunList;
    std::vector<int> storyList;
    std::vector<int> buyLandType;
    int64_t curTime = 0;  // start of the current step of stamina regeneration
    int leftTime = 0;     // seconds until the next point
    int seasonGold = 0;
    std::vector<Rec<SeasonMagicInfo>> seasonMagicList;
    std::vector<Rec<BuildActStarInfo>> buildActOverList;
    int seasonItemIndex = 0;
    int sunEnergyActIndex = 0;
    int infiniteTiliTime = 0;  // length of the running endless-stamina period
    int64_t infTiliStartTime = 0;
    int extraWorkerTime = 0;
    int64_t extraWorkerStartTime = 0;
    std::string playerName;
    int64_t firstImpulseTime = 0;
    int64_t firstImpulseEndTime = 0;
    std::vector<int> firstImPage = {0, 0, 0};
    int64_t lastOpenFirstImp = 0;
    int playCdTime = 0;
    int64_t cdStartTime = 0;
    int64_t tiliBagOpenTime = 0;
    int tiliBagType = 0;
    int tiliBagIntervalTime = 0;
    int isBuyTiliBag = 0;
    std::vector<Rec<AoxianDecorateInfo>> aoxianList;
    int useZuanshi = 0;  // gems ever spent
    std::vector<int> dressIdList;
    std::vector<Rec<RoleDressInfo>> roleDressInfos;
    int64_t scroingtime = 0;
    bool alreadyscored = false;
    int isOpenCollectTips = 1;
    bool isOverShowCollectTips = false;
    int isOpenCollectTili = 0;
    bool isOverShowCollectTili = false;
    int isGetLoginReward = 0;
    bool isOpenExtraWorkerFirst = true;
    int sunNengliang = 100;
    int64_t sunNengliangTime = 0;
    bool isOpenTiliBank = false;
    int previewNum = 0;
    int petlevelmoney = 0;
    int petskillmoney = 0;
    int fufeidaoGuid = 0;
    int explorkey = 0;
    bool isopenFollow = false;
    int firstPay = 0;
    bool alreadyOpenCummunity = false;
    RECORD(PlayInfo, workers, redWorkList, tiLi, addextramaxtli, nengLiang, gold, zuanShi, addextraexp, roleLevel,
           playerLevel, curExp, openMapTypeList, diaoXiangList, openFunList, storyList, buyLandType, curTime, leftTime,
           seasonGold, seasonMagicList, buildActOverList, seasonItemIndex, sunEnergyActIndex, infiniteTiliTime,
           infTiliStartTime, extraWorkerTime, extraWorkerStartTime, playerName, firstImpulseTime, firstImpulseEndTime,
           firstImPage, lastOpenFirstImp, playCdTime, cdStartTime, tiliBagOpenTime, tiliBagType, tiliBagIntervalTime,
           isBuyTiliBag, aoxianList, useZuanshi, dressIdList, roleDressInfos, scroingtime, alreadyscored,
           isOpenCollectTips, isOverShowCollectTips, isOpenCollectTili, isOverShowCollectTili, isGetLoginReward,
           isOpenExtraWorkerFirst, sunNengliang, sunNengliangTime, isOpenTiliBank, previewNum, petlevelmoney,
           petskillmoney, fufeidaoGuid, explorkey, isopenFollow, firstPay, alreadyOpenCummunity, levelNeed);
    void AfterLoad();
    // A level may ask for more or less than when the player left: as much of the bar stays full.
    void KeepPartOfLevel();

    bool CanOpenScored() const;
    int GetExtraMergeExp(int addexp) const;
    bool FunIsOpen(int funId) const;
    // Adds the functions that open with the player's level.
    void UpdateOpenFunList();
    void initWorker();
    bool IsCanPlayBuildVideo();
    bool GetAllFirstReCharge() const;

    // Enough to pay? When gems or coins are short, their shop opens.
    bool MoneyIsEngough(int costmoney) const;
    bool CoinIsEngough(int money, std::function<void()> callBack = {}) const;
    bool MagicIsEngough(int cost) const { return nengLiang >= cost; }

    // The cap up to which stamina comes back by itself.
    int GetLimitMaxTiLi() const;
    // Puts in the points that have come back by now, and tells how many; the next one is on its way.
    int TakeTiLi();
    // Whether it has come back to the cap by now.
    bool CountTiLiEnough() const;
    // Starts a period of endless stamina, or makes the running one longer.
    void SetInfiniteTiliTime(int time);

    Rec<RoleDressInfo> GetRoleDressInfo(int roleId) const;
    void AddRoleDressInfo(const Rec<RoleDressInfo>& info);
    void AddDressId(int id);
    bool HasDressId(int id) const;

    void AddSeasonMagic(const Rec<SeasonMagicInfo>& info);
    void RemoveSeasonMagic(const Rec<SeasonMagicInfo>& info);
    void AddBuildActOverList(const Rec<BuildActStarInfo>& info);
    bool RemoveBuildActOverList(const Rec<BuildActStarInfo>& info);
    void AddSunEnergyActIndex(int num);
};
