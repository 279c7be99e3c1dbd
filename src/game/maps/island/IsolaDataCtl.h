#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/core/Math.h"
#include "game/core/ItemReawrdInfo.h"
#include "game/core/SaveSlot.h"
#include "game/maps/island/IsolaStateInfo.h"

extern template class Saved<Rec<IsolaStateInfo>>;  // compiled once, in IsolaDataCtl.cpp

// The islands' data, without a screen: which of them is open, what the player has on it, and everything that can happen
// there. What changes the record saves it in the same step.
class IsolaDataCtl {
public:
    template <class Row>
    using List = std::vector<Rec<Row>>;

    static IsolaDataCtl& Instance();

    Saved<Rec<IsolaStateInfo>> isolaStateInfo{"isolaStateInfo", WhenMissing::CreateEmpty, {34, "isolaStateInfo"}};
    void SaveIsolaStateInfo() { isolaStateInfo.Save(); }
    // None when the player has no island.
    Rec<LandActivityInfo> Island() const { return isolaStateInfo->GetLandActivityInfo(); }

    // Runs
    void UpdateLandIsOpen();
    void InitFixLandInfo();
    bool IsolaIsOpen() const;
    static std::string SceneOf(const LandActivityInfo& run) { return "LandActivity" + std::to_string(run.activityId) + "Scene"; }
    // The visit is over: what waited on the star track and what is left on the board is paid, and the next island starts
    // afresh. What was found on any of them stays. Gives the coins and gems for the board.
    std::pair<int, int> EndRun();

    // Stars
    void AddStarNum(int num);
    void UpdateLevel();
    // When time is up, whoever has the stars for more levels has reached them, whether they were there to see it or not.
    void ReachLastLevels();
    void AddGetNormalReward(int level);
    void AddGetBuyReward(int level);
    // A level's gift. Once time is up, what would be of use on the island alone is paid in coins.
    ItemReawrdInfo StarGift(const LandStarLevelInfo& row, bool paid) const;
    bool StarGiftWaits(int level, bool paid) const;
    // Of the next level: the part that is done, and "3/12"
    float LevelPart() const;
    std::string StarsText() const;
    void InitLandSellInfo();
    // Coins and gems for what is left on the board when a visit ends
    std::pair<int, int> CountEndReward() const;
    bool HeadRewardIsGet() const;
    void AddHeadRewardId();
    void AddStatueRewardId();
    bool inLevelState = false;  // a new level waits until the player has seen the last one

    // Stamina and shop
    void UpdateRecoverTime();
    void AddMaterialBuyTime(const std::string& key);
    // A new day brings new videos to its stamina shop.
    void FreshVideoTiLiTimes();
    List<ShopInfo> GetActivityShopList(int island) const;

    // The islands' book. An item's state there: 0 not met, 1 its reward waits, 2 taken.
    void AddItemActivity(int itemId, Vec3 place);
    int GetHasReward(int itemId) const;
    bool ItemIsActivity(int itemId) const;
    bool ItemIsGetReward(int itemId) const;
    bool LandHaseReward(int itemId) const { return ItemIsActivity(itemId) && !ItemIsGetReward(itemId); }
    void AddItemGetReward(int itemId);
    bool LandItemAllGet() const;
    bool AllItemIsComplete() const;
    List<TuJianInfo> GetTuJianList(int island) const;
    Rec<TuJianInfo> GetTuJianInfo(const std::string& itemId) const;
    bool IsInTuJianList(int itemId) const;
    int GetMergeStarById(const std::string& itemId) const;
    int GetTuJianComplete(const List<TuJianInfo>& rows) const;

    // What is remembered of a cell, each kept once
    Rec<IsolaFelledStateInfo> GetFelledStateInfo(const std::string& cell) const;
    void AddFelledStateInfo(const Rec<IsolaFelledStateInfo>& info);
    void RemoveFelledStateInfo(const Rec<IsolaFelledStateInfo>& info);
    Rec<TiLiItemInfo> GetTiliItemInfoByLocal(const std::string& cell) const;
    void CreateTiLiItemInfo(const std::string& cell);
    void RemoveTiliItemInfo(const Rec<TiLiItemInfo>& info);
    Rec<IsolaDropInfo> GetDropInfoByLocal(const std::string& cell) const;
    void AddDropInToList(const Rec<IsolaDropInfo>& info);
    void RemoveDropInfo(const Rec<IsolaDropInfo>& info);
    void AddFeiJiList(const Rec<FeiJiInfo>& info);
    void RemoveFeiJiList(const Rec<FeiJiInfo>& info);
    // Parts of the island; the first is always open.
    bool MaptypeIsOpen(int mapType) const;
    void AddMaptypeOpen(int mapType);
    bool ItemIsInOpenMap(int itemId) const;
    // One of its kind stands where the clouds are still to be cleared.
    bool WaitsUnderClouds(const std::string& itemId) const;
    void AddPlotId(int id);
    void AddHeadPieceNum();

    // Main tasks
    List<LandMainTaskInfo> GetCurLandMainTaskInfos() const;
    Rec<LandMainTaskInfo> GetMainTaskInfo(int taskId) const;
    // Gives those that follow a finished one, and answers them.
    List<LandMainTaskState> UpdateMainTaskInfo(int frontId);
    void UpdateMainTaskOneComplete(int itemId);
    void UpdateMainTaskNpcExchange();
    void UpdateFixItemTask(int itemId);
    Rec<LandMainTaskState> GetTaskState(int repairedItem) const;
    void RemoveMainTask(const Rec<LandMainTaskState>& task);
    void UpdateMainTaskCompleReward(bool isFree, int state);
    // For all of them
    static const std::vector<ItemReawrdInfo>& TaskGift();
    // What was earned with them and not taken yet; the island's own stamina is of no use when it goes.
    std::vector<ItemReawrdInfo> TaskRewardsLeft() const;

    // The two traders
    Rec<LandExChangeTaskInfo> GetLandExchangTaskInfo(int taskId) const;
    void UpdateNpcTask(int trader);
    // What the player can use: not what is locked, or still to be built
    int HowMany(const std::string& itemId) const;
    bool ItemIsNeedInExchangTask(int taskId, const std::string& itemId) const;
    bool IsShowCanExhange(const std::string& itemId) const;
    bool UpdateNpcTaskByType(int trader) const;
    void UpdateNpcTaskComplete();

    // Rows
    static Rec<LandActivityConfig> GetLandActivityConfig(int island);
    static Rec<LandStarLevelInfo> GetLandStarLevelInfo(int level, int island);
    static List<LandStarLevelInfo> GetLandStarLevelList(int island);
    static int GetTotalsScore(int island);
    static Rec<LandActivitySellInfo> GetLandActivitySellInfo(int island, int level);
    // A thing that is found and used on islands alone
    static bool IsOfIslands(const std::string& itemId);
    static Rec<LandFixInfo> GetFixInfo(const std::string& itemId);
    static List<LandFixInfo> GetFixItems(const std::string& needId);
    static Rec<ExchangNpcInfo> GetNpcDExchangInfo(int itemId);
    Rec<ExchangNpcInfo> GetNpcDInfoByType(const std::string& itemType) const;
    static List<ExchangNpcInfo> GetNpcFixItems(const std::string& needId);
    Rec<IsolaMapUnLockInfo> GetUnIsolaUnLockInfo(int mapType) const;
    bool CheckIsOpenExtraTips(const std::string& itemId) const;

private:
    int IslandId() const;
    void CloseRun();
    static void ClearBoard();
    bool OpenFromCalendar(int event);
    void BeginRun(int event, int64_t start);
};
