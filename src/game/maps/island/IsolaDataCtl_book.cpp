/*
 * Keeps the book of island items: which were met, which gifts were taken, and how full the book of
 * an island is. AddItemActivity enters an item and passes it on to the main tasks;
 * AddItemGetReward later marks its gift as taken. GetHasReward joins these lists with the main
 * map's book into one number that the counting methods build on. Book rows come from
 * activityAtlasList and are only read.
 */
#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/maps/island/IsolaDataCtl.h"

static constexpr int kRanking = 4;

void IsolaDataCtl::AddItemActivity(int itemId, Vec3 place) {
    IsolaStateInfo& info = *isolaStateInfo;
    // Both flags are read before the lists change; after the insertions the item would look known
    // and no event would go out.
    bool isNew = !GetHasReward(itemId);
    bool isNewHere = !Holds(info.mapOpenItemList, itemId);
    AddOnce(info.mapOpenItemList, itemId);
    AddOnce(info.tempActivityItemList, itemId);
    if (isNew)
        info.activityItemList.push_back(itemId);
    SaveIsolaStateInfo();
    if (isNewHere)
        EventManager::dispatchEvent(EventType::ACTIVITYISOLAITEM, itemId);
    // Runs for known items too, since a task may have been given after the item was first met.
    UpdateMainTaskOneComplete(itemId);
    if (isNew) {
        EventManager::dispatchEvent(EventType::UPDATEATLASREWARDEVENT, "additem");
        EventManager::dispatchEvent(EventType::ACTIVITYITEMEVENT, std::pair(itemId, place));
        Hooks::rankingChanged(kRanking);
    }
}

// The main map's book counts too.
int IsolaDataCtl::GetHasReward(int itemId) const {
    auto main = GameData::Instance().GetTuJianRewardInfo(ToText(itemId));
    // Taken is tested first and wins: an item with state 1 in the main book whose gift was taken
    // here gives 2. The scale is 2 for taken, 1 for met, 0 for unknown.
    if ((main && main->state == 2) || ItemIsGetReward(itemId))
        return 2;
    return (main && main->state == 1) || LandHaseReward(itemId) ? 1 : 0;
}

// Item 0 stands for no item and counts as met.
bool IsolaDataCtl::ItemIsActivity(int itemId) const { return !itemId || Holds(isolaStateInfo->activityItemList, itemId); }
bool IsolaDataCtl::ItemIsGetReward(int itemId) const { return Holds(isolaStateInfo->getRewardItemList, itemId); }

void IsolaDataCtl::AddItemGetReward(int itemId) {
    if (ItemIsGetReward(itemId))
        return;
    isolaStateInfo->getRewardItemList.push_back(itemId);
    SaveIsolaStateInfo();
    EventManager::dispatchEvent(EventType::UPDATEATLASREWARDEVENT, "updateitem");
}

bool IsolaDataCtl::LandItemAllGet() const {
    const IsolaStateInfo& info = *isolaStateInfo;
    // With no gift taken yet, one met item is enough for true; with none met the answer is false.
    if (info.activityItemList.empty() || info.getRewardItemList.empty())
        return !info.activityItemList.empty();
    for (const auto& row : IsolaExcelData::activityAtlasList.Rows())
        if (Holds(info.openActivityIds, row->activityId) && LandHaseReward(ToInt(row->itemId)))
            return true;
    return false;
}

bool IsolaDataCtl::AllItemIsComplete() const {
    const auto& met = isolaStateInfo->tempActivityItemList;
    // An island without book rows passes as soon as anything was met, because all_of holds for an
    // empty list.
    return !met.empty() && std::ranges::all_of(GetTuJianList(IslandId()), [&](const auto& row) { return Holds(met, ToInt(row->itemId)); });
}

IsolaDataCtl::List<TuJianInfo> IsolaDataCtl::GetTuJianList(int island) const {
    return IsolaExcelData::activityAtlasList.All([=](const auto& row) { return row.activityId == island; });
}

Rec<TuJianInfo> IsolaDataCtl::GetTuJianInfo(const std::string& itemId) const {
    return IsolaExcelData::activityAtlasList.First([&](const auto& row) { return row.itemId == itemId; });
}

bool IsolaDataCtl::IsInTuJianList(int itemId) const { return bool(GetTuJianInfo(ToText(itemId))); }

int IsolaDataCtl::GetMergeStarById(const std::string& itemId) const {
    // If an item has several rows the last one decides, whereas GetTuJianInfo takes the first.
    auto row = IsolaExcelData::activityAtlasList.Last([&](const auto& info) { return info.itemId == itemId; });
    return row ? row->starNum : 0;
}

int IsolaDataCtl::GetTuJianComplete(const List<TuJianInfo>& rows) const {
    return int(std::ranges::count_if(rows, [&](const auto& row) { return GetHasReward(ToInt(row->itemId)) > 0; }));
}
