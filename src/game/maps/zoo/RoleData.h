#pragma once

#include <string>
#include <vector>

#include "engine/core/Math.h"
#include "engine/data/Dict.h"
#include "game/core/BoxModel.h"
#include "game/core/DropTypeInfo.h"
#include "game/core/ItemReawrdInfo.h"
#include "game/core/MagnetInfo.h"
#include "game/core/Saved.h"
#include "game/core/SharedRecords.h"
#include "game/core/rows/ZooItemOpenInfo.h"
#include "game/core/rows/ZooRoomConfig.h"
#include "game/core/rows/ZooShopInfo.h"

// A habitat that stands. It gives its reward, and rests the shorter the higher its level.
struct ZooRoomInfo {
    enum State { Ready, Resting };
    static constexpr int kLastLevel = 10;

    std::string itemId;
    int state = Ready;
    int totalTime = 0;  // of its rest
    int level = 0;
    std::string rewardId;
    int64_t lastTime = 0;  // when the rest began
    std::string activeId;  // the grown animal that lives there
    RECORD(ZooRoomInfo, itemId, state, totalTime, level, rewardId, lastTime, activeId);

    int GetLeftTime();
    void Rest();
    // Nobody has taken a present there yet.
    bool IsNew() const { return lastTime == 0; }
};

// A bush that bears several times.
struct ZooFarmStateInfo {
    enum State { Ripe = 1, Growing };

    std::string itemId, localplace;
    int state = 0;
    int clickTimes = 0;  // harvests taken
    int64_t curTime = 0;
    int watchTvTime = 0;
    int needTime = 0;
    std::vector<std::string> dropItemList;  // of this harvest, what found no room yet
    RECORD(ZooFarmStateInfo, itemId, localplace, state, clickTimes, curTime, watchTvTime, needTime, dropItemList);

    static ZooFarmStateInfo New(const struct ZooFarmInfo& row, const std::string& cell);
    int GetLeftTime();
    void Grow(int seconds);
};

// An animal whose sale was turned down, and when.
struct SellAnimalCDInfo {
    int itemId = 0;
    int64_t time = 0;
    RECORD(SellAnimalCDInfo, itemId, time);
};

// The whole progress of the player's zoo. Its level counts from 0; players see one more. What is changed by an operation of
// this class is saved by it, unless it says otherwise; whoever sets a field calls SaveRoleData().
class RoleData {
public:
    static constexpr const char* firstHouse = "4901";

    // As the store has them. The maps further down travel as lists of keys and values.
    std::vector<std::string> _handbookInfoKey;
    std::vector<int> _handbookInfoValue;
    int64_t _shopLastRefreshTime = 0;
    int _freeRewardReceive = 0;
    std::vector<Rec<ListDataClass>> _shopGoodsKey, _shopGoodsValue;
    std::vector<int> _numBuyBoxKey, _numBuyBoxValue, _limitKey, _limitValue;
    Rec<MagnetInfo> magnetInfo;
    int _level = 0;
    int _experience = 0;
    int _giftCount = 0;
    bool _isReceivedGift = false;
    int _greenGold = 0, _blueGold = 0, _yellowGold = 0;  // leaves, blueberries and sunflowers
    bool hasEntered = false;
    int zooGuide = 0;
    bool inLevelState = false;  // a new level hasn't been dealt with yet: no other follows
    bool _sheepIsOpen = false;
    int fufeidaoGuid = 0;
    int64_t _noviceTime = 0;
    int isBuyNovice = 0;
    std::vector<std::string> mainSceneItems;  // earned elsewhere; the next visit fetches them
    std::vector<std::string> _airListKey;
    std::vector<Rec<ListDataClass>> _airListValue;
    int _bagOrderType = 0;
    std::vector<int> _bagList;
    int _buyBagCapacity = 0;
    std::vector<std::string> toMainScenesList;  // for the main map
    int _tradOrderType = 0;
    std::vector<int> _decorateListKey, _decorateListValue;
    std::vector<int> activeAnimalList;  // types that the player may raise
    std::vector<Rec<ZooItemOpenInfo>> zooMagicList;
    std::vector<Rec<ZooRoomInfo>> zooRoomList;
    std::vector<int> zooUnlockTypeList;
    std::vector<Rec<BoxStateInfo>> boxStateList;
    std::vector<Rec<ZooFarmStateInfo>> zooFarmStateList;
    std::vector<Rec<SellAnimalCDInfo>> sellCdList;
    std::vector<int> waitGuideList;
    bool isInBoxGuide = false;
    std::vector<std::string> grownEarly;  // animals that have grown up while there is no house for them
    RECORD(RoleData, _handbookInfoKey, _handbookInfoValue, _shopLastRefreshTime, _freeRewardReceive, _shopGoodsKey,
           _shopGoodsValue, _numBuyBoxKey, _numBuyBoxValue, _limitKey, _limitValue, magnetInfo, _level, _experience, _giftCount, _isReceivedGift,
           _greenGold, _blueGold, _yellowGold, hasEntered, zooGuide, inLevelState, _sheepIsOpen, fufeidaoGuid, _noviceTime,
           isBuyNovice, mainSceneItems, _airListKey, _airListValue, _bagOrderType, _bagList, _buyBagCapacity,
           toMainScenesList, _tradOrderType, _decorateListKey, _decorateListValue, activeAnimalList, zooMagicList,
           zooRoomList, zooUnlockTypeList, boxStateList, zooFarmStateList, sellCdList, waitGuideList, isInBoxGuide, grownEarly);
    void BeforeSave();
    void AfterLoad();

