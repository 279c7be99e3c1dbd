#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/data/Dict.h"
#include "game/core/Tables.h"
#include "game/core/rows/DropInfo.h"
#include "game/core/rows/HeadInfo.h"
#include "game/core/rows/HeadKuangInfo.h"
#include "game/core/rows/ItemChangeInfo.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/JumpSack.h"
#include "game/core/rows/LanguageInfo.h"
#include "game/core/rows/LevelInfo.h"
#include "game/core/rows/LoadTipsInfo.h"
#include "game/core/rows/MapTileInfo.h"
#include "game/core/rows/MapUnLockInfo.h"
#include "game/core/rows/StoryInfo.h"
#include "game/core/rows/TuJianInfo.h"
#include "game/core/rows/ZuanshiDikuaiInfo.h"

// Rows that only some parts of the game read; they include the header of the row from rows/.
struct ArenaRankInfo;
struct ArenaRewardInfo;
struct BoxActStarInfo;
struct BoxInfo;
struct BuildActInfo;
struct BuildActStarInfo;
struct CastleInfo;
struct DailyTaskInfo;
struct DressListInfo;
struct DropTypeInfo;
struct FairytownConfig;
struct FairytownLanguage;
struct FarmInfo;
struct FreeExchangeInfo;
struct GuaGuaCaiInfo;
struct HelpInfo;
struct HeroSaleInfo;
struct HourLimiInfo;
struct KanFaInfo;
struct LandInfo;
struct MergeActStarInfo;
struct NengliangInfo;
struct NewbieTaskInfo;
struct OrderInfo;
struct ProductInfo;
struct RandomPlayerInfo;
struct RechargeProductArray;
struct SeasonRewardInfo;
struct SeasonUnLockInfo;
struct ShopInfo;
struct SpeakerInfo;
struct StatueAssisedInfo;
struct StatueInfo;
struct SunEnergyInfo;
struct SunShineInfo;
struct TaskInfo;
struct WeeklyTaskInfo;
struct ZooBoxInfo;
struct ZooDecorateInfo;
struct ZooDropInfo;
struct ZooFarmInfo;
struct ZooHandbook;
struct ZooItemOpenInfo;
struct ZooLevelInfo;
struct ZooMapUnLockInfo;
struct ZooRoomConfig;
struct ZooShopInfo;
struct ZooZooInfo;

// Lookups over the design tables, and the rolls of what drops. Lists come in table order and are the tables' own; rows
// are never changed. A lookup that finds no row answers none, 0, false or an empty list, unless its comment says more.
class GameModelManager {
public:
    template <class Row>
    using List = std::vector<Rec<Row>>;
    template <class Row>
    using Groups = std::vector<List<Row>>;
    using Tiles = std::map<int, List<MapTileInfo>>;  // by land area
    using Drops = Dict<std::string, int>;            // item ids with their counts, certain ones first

    static GameModelManager& Instance();
    // Forgets all rows, for tests and for other content folders.
    static void Reset();

    // Items, texts, products
    const Dict<std::string, Rec<ItemInfo>>& itemDic();
    Rec<ItemInfo> GetItemInfoById(const std::string& itemId);
    std::string GetPicByItemId(const std::string& itemId);  // the id itself when it is no item's
    // The same as widgets want it: "itemIcon/60".
    std::string IconOf(const std::string& itemId) { return "itemIcon/" + GetPicByItemId(itemId); }
    List<ItemInfo> GetItemInfoListByType(const std::string& itemType);
    Rec<ItemChangeInfo> GetChangeInfo(const std::string& itemId);
    List<ItemChangeInfo>& changeList();
    const Dict<int, Rec<LanguageInfo>>& languageDic();
    Rec<LanguageInfo> GetLanguageInfoById(int id);
    // Reads the store's products again; every other table is read when it is first asked for.
    void InitExcleRead() { LoadProductFromJson(); }
    void LoadProductFromJson();
    Rec<ProductInfo> GetProduct(const std::string& drives, const std::string& productid);

    // Player, avatars, stories, help
    const Dict<int, Rec<LevelInfo>>& levelUpDic();
    Rec<LevelInfo> GetLevelUpInfo(int level);
    List<HeadInfo>& headInfoList();
    // As the player has it, if they do: one that was granted may have no row.
    Rec<HeadInfo> GetHeadInfo(int id);
    List<HeadKuangInfo>& headKuangInfoList();
    Rec<HeadKuangInfo> GetHeadKuangInfo(int id);
    List<DressListInfo> GetDressListInfoByRoleId(int roleId);
    List<StoryInfo>& listStory();
    Rec<SpeakerInfo> GetSpeaker(int speakId);
    List<LoadTipsInfo>& loadTipsList();
    List<RandomPlayerInfo>& randomPlayerList();
    List<HelpInfo> GetHelpInfoByTitle(int title);
    std::vector<int> GetHelpTitleList();

