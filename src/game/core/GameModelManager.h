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

// Lookups over the design tables that the whole game shares, and the rolls of what drops. Rows are never changed. Later
// parts of the game keep the tables that only they read.
class GameModelManager {
public:
    static GameModelManager& Instance();
    // Forgets all rows, for tests and for other content folders.
    static void Reset();

    // Lists, in table order
    std::vector<Rec<StoryInfo>>& listStory() { return m_stories.Rows(); }
    std::vector<Rec<TuJianInfo>>& listTuJian() { return m_book.Rows(); }
    std::vector<Rec<HeadInfo>>& headInfoList() { return m_heads.Rows(); }
    std::vector<Rec<HeadKuangInfo>>& headKuangInfoList() { return m_frames.Rows(); }
    std::vector<Rec<LoadTipsInfo>>& loadTipsList() { return m_tips.Rows(); }
    std::vector<Rec<MapUnLockInfo>>& mainUnLockList() { return m_areas.Rows(); }
    std::vector<Rec<ZuanshiDikuaiInfo>>& GetZsDikuaiList();
    // The main map's cells by land area.
    const std::map<int, std::vector<Rec<MapTileInfo>>>& MainMapTypeTileDic();

    // Rows by key; none when there is no such row
    Rec<ItemInfo> GetItemInfoById(const std::string& itemId) { return m_items.Find(itemId); }
    std::string GetPicByItemId(const std::string& itemId);
    Rec<LanguageInfo> GetLanguageInfoById(int id);
    Rec<DropInfo> GetDropInfo(int dropId) { return m_drops.Find(dropId); }
    Rec<LevelInfo> GetLevelUpInfo(int level) { return m_levels.Find(level); }
    Rec<MapUnLockInfo> GetMainUnLock(int mapType) { return m_areas.Find(mapType); }
    Rec<HeadInfo> GetHeadInfo(int id);
    Rec<HeadKuangInfo> GetHeadKuangInfo(int id);
    Rec<ItemChangeInfo> GetChangeInfo(const std::string& itemId);
    Rec<JumpSack> GetJumpSack(const std::string& itemId);
    Rec<TuJianInfo> GetTuJIanInfoByItemId(const std::string& itemId);
    bool IsInTujian(const std::string& itemId) { return bool(GetTuJIanInfoByItemId(itemId)); }
    std::vector<Rec<ItemInfo>> GetItemInfoListByType(const std::string& itemType);
    std::vector<Rec<TuJianInfo>> GetTuJianBuyBigType(int bigType);
    std::vector<std::vector<Rec<TuJianInfo>>> GetTuJianTypeList(const std::vector<Rec<TuJianInfo>>& tuJianList);
    Rec<MapTileInfo> GetMapTileInfoByTypePos(int mapType, const std::string& cell);
    int GetItemMapConfigPos(const std::string& itemId);
    Rec<ZuanshiDikuaiInfo> GetCurOpenZsDikuai();

    // Rolls and previews of drops: item ids with their counts, certain ones first
    using Drops = Dict<std::string, int>;
    Drops GetDropItemList(int dropId);
    std::string GetByWeight(const std::string& entries);
    void GetSeasonDrop(const DropInfo& info, Drops& drops);
    void GetRoleDrop(const DropInfo& info, Drops& drops);
    void GetStatueDrop(const DropInfo& info, Drops& drops, int statueLevel);
    std::string ChangDropStr(const std::string& entries, int dropId);
    std::vector<std::string> DropAllItemType(int dropId);
    std::vector<std::string> DropRandomItemList(int dropId);

private:
    void AddRandom(const std::string& id, Drops& drops);

    KeyedTable<ItemInfo, std::string> m_items{"itemList", &ItemInfo::itemId};
    Table<MapTileInfo> m_tiles{"mapTileList"};
    KeyedTable<DropInfo, int> m_drops{"dropList", &DropInfo::dropId};
    Table<TuJianInfo> m_book{"tuJianList"};
    KeyedTable<MapUnLockInfo, int> m_areas{"mapUnLockList", &MapUnLockInfo::mapType};
    KeyedTable<LevelInfo, int> m_levels{"levelList", &LevelInfo::level};
    Table<StoryInfo> m_stories{"storyList"};
    Table<ItemChangeInfo> m_changes{"changeList"};
    Table<HeadInfo> m_heads{"headInfoList"};
    Table<HeadKuangInfo> m_frames{"headKuangInfoList"};
    Table<JumpSack> m_parcels{"jumpSack"};
    Table<ZuanshiDikuaiInfo> m_gemPlots{"zsDikuaiList"};
    Table<LoadTipsInfo> m_tips{"loadTipsList"};
    std::unordered_map<int, Rec<LanguageInfo>> m_texts;
    std::map<int, std::vector<Rec<MapTileInfo>>> m_tilesByType;
    int m_statueRoleLevel = 1;  // as the last roll found it
};
