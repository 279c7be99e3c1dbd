/*
 * Keeps the records of an island's single cells and its opened parts in the saved state, and works
 * out which parts clouds still cover. The lookups give null when nothing fits; the methods that
 * add or remove change the state's own lists and have it saved. UnderClouds, FirstOnTheWayTo and
 * CloudsNeed rest on MaptypeIsOpen, and the last two follow the chain of parts and items needed to
 * open the rest. A newly opened part can also add a plot, which sends an event.
 */
#include "game/maps/island/IslandCells.h"

#include <algorithm>
#include <cstdlib>
#include <map>
#include <set>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/EventManager.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaMapData.h"

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

Rec<IsolaFelledStateInfo> IslandCells::GetFelledStateInfo(const std::string& cell) {
    return First(Data().isolaStateInfo->felledStateList, [&](const auto& info) { return info->localplace == cell; });
}

void IslandCells::AddFelledStateInfo(const Rec<IsolaFelledStateInfo>& info) {
    if (AddOnce(Data().isolaStateInfo->felledStateList, info))
        Data().SaveIsolaStateInfo();
}

void IslandCells::RemoveFelledStateInfo(const Rec<IsolaFelledStateInfo>& info) {
    // std::erase compares the pointers, so info must be the record from the list itself; an equal
    // copy would remove nothing and save nothing.
    if (std::erase(Data().isolaStateInfo->felledStateList, info))
        Data().SaveIsolaStateInfo();
}

Rec<TiLiItemInfo> IslandCells::GetTiliItemInfoByLocal(const std::string& cell) {
    return First(Data().isolaStateInfo->tiLiItemInfos, [&](const auto& info) { return info->localpos == cell; });
}

void IslandCells::CreateTiLiItemInfo(const std::string& cell) {
    if (GetTiliItemInfoByLocal(cell))
        return;
    Data().isolaStateInfo->tiLiItemInfos.push_back(std::make_shared<TiLiItemInfo>());
    Data().isolaStateInfo->tiLiItemInfos.back()->localpos = cell;
    Data().SaveIsolaStateInfo();
}

void IslandCells::RemoveTiliItemInfo(const Rec<TiLiItemInfo>& info) {
    if (std::erase(Data().isolaStateInfo->tiLiItemInfos, info))
        Data().SaveIsolaStateInfo();
}

Rec<IsolaDropInfo> IslandCells::GetDropInfoByLocal(const std::string& cell) {
    return First(Data().isolaStateInfo->dropInfoList, [&](const auto& info) { return info->localPos == cell; });
}

void IslandCells::AddDropInToList(const Rec<IsolaDropInfo>& info) {
    AddOnce(Data().isolaStateInfo->dropInfoList, info);
    // Saves even if the record was in the list already, so that changes made to it are stored as
    // well.
    Data().SaveIsolaStateInfo();
}

void IslandCells::RemoveDropInfo(const Rec<IsolaDropInfo>& info) {
    if (std::erase(Data().isolaStateInfo->dropInfoList, info))
        Data().SaveIsolaStateInfo();
}

bool IslandCells::MaptypeIsOpen(int mapType) { return !mapType || Holds(Data().isolaStateInfo->openMapTypeList, mapType); }

// On one island each part that opens holds a piece of the statue.
void IslandCells::AddMaptypeOpen(int mapType) {
    constexpr int kOfPlots = 407;
    if (!AddOnce(Data().isolaStateInfo->openMapTypeList, mapType))
        return;
    Data().SaveIsolaStateInfo();
    // Reached once per part, as AddOnce turns repeats away. Part 1 brings no piece.
    if (Data().IslandId() == kOfPlots && mapType > 1)
        AddPlotId(mapType);
}

bool IslandCells::ItemIsInOpenMap(int itemId) { return !itemId || Holds(Data().isolaStateInfo->mapOpenItemList, itemId); }

Rec<MapTileInfo> IslandCells::UnderClouds(const std::string& itemId) {
    for (const auto& [part, cells] : IsolaMapData::Of(Data().IslandId()))
        if (auto row = MaptypeIsOpen(part) ? nullptr : First(cells, [&](const auto& cell) { return cell->itemId == itemId; }))
            return row;
    return nullptr;
}

// One part opens when something is mended that may lie under clouds itself.
int IslandCells::FirstOnTheWayTo(int part) {
    const auto area = IslandRows::GetUnIsolaUnLockInfo(part);
    const auto repair = area ? nullptr : IslandRows::GetFixOf(part);
    const auto broken = repair ? UnderClouds(ToText(repair->itemId)) : nullptr;
    const int before = area ? area->needUnLockType : broken ? broken->tileType : 0;
    // Goes back until the part before is open: if 5 needs 3, and 3 needs 2, which is open, then 5
    // leads to 3 and that is the answer. A part with nothing before it has 0 here, which counts as
    // open, and is returned itself. The chain must not run in a circle, or this would not end.
    return MaptypeIsOpen(before) ? part : FirstOnTheWayTo(before);
}

