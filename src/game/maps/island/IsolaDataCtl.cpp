#include "game/maps/island/IsolaDataCtl.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/GameModelManager.h"
#include "game/core/Models.h"
#include "game/maps/island/IsolaMapData.h"
#include "game/maps/island/OwnItems.h"

template class Saved<Rec<IsolaStateInfo>>;

static const bool s_model = Models::Add<IsolaDataCtl>(60);

IsolaDataCtl& IsolaDataCtl::Instance() {
    static IsolaDataCtl model;
    return model;
}

int IsolaDataCtl::IslandId() const {
    auto island = Island();
    return island ? island->activityId : 0;
}

// Rows

Rec<LandActivityConfig> IsolaDataCtl::GetLandActivityConfig(int island) {
    return IsolaExcelData::landConfigList.First([=](const auto& row) { return row.activityId == island; });
}

// Its own levels, or else those of its kind. The one that stays gives its stars as easily as a small one.
static IsolaDataCtl::List<LandStarLevelInfo> StarLevelsOf(int island) {
    auto rowsOf = [](int owner) { return IsolaExcelData::starLevelList.All([=](const auto& row) { return row.activityId == owner; }); };
    auto rows = island ? rowsOf(island) : IsolaDataCtl::List<LandStarLevelInfo>();
    if (!rows.empty() || !island)
        return rows;
    bool isSmall = island == LandActivityInfo::kPermanent || island < 500;
    return rowsOf(isSmall ? LandActivityInfo::Stars : island < 700 ? LandActivityInfo::Costumes : LandActivityInfo::Wide);
}

static Rec<LandStarLevelInfo> WithGiftsOf(int island, const Rec<LandStarLevelInfo>& row) {
    auto own = std::make_shared<LandStarLevelInfo>(*row);
    for (auto* gifts : {&own->rewardList1, &own->rewardList2})
        for (std::string& gift : *gifts)
            gift = ToText(OwnItems::Moved(ToInt(gift), OwnItems::home, island));
    return own;
}

Rec<LandStarLevelInfo> IsolaDataCtl::GetLandStarLevelInfo(int level, int island) {
    auto row = First(StarLevelsOf(island), [=](const auto& info) { return info->level == level; });
    return row ? WithGiftsOf(island, row) : nullptr;
}

IsolaDataCtl::List<LandStarLevelInfo> IsolaDataCtl::GetLandStarLevelList(int island) {
    auto rows = StarLevelsOf(island);
    std::ranges::transform(rows, rows.begin(), [=](const auto& row) { return WithGiftsOf(island, row); });
    return rows;
}

int IsolaDataCtl::GetTotalsScore(int island) {
    int total = 0;
    for (const auto& row : GetLandStarLevelList(island))
        total += row->monthlyscore;
    return total;
}

Rec<LandActivitySellInfo> IsolaDataCtl::GetLandActivitySellInfo(int island, int level) {
    return IsolaExcelData::landSellList.First(
        [=](const auto& row) { return row.activityId == island && row.conditionLevel == level; });
}

Rec<LandFixInfo> IsolaDataCtl::GetFixInfo(const std::string& itemId) {
    return IsolaExcelData::landFixInfos.First([id = ToInt(itemId)](const auto& row) { return row.itemId == id; });
}

IsolaDataCtl::List<LandFixInfo> IsolaDataCtl::GetFixItems(const std::string& needId) {
    return IsolaExcelData::landFixInfos.All([id = ToInt(needId)](const auto& row) { return row.needId == id; });
}

Rec<ExchangNpcInfo> IsolaDataCtl::GetNpcDExchangInfo(int itemId) {
    return IsolaExcelData::exchangNpcInfos.First([=](const auto& row) { return row.itemId == itemId; });
}

Rec<ExchangNpcInfo> IsolaDataCtl::GetNpcDInfoByType(const std::string& itemType) const {
    int type = itemType == "2017" ? 1 : itemType == "2018" ? 2 : -1;
    return IsolaExcelData::exchangNpcInfos.First(
        [=, island = IslandId()](const auto& row) { return row.activityid == island && row.type == type; });
}

IsolaDataCtl::List<ExchangNpcInfo> IsolaDataCtl::GetNpcFixItems(const std::string& needId) {
    return IsolaExcelData::exchangNpcInfos.All([&](const auto& row) { return row.needItemId == needId; });
}

Rec<IsolaMapUnLockInfo> IsolaDataCtl::GetUnIsolaUnLockInfo(int mapType) const {
    return IsolaExcelData::isolaMapUnlockList.First(
        [=, island = IslandId()](const auto& row) { return row.activityId == island && row.mapType == mapType; });
}

bool IsolaDataCtl::CheckIsOpenExtraTips(const std::string& itemId) const {
    auto row = IsolaExcelData::itemExtraTipsInfos.First([&](const auto& info) { return info.itemId == itemId; });
    return row && (!row->special || HowMany(itemId) < 2);
}

int IsolaDataCtl::HowMany(const std::string& itemId) const {
    return int(std::ranges::count_if(GlobalManager::isolaMapCtl().m_openDic, [&](const auto& entry) {
        const MapTileInfo& tile = *entry.second;
        return tile.itemId == itemId && tile.IsOpen() && !tile.limit
               && !First(isolaStateInfo->buildList, [&](const auto& site) { return site->localPos == tile.localPos; });
    }));
}

