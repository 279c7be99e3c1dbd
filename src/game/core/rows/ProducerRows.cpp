/*
 * Gives access to the tables of things that yield something on the main map. Some lookups hand out
 * a table's own list or dictionary, others pick rows by item, type, level or star. The felling
 * steps are grouped by item up front, so that asking for one object doesn't search the whole
 * table. The sun's energy step also depends on the player's progress, read from PlayerView.
 */
#include <algorithm>

#include "engine/core/Strings.h"
#include "game/core/PlayerView.h"
#include "game/core/rows/BoxInfo.h"
#include "game/core/rows/CastleInfo.h"
#include "game/core/rows/FarmInfo.h"
#include "game/core/rows/HourLimiInfo.h"
#include "game/core/rows/KanFaInfo.h"
#include "game/core/rows/NengliangInfo.h"
#include "game/core/rows/ProducerRows.h"
#include "game/core/rows/StatueAssisedInfo.h"
#include "game/core/rows/StatueInfo.h"
#include "game/core/rows/SunEnergyInfo.h"
#include "game/core/rows/SunShineInfo.h"

// The cap used by GetStatueInfoByStar: rows with more stars than this can't be found through it.
constexpr int kMostStars = 5;

static Table<KanFaInfo> s_felling("kanFaList");
static FromTables<Dict<std::string, ProducerRows::List<KanFaInfo>>> s_steps([] {
    Dict<std::string, ProducerRows::List<KanFaInfo>> steps;
    // Steps of an object stay in the order of the table; nothing sorts them by their step number.
    for (const auto& row : s_felling.Rows())
        steps[row->itemId].push_back(row);
    return steps;
});
static Table<CastleInfo> s_factories("castleList");
static Table<StatueInfo> s_statues("statueList");
static KeyedTable s_statueHelp("statueAssiseds", &StatueAssisedInfo::statueId);
static KeyedTable s_farms("farmList", &FarmInfo::itemId);
static KeyedTable s_chests("boxList", &BoxInfo::baoxiangId);
static KeyedTable s_daily("hourLimiinfos", &HourLimiInfo::itemId);
static Table<JumpSack> s_parcels("jumpSack");
static Table<SunShineInfo> s_suns("sunShineList");
static KeyedTable s_sunSteps("sunEnergyList", &SunEnergyInfo::num);
static Table<NengliangInfo> s_energy("nengliangList");

ProducerRows::List<KanFaInfo>& ProducerRows::listKanfa() { return s_felling.Rows(); }

ProducerRows::List<KanFaInfo> ProducerRows::GetKanFaInfoByItemId(const std::string& itemId) {
    return s_steps().Get(itemId);
}

ProducerRows::List<CastleInfo>& ProducerRows::listCastle() { return s_factories.Rows(); }

Rec<CastleInfo> ProducerRows::GetCastleInfoByItemId(const std::string& itemId, int level) {
    auto fits = [&](const CastleInfo& row) { return row.itemId == itemId && row.starLevel == level; };
    // Where several rows have the same item and level, the last one counts.
    Rec<CastleInfo> factory = s_factories.Last(fits);
    // Callers get a row even when nothing fits, so they can't test for null to learn that; its
    // fields hold their defaults. It is made anew at each such call and belongs to no table.
    return factory ? factory : std::make_shared<CastleInfo>();
}

ProducerRows::List<StatueInfo>& ProducerRows::statueInfo() { return s_statues.Rows(); }

ProducerRows::List<StatueInfo> ProducerRows::GetStatueInfoList(int type) {
    return s_statues.All([=](const StatueInfo& row) { return row.statueType == type; });
}

Rec<StatueInfo> ProducerRows::GetStatueInfoByStar(int type, int star) {
    // Only the upper end is capped: 7 stars look for the row with 5, while 0 looks for a row with
    // 0.
    return s_statues.First([type, star = std::min(star, kMostStars)](const StatueInfo& row) {
        return row.statueType == type && row.star == star;
    });
}

ProducerRows::List<StatueAssisedInfo>& ProducerRows::statueAssiseds() { return s_statueHelp.Rows(); }
Rec<StatueAssisedInfo> ProducerRows::GetStatueAssisedInfo(int statueId) { return s_statueHelp.Find(statueId); }
const Dict<std::string, Rec<FarmInfo>>& ProducerRows::farmDic() { return s_farms.ByKey(); }
const Dict<std::string, Rec<BoxInfo>>& ProducerRows::boxDic() { return s_chests.ByKey(); }
Rec<HourLimiInfo> ProducerRows::GetHourLimiInfo(int itemId) { return s_daily.Find(itemId); }
ProducerRows::List<JumpSack>& ProducerRows::jumpSackList() { return s_parcels.Rows(); }

Rec<JumpSack> ProducerRows::GetJumpSack(const std::string& itemId) {
    // Item ids are text but parcels are numbered, so an id that is no whole number can't be a
    // parcel and must not reach ToInt.
    if (!IsInt(itemId))
        return nullptr;
    return s_parcels.First([id = ToInt(itemId)](const JumpSack& row) { return row.itemID == id; });
}

ProducerRows::List<SunShineInfo>& ProducerRows::sunShineList() { return s_suns.Rows(); }
ProducerRows::List<SunEnergyInfo>& ProducerRows::sunEnergyList() { return s_sunSteps.Rows(); }

Rec<SunEnergyInfo> ProducerRows::GetSunEnergyActTili() {
    // Looks for the step after the player's, but no further than the number of rows: with 8 rows,
    // step 3 finds num 4 and step 8 still finds num 8. This relies on the table numbering its
    // steps from 1 without gaps.
    return s_sunSteps.Find(std::min(PlayerView::Now().sunEnergyStep() + 1, int(sunEnergyList().size())));
}

ProducerRows::List<NengliangInfo>& ProducerRows::nengliangList() { return s_energy.Rows(); }