    // Main map
    const Tiles& MainMapTypeTileDic();
    void SetMainMapTypeTileDic(Tiles tiles) { m_tiles = std::move(tiles); }
    Rec<MapTileInfo> GetMapTileInfoByTypePos(int maptype, const std::string& tilepos);
    int GetItemMapConfigPos(const std::string& itemid);  // the first area that holds the item, or -1
    const Dict<int, Rec<MapUnLockInfo>>& mainUnLockDic();
    List<MapUnLockInfo>& mainUnLockList();
    Rec<MapUnLockInfo> GetMainUnLock(int mapType);
    bool AllMapIsOpen();
    List<LandInfo>& landInfoList();
    List<ZuanshiDikuaiInfo>& zsDikuaiList();
    List<ZuanshiDikuaiInfo>& GetZsDikuaiList();  // puts the list in order
    Rec<ZuanshiDikuaiInfo> GetCurOpenZsDikuai();

    // Picture book
    List<TuJianInfo>& listTuJian();
    Rec<TuJianInfo> GetTuJIanInfoByItemId(const std::string& itemId);
    bool IsInTujian(const std::string& itemId) { return bool(GetTuJIanInfoByItemId(itemId)); }
    // What merges into an item and what it merges into, from the smallest on; empty when it does neither.
    std::vector<std::string> GetComposeChain(const std::string& itemId);
    List<TuJianInfo> GetTuJianBuyBigType(int bigType);
    List<TuJianInfo> GetTuJianListByDressId(int bigType, const std::vector<int>& dressIdList);
    List<TuJianInfo> GetTuJianListByList(int bigType, const std::vector<int>& ids);
    List<TuJianInfo> GetTuJianListByFireworks(int bigType, int type);
    List<TuJianInfo> GetSeasonTuJianList(const std::vector<int>& openStates);
    List<TuJianInfo> GetTypeSeavenBigType();
    // Pages: runs of one type, each in its own order.
    Groups<TuJianInfo> GetTuJianTypeList(const List<TuJianInfo>& tuJianList);

    // Producers, chests, parcels
    List<KanFaInfo>& listKanfa();
    List<KanFaInfo> GetKanFaInfoByItemId(const std::string& itemId);
    List<CastleInfo>& listCastle();
    Rec<CastleInfo> GetCastleInfoByItemId(const std::string& itemId, int level);  // an empty row when there is none
    List<StatueInfo>& statueInfo();
    List<StatueInfo> GetStatueInfoList(int type);
    Rec<StatueInfo> GetStatueInfoByStar(int type, int star);  // stars beyond 5 count as 5
    List<StatueAssisedInfo>& statueAssiseds();
    Rec<StatueAssisedInfo> GetStatueAssisedInfo(int statueId);
    const Dict<std::string, Rec<FarmInfo>>& farmDic();
    const Dict<std::string, Rec<BoxInfo>>& boxDic();
    Rec<HourLimiInfo> GetHourLimiInfo(int itemId);
    List<JumpSack>& jumpSackList();
    Rec<JumpSack> GetJumpSack(const std::string& itemId);
    List<SunShineInfo>& sunShineList();
    List<SunEnergyInfo>& sunEnergyList();
    Rec<SunEnergyInfo> GetSunEnergyActTili();  // the player's step, the last one when there are no more
    List<NengliangInfo>& nengliangList();

    // Tasks, orders, shops
    const Dict<int, Rec<TaskInfo>>& taskDic();
    List<DailyTaskInfo>& dailyTaskList();
    List<WeeklyTaskInfo>& weeklyTaskList();
    List<NewbieTaskInfo>& newbieTaskList();
    List<OrderInfo>& listOrder();
    Rec<OrderInfo> GetOrderInfoByItemId(const std::string& itemId);
    List<OrderInfo> GetOrderListByLevel(int level);  // records of the caller's own
    List<ShopInfo>& shopInfoList();
    List<GuaGuaCaiInfo>& listGuaGuaCai();
    List<FreeExchangeInfo>& freeExchangeList();
    List<HeroSaleInfo>& heroSaleList();

