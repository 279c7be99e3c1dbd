/*
 * Holds the tables with the designers' rows for all islands and turns the joined texts in some
 * rows into lists. Item and count pairs go through Rewards::Read, plain lists through Pieces.
 */
#include "game/maps/island/IsolaExcelData.h"

#include "engine/core/Strings.h"
#include "game/ui/Rewards.h"

// These are built during static initialisation, whose order between source files is not fixed, so
// static initialisers elsewhere can't count on them.
Table<IsolaMapUnLockInfo> IsolaExcelData::isolaMapUnlockList("isolaMapUnlockList", "IsolaExcel");
Table<IsolaFelledInfo> IsolaExcelData::isolaFelledList("isolaFelledList", "IsolaExcel");
Table<ShopInfo> IsolaExcelData::activityShopList("activityShopList", "IsolaExcel");
Table<TuJianInfo> IsolaExcelData::activityAtlasList("activityAtlasList", "IsolaExcel");
Table<LandStarLevelInfo> IsolaExcelData::starLevelList("starLevelList", "IsolaExcel");
Table<LandActivitySellInfo> IsolaExcelData::landSellList("landSellList", "IsolaExcel");
Table<LandActivityConfig> IsolaExcelData::landConfigList("landConfigList", "IsolaExcel");
Table<LandExChangeTaskInfo> IsolaExcelData::exChangeTaskInfos("exChangeTaskInfos", "IsolaExcel");
Table<LandMainTaskInfo> IsolaExcelData::mainTaskInfos("mainTaskInfos", "IsolaExcel");
Table<ItemExtraTipsInfo> IsolaExcelData::itemExtraTipsInfos("itemExtraTipsInfos", "IsolaExcel");
Table<ExchangNpcInfo> IsolaExcelData::exchangNpcInfos("exchangNpcInfos", "IsolaExcel");
Table<LandFixInfo> IsolaExcelData::landFixInfos("landFixInfos", "IsolaExcel");

static std::vector<std::string> Pieces(const std::string& text, char at) {
    auto pieces = Split(text, at);
    // Empty pieces are dropped, so "2312,,2322," gives two entries and an empty text gives none.
    // Positions in the result count filled entries only.
    std::erase(pieces, "");
    return pieces;
}

int LandActivityConfig::GetDressId() const {
    auto parts = Split(rewardTypeC, ';');
    // "4;1203" gives 1203; a text without a second value gives 0, meaning no costume.
    return parts.size() > 1 ? ToInt(parts[1]) : 0;
}

std::vector<ItemReawrdInfo> LandExChangeTaskInfo::GetNeedItems() const { return Rewards::Read(needitems); }
std::vector<ItemReawrdInfo> LandExChangeTaskInfo::GetRewardItems() const { return Rewards::Read(rewarditems); }
std::vector<std::string> ExchangNpcInfo::GetNeedItems() const { return Pieces(needItemId, ','); }
std::vector<std::string> ExchangNpcInfo::GetNeeNums() const { return Pieces(needNum, ','); }
std::vector<std::string> LandFixInfo::GetNeedLocals() const { return Pieces(openneed, ';'); }
