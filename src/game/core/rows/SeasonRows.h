#pragma once

#include "game/core/Tables.h"

struct FairytownConfig;
struct FairytownLanguage;
struct SeasonRewardInfo;
struct SeasonUnLockInfo;

// The season's clouds and stages, and the fairy town.
class SeasonRows : public Lookups {
public:
    static List<SeasonUnLockInfo>& GetSeasonList();  // puts the list in order
    static Rec<SeasonUnLockInfo> GetCurOpenSeason();
    static Rec<SeasonRewardInfo> GetSeasonRewardList(int stage);
    static List<FairytownConfig> GetZuruvTownConfig(int areaId);
    static Rec<FairytownConfig> GetZuruvTownConfigByAreaIdPartId(int areaid, int partid);  // the table's last row otherwise
    static Rec<FairytownLanguage> GetZuruvTownLanguage(int areaId);
};