    // Star-collection events
    List<BuildActInfo>& buildActList();
    List<BuildActInfo>& mergeActList();
    List<BuildActInfo>& boxActList();
    List<BuildActInfo>& orderActList();
    List<BuildActInfo>& useTiliActList();
    const Dict<int, Rec<BuildActStarInfo>>& buildActStarDic();
    const Dict<int, Rec<MergeActStarInfo>>& mergeActStarDic();
    const Dict<int, Rec<BoxActStarInfo>>& boxActStarDic();
    int GetBuildActStarByTime(int time);
    int GetMergeActStarById(int mergeId);
    int GetCandySprintStarById(int mergeId);
    int GetBoxActStarById(int boxId, int type);  // type 1 when it is opened
    int GetOrderActStarById(int foodId);

    // Season and fairy town
    List<SeasonUnLockInfo>& GetSeasonList();  // puts the list in order
    Rec<SeasonUnLockInfo> GetCurOpenSeason();
    Rec<SeasonRewardInfo> GetSeasonRewardList(int stage);
    List<FairytownConfig> GetZuruvTownConfig(int areaId);
    Rec<FairytownConfig> GetZuruvTownConfigByAreaIdPartId(int areaid, int partid);  // the table's last row otherwise
    Rec<FairytownLanguage> GetZuruvTownLanguage(int areaId);

    // Zoo and league. Groups are counted from 0, the types that they stand for from 1.
    const std::vector<Groups<::ZooHandbook>>& ZooHandbook();
    List<::ZooHandbook>& GetzooHandBookList();
    Rec<::ZooHandbook> GetZooHandBookByItemId(const std::string& itemId);
    List<::ZooHandbook> GetZooHandBookByTypes(int bigType, int type);
    const Groups<::ZooShopInfo>& ZooShopInfo();
    const Dict<int, Rec<::ZooBoxInfo>>& ZooBoxInfo();
    const Dict<int, Rec<::ZooZooInfo>>& ZooZooInfo();
    List<::ZooZooInfo>& GetZooInfoList();
    Rec<::ZooZooInfo> GetZooZooInfoByType(int type, int level, int quality);
    Rec<::ZooZooInfo> GetZooZooInfoByQuality(int level, int quality, int animalType);
    Rec<::ZooZooInfo> GetMaxLevelZooInfo(int itemId);
    List<::ZooLevelInfo>& ZooLevelInfo();
    const Dict<int, Rec<ZooDecorateInfo>>& ZooDecorateList();
    List<MapTileInfo>& GetZoomMapTileList();
    List<ZooMapUnLockInfo>& GetZooMapUnLockList();
    Rec<ZooMapUnLockInfo> GetZooMapUnLockInfo(int type);
    Rec<ZooMapUnLockInfo> GetZooUnLockInfoByAnimal(int itemId);
    Rec<ZooDropInfo> GetZooDropInfo(int dropId);
    Rec<ZooItemOpenInfo> GetZooItemOpenInfo(int level);
    Rec<ZooRoomConfig> GetZooRoomConfig(const std::string& itemId);
    Rec<ZooFarmInfo> GetZooFarmInfo(const std::string& itemId);
    List<ArenaRankInfo>& GetArenaRankList();
    List<ArenaRewardInfo>& GetArenaRewardList();

    // Rolls of drops
    const Dict<int, Rec<DropInfo>>& dropDic();
    Rec<DropInfo> GetDropInfo(int dropId);
    Drops GetDropItemList(int dropId);
    std::string GetByWeight(const std::string& str);
    // The parts of a roll, each added to what has dropped already. A statue level of -1 is drawn.
    void GetSeasonDrop(const DropInfo& dropInfo, Drops& dropListDic);
    void GetRoleDrop(const DropInfo& dropInfo, Drops& dropListDic);
    void GetStatueDrop(const DropInfo& dropInfo, Drops& dropListDic, int statueLevel);
    Drops GetZooDropListById(int dropId);
    void AddColorDrop(const std::string& colorstr, int quality, Drops& dic);

    // What may drop, for those who look before they open
    std::vector<std::string> DropAllItemType(int dropId);
    std::vector<std::string> DropRandomItemList(int dropId);
    std::vector<DropTypeInfo> GetDropTypeList(int itemId);
    std::vector<DropTypeInfo> GetStatueBoxDrop(int itemId);

    // The fairy town's drops and boxes name their goods by place; the part that is being built says what they are.
    std::string ChangDropStr(const std::string& changstr, int dropId);
    std::vector<std::string> ChangeItemList(const std::string& boxid, const std::vector<std::string>& droplist);

private:
    void AddRandom(const std::string& id, Drops& drops);

    Rec<RechargeProductArray> m_products;
    Dict<int, Rec<LanguageInfo>> m_texts;
    bool m_textsRead = false;
    Tiles m_tiles;
    std::vector<Groups<::ZooHandbook>> m_handbook;
    Groups<::ZooShopInfo> m_zooShop;
    int m_roleLevel = 1;  // as the last roll found it
};