    Dict<std::string, int> _handbookInfo;          // 1 found, 2 its coins were taken
    std::vector<Dict<int, int>> _shopGoods;        // a section of the shop each: item, and how many were bought
    Dict<int, int> _numBuyBox;
    Dict<std::string, std::vector<int>> _airList;  // what each airship has on board, by its key
    Dict<int, int> _decorateList;                  // met decorations, and how many of each are in store
    std::vector<ItemReawrdInfo> paidLevel;         // for the newest level, and not on the counters yet

    static Saved<Rec<RoleData>>& Slot();
    static RoleData& Instance() { return *Slot(); }
    static void SaveRoleData();

    // Level. Each that is gained is paid at once; the display shows it when it can.
    int ShownLevel() const { return _level + 1; }
    int CountLevelExperience() const;
    bool IsLastLevel() const;
    void SetExperience(int value);
    // The new level was dealt with. What has gathered meanwhile may be enough for the next.
    void LevelIsDone();

    // Leaves, blueberries, sunflowers and gift points
    void AddGold(const std::string& itemId, int count);
    void SetGiftCount(int value);

    // Bag
    int CountBagCapacity() const;
    bool BagHasRoom() const { return int(_bagList.size()) < CountBagCapacity(); }
    void SetBagList(int itemId);
    bool TakeFromBag(int itemId);
    void SetBuyBagCapacity(int value);

    // Handbook
    int GetHandbookInfo(const std::string& itemId) const { return _handbookInfo.Get(itemId); }
    // A state never goes back. Whoever calls saves.
    void SetHandbookInfo(const std::string& itemId, int state, Vec3 place = {});

    // Habitats
    Rec<ZooRoomInfo> GetZooRoomInfo(const std::string& itemId) const;
    // Built, or a level higher when it stands already
    void AddZooRoomInfo(const ZooRoomConfig& room);
    // A grown animal was made, or bought: it makes the house better, also one that is still to come.
    void AnimalIsMade(const ZooRoomConfig& room);
    // The first house has its first present.
    bool HasFirstPresent() const;

    // Animals that the player may raise
    void AddActiveAnimalType(int type);
    bool GetItemIsActive(const std::string& itemId) const;
    std::vector<DropTypeInfo> GetColorBoxList(int boxId) const;

    // Land
    bool MapTypeIsOpen(int mapType) const;
    void AddUnlockType(int mapType);
    // The level brings a firefly, if its row has one and it isn't there yet.
    Rec<ZooItemOpenInfo> GrantMagic(int shownLevel);
    void RemoveMagicInfo(const Rec<ZooItemOpenInfo>& info);
    bool IsHasMagic(int level) const;

    // Decorations: how many are in store. One that stands on the board is known, also with none in store.
    void SetDecorateList(int itemId, int count);
    bool IsInDecorateList(int itemId) const { return _decorateList.Has(itemId); }

    // Records of what stands on the board
    Rec<ZooFarmStateInfo> GetZooFarmStateInfo(const std::string& localPos) const;
    void AddZooFarmStateList(const Rec<ZooFarmStateInfo>& info);
    void RemoveFarmStateList(const Rec<ZooFarmStateInfo>& info);

    // Offers for grown animals that were turned down
    Rec<SellAnimalCDInfo> GetIsInSellCd(int itemId) const;
    void AddSellCdList(const Rec<SellAnimalCDInfo>& info);

    // Lessons that wait for their moment, the lowest number first. Whoever calls saves.
    void AddGuideList(int guide);
    void RemoveGuideList(int guide);

    // The shop's goods, and when their time is up: then there are new ones, and whenever the shop at home has new ones.
    int64_t GoodsEnd();
    void FreshGoods();
    void DrawGoods();
    int GetShopBoxCount(int itemId) const { return _numBuyBox.Get(itemId); }
    void SetShopBoxCount(int itemId, int count) { _numBuyBox[itemId] = count; }
    int GetLimit(int type);
    bool HasFreeChest();

private:
    void SetLevel(int level);

    Dict<int, int> _limit;  // how many there are of an animal in short supply, until the goods change
};
