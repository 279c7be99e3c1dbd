/*
 * Declares the static lookups of the zoo, all of them free of state in the class itself. Several
 * methods bear the name of a row struct, which they hide inside the class; that is why those
 * structs are written with leading colons here.
 */
#pragma once

#include <string>
#include <vector>

#include "game/core/Tables.h"

// Declared only, which keeps the rows' headers out of every file that includes this one.
struct ArenaRankInfo;
struct ArenaRewardInfo;
struct MapTileInfo;
struct RandomPlayerInfo;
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

// The zoo and its league. Groups are counted from 0, the types that they stand for from 1.
class ZooRows : public Lookups {
public:
    static List<RandomPlayerInfo>& randomPlayerList();
    // Indexed by bigType - 1, then by type - 1; the rows of that pair follow.
    static const std::vector<Groups<::ZooHandbook>>& ZooHandbook();
    static List<::ZooHandbook>& GetzooHandBookList();
    static Rec<::ZooHandbook> GetZooHandBookByItemId(const std::string& itemId);
    // Takes the types themselves, counted from 1, unlike the groups above.
    static List<::ZooHandbook> GetZooHandBookByTypes(int bigType, int type);
    static const Groups<::ZooShopInfo>& ZooShopInfo();
    static const Dict<int, Rec<::ZooBoxInfo>>& ZooBoxInfo();
    static const Dict<int, Rec<::ZooZooInfo>>& ZooZooInfo();
    static List<::ZooZooInfo>& GetZooInfoList();
    static Rec<::ZooZooInfo> GetZooZooInfoByType(int type, int level, int quality);
    // Mind the order: the type comes last here and first in GetZooZooInfoByType.
    static Rec<::ZooZooInfo> GetZooZooInfoByQuality(int level, int quality, int animalType);
    static Rec<::ZooZooInfo> GetMaxLevelZooInfo(int itemId);
    static List<::ZooLevelInfo>& ZooLevelInfo();
    static const Dict<int, Rec<ZooDecorateInfo>>& ZooDecorateList();
    static List<MapTileInfo>& GetZoomMapTileList();
    static List<ZooMapUnLockInfo>& GetZooMapUnLockList();
    // The type is the area's maptype, the key of its table.
    static Rec<ZooMapUnLockInfo> GetZooMapUnLockInfo(int type);
    static Rec<ZooMapUnLockInfo> GetZooUnLockInfoByAnimal(int itemId);
    static Rec<ZooDropInfo> GetZooDropInfo(int dropId);
    static Rec<ZooItemOpenInfo> GetZooItemOpenInfo(int level);
    static Rec<ZooRoomConfig> GetZooRoomConfig(const std::string& itemId);
    static Rec<ZooFarmInfo> GetZooFarmInfo(const std::string& itemId);
    static List<ArenaRankInfo>& GetArenaRankList();
    static List<ArenaRewardInfo>& GetArenaRewardList();
};
