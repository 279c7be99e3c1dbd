/*
 * Serves the season's clouds and stages and the parts and texts of the fairy town. Stages and town
 * texts are found by their key, town parts by a search over area and part. Which cloud is next
 * depends on the sorted list and on the cells that the player has opened.
 */
#include <algorithm>

#include "game/core/PlayerView.h"
#include "game/core/rows/FairytownConfig.h"
#include "game/core/rows/FairytownLanguage.h"
#include "game/core/rows/SeasonRewardInfo.h"
#include "game/core/rows/SeasonRows.h"
#include "game/core/rows/SeasonUnLockInfo.h"

static Table<SeasonUnLockInfo> s_clouds("seasonUnLockList");
static KeyedTable s_stages("seasonRewardList", &SeasonRewardInfo::stateId);
static Table<FairytownConfig> s_townParts("fairytownConfigs");
static KeyedTable s_townTexts("fairytownlans", &FairytownLanguage::areaid);

SeasonRows::List<SeasonUnLockInfo>& SeasonRows::GetSeasonList() {
    auto& clouds = s_clouds.Rows();
    // Sorts the shared table in place; clouds with the same index keep their order.
    std::stable_sort(clouds.begin(), clouds.end(), [](const auto& a, const auto& b) { return a->index < b->index; });
    return clouds;
}

Rec<SeasonUnLockInfo> SeasonRows::GetCurOpenSeason() {
    // Returns the closed cloud with the lowest index, or none when all of their cells are open.
    for (const auto& cloud : GetSeasonList())
        if (!PlayerView::Now().cellOpen(cloud->positionStr))
            return cloud;
    return nullptr;
}

Rec<SeasonRewardInfo> SeasonRows::GetSeasonRewardList(int stage) { return s_stages.Find(stage); }

SeasonRows::List<FairytownConfig> SeasonRows::GetZuruvTownConfig(int areaId) {
    return s_townParts.All([=](const FairytownConfig& row) { return row.areaid == areaId; });
}

Rec<FairytownConfig> SeasonRows::GetZuruvTownConfigByAreaIdPartId(int areaid, int partid) {
    auto fits = [=](const FairytownConfig& row) { return row.areaid == areaid && row.partid == partid; };
    if (Rec<FairytownConfig> part = s_townParts.Last(fits))
        return part;
    // The condition holds for every row, so this is simply the last one. Callers that ask for an
    // unknown part get a row whose areaid and partid differ from what they asked for.
    return s_townParts.Last([](const FairytownConfig&) { return true; });
}

Rec<FairytownLanguage> SeasonRows::GetZuruvTownLanguage(int areaId) { return s_townTexts.Find(areaId); }
