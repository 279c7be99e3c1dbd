#pragma once

#include "game/core/Saved.h"
#include "game/core/Tables.h"
#include "game/player/gallery/FindFaultData.h"
#include "game/player/gallery/FindFaultRows.h"

// The picture games: their levels, what opens them, and how far the player has come. Levels of a chapter are counted from 1.
class FindFaultDataCtl {
public:
    static constexpr int kMagnifier = 2728;  // as a reward
    static FindFaultDataCtl& Instance();

    Saved<Rec<FindFaultData>> findFaultData{"findfaultdata", WhenMissing::CreateEmpty, {79, "findFaultData"}};
    void SaveFindFaultData() { findFaultData.SaveSoon(); }

    std::vector<int> GetChapterByType(int type);
    std::vector<Rec<FindFaultLevelInfo>> GetLevelList(int type, int chapter);
    Rec<FindFaultLevelInfo> GetLevelInfo(int type, int chapter, int level);
    Rec<FindDiffLevelInfo> getFindDiffLevelInfo(int chapter, int level);
    Rec<FindGoodsLevelInfo> GetFindGoodHotAreaInfo(int level, int chapter);

    // The record itself: whoever changes it saves it with UpdateFindFaultInfo.
    Rec<FindFaultInfo> GetFindFualtInfo(int type, int chapter, int level, bool isCreate);
    void UpdateFindFaultInfo();
    // Whether the level before has a star.
    bool GetLevelStar(int type, int chapter, int level);
    LevelState GetLevelState(int type, int chapter, int level);
    static std::string Key(int type, int chapter, int level = 0);

    int GetStarNumByType(int type);
    int GetAllStarNum();
    int GetStarNumByChapter(int type, int chapter);
    int GetAllStarNumByChapter(int type, int chapter);
    bool IsChapterComplete(int type, int chapter);
    // All its stars are there, and its chest is still shut.
    bool RewardWaits(int type, int chapter);
    void AddReward(int type, int chapter);

private:
    FindFaultDataCtl();

    Table<FindFaultLevelInfo> m_levels{"findFaultLevelList", "acitivtyExcel"};
    Table<FindDiffLevelInfo> m_differences{"findDiffLevelList", "findfaultdata"};
    Table<FindGoodsLevelInfo> m_things{"findGoodsLevelInfos", "findfaultdata"};
};