// Over and over again
static bool GrowsOn(const std::set<std::string>& trees, int itemId) {
    const Rec<ItemInfo> item = ItemRows::GetItemInfoById(ToText(itemId));
    return item && std::ranges::any_of(Split(item->dorpparent, ';'), [&](const std::string& giver) {
        return trees.contains(giver) && IslandRows::MayGrowBack(giver);
    });
}

// Plays through the opening of the remaining parts as if itemId were gone. True means that some
// part would stay closed without it.
bool IslandCells::CloudsNeed(const std::string& itemId) {
    std::set<std::string> others;
    for (const Object* tree : ItemCreateFactory::Shown()->GetItemListByKindType(ItemInfo::Felling))
        others.insert(tree->Get<BaseItem>()->Info()->itemId);
    others.erase(itemId);
    const auto& land = IsolaMapData::Of(Data().IslandId());
    auto closed = IsolaExcelData::isolaMapUnlockList.All([&](const auto& area) {
        return area.activityId == Data().IslandId() && land.contains(area.mapType) && !MaptypeIsOpen(area.mapType);
    });
    const auto canOpen = [&](const auto& area) {
        return std::ranges::none_of(closed, [&](const auto& other) { return other->mapType == area->needUnLockType; }) &&
               (ItemIsInOpenMap(area->needItem) || GrowsOn(others, area->needItem));
    };
    // Each round opens one part, adds what lies in it and searches from the start again, because
    // erase makes the iterators invalid and a part passed over before may now be possible. If 3
    // needs 2, then 2 is opened first and 3 in a later round. closed shrinks each time, so the
    // loop ends.
    for (auto next = std::ranges::find_if(closed, canOpen); next != closed.end(); next = std::ranges::find_if(closed, canOpen)) {
        for (const auto& cell : land.at((*next)->mapType))
            others.insert(cell->itemId);
        closed.erase(next);
    }
    return !closed.empty();
}

std::vector<std::string> IslandCells::BlocksOf(const MapTileInfo& broken) {
    auto island = Data().Island();
    auto repair = IslandRows::GetFixInfo(broken.itemId);
    if (!repair || !island || island->typindex != LandActivityInfo::Wide)
        return {};
    // A repair with an openneed list names its cells itself; otherwise the nearest item to fell in
    // the same part is the answer.
    if (!repair->openneed.empty())
        return repair->GetNeedLocals();
    std::map<int, std::string> byDistance;
    Cell place = Cell::Of(broken.localPos);
    const auto& parts = IsolaMapData::Of(island->activityId);
    if (auto part = parts.find(broken.tileType); part != parts.end())
        for (const auto& row : part->second) {
            auto item = ItemRows::GetItemInfoById(row->itemId);
            // Distance is counted in steps along both axes: from (2, 3) to (5, 1) it is 3 + 2 = 5.
            // At equal distance emplace keeps the first row, and the map's order puts the nearest
            // at begin().
            Cell way = Cell::Of(row->localPos) + Cell{-place.x, -place.y};
            if (item && item->kindType == ItemInfo::Felling && row->isMove != 1)
                byDistance.emplace(std::abs(way.x) + std::abs(way.y), row->localPos);
        }
    return byDistance.empty() ? std::vector<std::string>() : std::vector{byDistance.begin()->second};
}

void IslandCells::AddPlotId(int id) {
    auto island = Data().Island();
    if (!island || Holds(island->completeplots, id))
        return;
    island->completeplots.push_back(id);
    Data().SaveIsolaStateInfo();
    // Sent after the plot is stored, so listeners already find it in completeplots.
    EventManager::dispatchEvent(EventType::LANDCOMPLETEPLOTEVENT, id);
}

void IslandCells::AddHeadPieceNum() {
    auto island = Data().Island();
    if (!island || island->headPieceNum >= LandActivityInfo::kStatueParts)
        return;
    ++island->headPieceNum;
    Data().SaveIsolaStateInfo();
}

bool IslandCells::CheckIsOpenExtraTips(const std::string& itemId) {
    auto row = IsolaExcelData::itemExtraTipsInfos.First([&](const auto& info) { return info.itemId == itemId; });
    // A row marked special gives the tip only while fewer than two of the item are on the board;
    // without a board HowMany is 0.
    return row && (!row->special || HowMany(itemId) < 2);
}

int IslandCells::HowMany(const std::string& itemId) {
    const auto board = ItemCreateFactory::Shown();
    return board ? int(board->GetItemsToGive(itemId).size()) : 0;
}
