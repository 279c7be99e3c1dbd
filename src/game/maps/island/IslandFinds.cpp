/*
 * Files what is found on an island into the lists of isolaStateInfo and reads an item's state back
 * from them. AddItemActivity is the first step and AddItemGetReward the second; both save before
 * they send their events. The lists differ in reach: the visit's list decides AllItemIsComplete,
 * while the lasting ones, together with the main map's book, decide GetHasReward.
 */
#include "game/maps/island/IslandFinds.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/maps/island/IslandTasks.h"
#include "game/maps/island/IsolaDataCtl.h"

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

static constexpr int kRanking = 4;

void IslandFinds::AddItemActivity(int itemId, Vec3 place) {
    IsolaStateInfo& info = *Data().isolaStateInfo;
    // Both questions have to be asked before the lists below are filled, or nothing would ever be
    // new. An item the main map's book holds in state 1 or 2 isn't new and stays out of
    // activityItemList.
    bool isNew = !GetHasReward(itemId);
    bool isNewHere = !Holds(info.mapOpenItemList, itemId);
    AddOnce(info.mapOpenItemList, itemId);
    bool isNewOnVisit = AddOnce(info.tempActivityItemList, itemId);
    if (isNew)
        info.activityItemList.push_back(itemId);
    Data().SaveIsolaStateInfo();
    if (isNewHere)
        EventManager::dispatchEvent(EventType::ACTIVITYISOLAITEM, itemId);
    IslandTasks::UpdateMainTaskOneComplete(itemId);
    if (isNewOnVisit)
        EventManager::dispatchEvent(EventType::UPDATEATLASREWARDEVENT, "additem");
    if (isNew) {
        EventManager::dispatchEvent(EventType::ACTIVITYITEMEVENT, std::pair(itemId, place));
        Hooks::rankingChanged(kRanking);
    }
}

// The main map's book counts too.
int IslandFinds::GetHasReward(int itemId) {
    auto main = GameData::Instance().GetTuJianRewardInfo(ToText(itemId));
    if ((main && main->state == 2) || ItemIsGetReward(itemId))
        return 2;
    // An item met here but not in the main book gives 1; once it is in getRewardItemList, the line
    // above gives 2.
    return (main && main->state == 1) || LandHaseReward(itemId) ? 1 : 0;
}

// Item 0 stands for nothing to find and counts as met.
bool IslandFinds::ItemIsActivity(int itemId) { return !itemId || Holds(Data().isolaStateInfo->activityItemList, itemId); }
bool IslandFinds::ItemIsGetReward(int itemId) { return Holds(Data().isolaStateInfo->getRewardItemList, itemId); }

void IslandFinds::AddItemGetReward(int itemId) {
    if (ItemIsGetReward(itemId))
        return;
    Data().isolaStateInfo->getRewardItemList.push_back(itemId);
    Data().SaveIsolaStateInfo();
    EventManager::dispatchEvent(EventType::UPDATEATLASREWARDEVENT, "updateitem");
}

bool IslandFinds::LandItemAllGet() {
    const IsolaStateInfo& info = *Data().isolaStateInfo;
    // With no reward taken yet, one found item is enough for true, whichever island it belongs to.
    if (info.activityItemList.empty() || info.getRewardItemList.empty())
        return !info.activityItemList.empty();
    for (const auto& row : IsolaExcelData::activityAtlasList.Rows())
        if (Holds(info.openActivityIds, row->activityId) && LandHaseReward(ToInt(row->itemId)))
            return true;
    return false;
}

bool IslandFinds::AllItemIsComplete() {
    // Counts this visit alone, so finds from the main map or an earlier visit don't help.
    const auto& met = Data().isolaStateInfo->tempActivityItemList;
    return !met.empty() && std::ranges::all_of(GetTuJianList(Data().IslandId()), [&](const auto& row) { return Holds(met, ToInt(row->itemId)); });
}

Lookups::List<TuJianInfo> IslandFinds::GetTuJianList(int island) {
    return IsolaExcelData::activityAtlasList.All([=](const auto& row) { return row.activityId == island; });
}

Rec<TuJianInfo> IslandFinds::GetTuJianInfo(const std::string& itemId) {
    return IsolaExcelData::activityAtlasList.First([&](const auto& row) { return row.itemId == itemId; });
}

bool IslandFinds::IsInTuJianList(int itemId) { return bool(GetTuJianInfo(ToText(itemId))); }

// Goes by GetHasReward, so finds from the main map count here.
int IslandFinds::GetTuJianComplete(const List<TuJianInfo>& rows) {
    return int(std::ranges::count_if(rows, [&](const auto& row) { return GetHasReward(ToInt(row->itemId)) > 0; }));
}