bool IsolaDataCtl::IsOfIslands(const std::string& itemId) {
    constexpr int kFirst = 2001, kLast = 2025;  // families
    Rec<ItemInfo> item = GameModelManager::Instance().GetItemInfoById(itemId);
    int family = item ? ToInt(item->itemType) : 0;
    return family >= kFirst && family <= kLast;
}

// What is remembered of a cell

Rec<IsolaFelledStateInfo> IsolaDataCtl::GetFelledStateInfo(const std::string& cell) const {
    return First(isolaStateInfo->felledStateList, [&](const auto& info) { return info->localplace == cell; });
}

void IsolaDataCtl::AddFelledStateInfo(const Rec<IsolaFelledStateInfo>& info) {
    if (AddOnce(isolaStateInfo->felledStateList, info))
        SaveIsolaStateInfo();
}

void IsolaDataCtl::RemoveFelledStateInfo(const Rec<IsolaFelledStateInfo>& info) {
    if (std::erase(isolaStateInfo->felledStateList, info))
        SaveIsolaStateInfo();
}

Rec<TiLiItemInfo> IsolaDataCtl::GetTiliItemInfoByLocal(const std::string& cell) const {
    return First(isolaStateInfo->tiLiItemInfos, [&](const auto& info) { return info->localpos == cell; });
}

void IsolaDataCtl::CreateTiLiItemInfo(const std::string& cell) {
    if (GetTiliItemInfoByLocal(cell))
        return;
    isolaStateInfo->tiLiItemInfos.push_back(std::make_shared<TiLiItemInfo>());
    isolaStateInfo->tiLiItemInfos.back()->localpos = cell;
    SaveIsolaStateInfo();
}

void IsolaDataCtl::RemoveTiliItemInfo(const Rec<TiLiItemInfo>& info) {
    if (std::erase(isolaStateInfo->tiLiItemInfos, info))
        SaveIsolaStateInfo();
}

Rec<IsolaDropInfo> IsolaDataCtl::GetDropInfoByLocal(const std::string& cell) const {
    return First(isolaStateInfo->dropInfoList, [&](const auto& info) { return info->localPos == cell; });
}

void IsolaDataCtl::AddDropInToList(const Rec<IsolaDropInfo>& info) {
    AddOnce(isolaStateInfo->dropInfoList, info);
    SaveIsolaStateInfo();
}

void IsolaDataCtl::RemoveDropInfo(const Rec<IsolaDropInfo>& info) {
    if (std::erase(isolaStateInfo->dropInfoList, info))
        SaveIsolaStateInfo();
}

void IsolaDataCtl::AddFeiJiList(const Rec<FeiJiInfo>& info) {
    if (AddOnce(isolaStateInfo->feijiList, info))
        SaveIsolaStateInfo();
}

void IsolaDataCtl::RemoveFeiJiList(const Rec<FeiJiInfo>& info) {
    if (std::erase(isolaStateInfo->feijiList, info))
        SaveIsolaStateInfo();
}

bool IsolaDataCtl::MaptypeIsOpen(int mapType) const { return !mapType || Holds(isolaStateInfo->openMapTypeList, mapType); }

// On one island each part that opens holds a piece of the statue.
void IsolaDataCtl::AddMaptypeOpen(int mapType) {
    constexpr int kOfPlots = 407;
    if (!AddOnce(isolaStateInfo->openMapTypeList, mapType))
        return;
    SaveIsolaStateInfo();
    if (IslandId() == kOfPlots && mapType > 1)
        AddPlotId(mapType);
}

bool IsolaDataCtl::ItemIsInOpenMap(int itemId) const { return !itemId || Holds(isolaStateInfo->mapOpenItemList, itemId); }

bool IsolaDataCtl::WaitsUnderClouds(const std::string& itemId) const {
    return std::ranges::any_of(IsolaMapData::Of(IslandId()), [&](const auto& part) {
        return !MaptypeIsOpen(part.first) && std::ranges::any_of(part.second, [&](const auto& cell) { return cell->itemId == itemId; });
    });
}

// Stamina and shop

void IsolaDataCtl::UpdateRecoverTime() {
    isolaStateInfo->recoverTiLiTime = Clock::Now();
    SaveIsolaStateInfo();
}

void IsolaDataCtl::AddMaterialBuyTime(const std::string& key) {
    ++isolaStateInfo->materialShopBuyTimeDic[key];
    SaveIsolaStateInfo();
}

void IsolaDataCtl::FreshVideoTiLiTimes() {
    if (!IsolaIsOpen())
        return;
    for (const auto& cell : isolaStateInfo->GetBuyTiLiList())
        if (cell->type == BuyTiLiInfo::Video)
            cell->buyTime = 0;
    SaveIsolaStateInfo();
}

IsolaDataCtl::List<ShopInfo> IsolaDataCtl::GetActivityShopList(int island) const {
    return IsolaExcelData::activityShopList.All(
        [&](const auto& row) { return row.type == island && MaptypeIsOpen(row.levelLimit); });
}
