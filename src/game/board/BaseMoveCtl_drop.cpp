#include <algorithm>
#include <climits>
#include <cstdlib>
#include <map>
#include <tuple>

#include "engine/core/Object.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/CountTimeScript.h"

// Where an item goes that doesn't merge

BaseMoveCtl* BaseMoveCtl::ItemAt(Cell cell) const {
    return PartOf<BaseMoveCtl>(m_itemFactory->GetItemByLoacl(cell));
}

// What stands on a cell, or covers it, may take in what is dropped there.
BaseItem* BaseMoveCtl::TakerAt(Cell cell) const {
    Rec<MapTileInfo> tile = Map().GetMapTileInfoByLocal(cell.Key());
    if (!tile || tile == m_tileInfo || tile->Empty())
        return nullptr;
    Object* taker = tile->flagItemId.empty() ? m_itemFactory->GetItemByLoacl(cell) : m_itemFactory->GetItemByItemId(tile->flagItemId);
    auto item = PartOf<BaseItem>(taker);
    return item && item->TakesIn(*this) ? item : nullptr;
}

bool BaseMoveCtl::MakesWay(const BaseMoveCtl& occupant) const {
    const Rec<ItemInfo>& info = occupant.m_itemInfo;
    const Rec<MapTileInfo>& cell = occupant.m_tileInfo;
    return info && !info->IsObstacle() && !StandsFirm(*info)
        && !cell->limit && cell->IsOpen() && (cell->flagItemId.empty() || MoveToForItem());
}

bool BaseMoveCtl::FitsAt(Cell cell) const {
    if (dragType != 0)
        return FitsSquare(cell);
    if (TakerAt(cell))
        return true;
    if (BaseMoveCtl* occupant = ItemAt(cell))
        return MakesWay(*occupant);
    return Map().IsInIdleList(cell.Key()) >= 0;
}

DragMarks::Drop BaseMoveCtl::DropAt(Cell cell) const {
    if (cell.Key() == m_tileInfo->localPos)
        return DragMarks::Drop::Home;
    return FitsAt(cell) && MayDrop() ? DragMarks::Drop::Fits : DragMarks::Drop::Refused;
}

// Where it lies when it is dropped there
Cell BaseMoveCtl::LandsAt(Cell cell) const {
    BaseMoveCtl* occupant = Merges() || dragType != 0 ? nullptr : ItemAt(cell);
    const auto pair = occupant && MakesWay(*occupant) ? PairsWith(*occupant) : std::nullopt;
    return pair ? pair->own : cell;
}

bool BaseMoveCtl::CarryTo(Cell cell) {
    m_marks = DragMarks::Create(Owner().Parent());
    ComeOver(cell);
    const bool merges = Merges();
    Drop();
    return merges;
}

void BaseMoveCtl::ComeOver(Cell cell) {
    lastVec3Int = cell;
    if (IscanCompos || IsWildcard())
        checkCompose(cell);
}

void BaseMoveCtl::Drop() { dragType != 0 ? dragFourType() : dragOneType(); }

void BaseMoveCtl::dragOneType() {
    if (!MayDrop())
        return CancelComp();
    if (Merges())
        return ConfigCompose();
    EndPreview();
    Rec<MapTileInfo> cell = Map().GetMapTileInfoByLocal(lastVec3Int.Key());
    if (!cell || cell == m_tileInfo)
        return MoveToEndPos(true);
    if (Map().IsInIdleList(cell->localPos) >= 0)
        return moveToEmpty(cell);
    if (BaseItem* taker = TakerAt(lastVec3Int))
        return taker->TakeIn(*this);
    BaseMoveCtl* occupant = ItemAt(lastVec3Int);
    if (!occupant || !MakesWay(*occupant)) {
        if (occupant) {
            occupant->StayPut();
            Sounds::Play("gold_shortage");
        }
        return MoveToEndPos(true);
    }

    if (const auto pair = PairsWith(*occupant)) {
        TakePlace(pair->own);
        occupant->TakePlace(pair->others);
    } else {
        TakePlace(lastVec3Int);
    }
    Pushed(*occupant->m_itemInfo);
}

// To the nearest free cell, or into the place that this one leaves.
Rec<MapTileInfo> BaseMoveCtl::WayOut(Cell cell) const { return Map().GetNearTile(cell, 1, m_tileInfo->localPos).front(); }

void BaseMoveCtl::TakePlace(Cell cell) {
    if (cell.Key() == m_tileInfo->localPos)
        return MoveToEndPos(true);
    BaseMoveCtl* occupant = ItemAt(cell);
    if (!occupant)
        return moveToEmpty(Map().GetMapTileInfoByLocal(cell.Key()));
    Rec<MapTileInfo> way = WayOut(cell);
    if (way == m_tileInfo)
        return SwitchItem(*this, *occupant);
    occupant->moveToEmpty(way);
    moveToEmpty(way);  // its record stands now where the occupant was
}

// Two alike

constexpr Cell kSides[] = {{1, 0}, {0, 1}, {-1, 0}, {0, -1}};

static int Distance(Cell a, Cell b) { return std::abs(a.x - b.x) + std::abs(a.y - b.y); }

// Nobody has put anything down on it: what is held, or worked at, stays where it is.
bool BaseMoveCtl::StepsAside(const BaseMoveCtl& occupant) const {
    return MakesWay(occupant) && occupant.MayDrag() && occupant.m_held == Held::Not && !occupant.Owner().GetDown<CountTimeScript>();
}

constexpr int kLoose = 1, kFinished = 2, kPaired = 3;

// The more, the later it steps aside: what is finished has found its place, and a pair was brought together.
int BaseMoveCtl::Worth() const {
    if (m_itemInfo->composeId.empty())
        return kFinished;
    const bool isPaired = std::ranges::any_of(kSides, [this](Cell side) {
        auto next = Map().GetMapTileInfoByLocal((Cell::Of(m_tileInfo->localPos) + side).Key());
        return next && next->itemId == m_tileInfo->itemId;
    });
    return isPaired ? kPaired : kLoose;
}

// What lies around the other one settles it, unless that stands firm, or has found its place there and had to go far. Then they meet
// where only loose things make way, within sight of the finger, and somewhere else last.
std::optional<BaseMoveCtl::Pair> BaseMoveCtl::PlacesBeside(const BaseMoveCtl& like) const {
    constexpr int kNear = 5, kAnywhere = INT_MAX;
    const auto isLoose = [](const BaseMoveCtl& thing) { return thing.Worth() == kLoose; };
    const auto staysNear = [this](const BaseMoveCtl& thing) {
        const Cell place = Cell::Of(thing.m_tileInfo->localPos);
        return Distance(Cell::Of(WayOut(place)->localPos), place) <= kNear;
    };
    if (const auto beside = BestPair(like, 1, [&](const BaseMoveCtl& thing) { return isLoose(thing) || staysNear(thing); }))
        return beside;
    const auto near = BestPair(like, kNear, isLoose);
    return near ? near : BestPair(like, kAnywhere, [](const BaseMoveCtl&) { return true; });
}

std::optional<BaseMoveCtl::Pair> BaseMoveCtl::BestPair(const BaseMoveCtl& like, int reach,
                                                       const std::function<bool(const BaseMoveCtl& thing)>& mayGo) const {
    const Cell home = Cell::Of(m_tileInfo->localPos), goal = Cell::Of(like.m_tileInfo->localPos);
    const auto isNear = [=](const MapTileInfo& tile) { return Distance(Cell::Of(tile.localPos), goal) <= reach; };
    std::map<Cell, int> worth;
    for (Object* thing : m_itemFactory->Where([=](const MapTileInfo& tile, const ItemInfo&) { return isNear(tile); }))
        if (auto occupant = thing->Get<BaseMoveCtl>(); StepsAside(*occupant) && mayGo(*occupant))
            worth[Cell::Of(occupant->m_tileInfo->localPos)] = occupant->Worth();
    for (const auto& tile : Map().idleList)
        if (isNear(*tile))
            worth[Cell::Of(tile->localPos)] = 0;
    worth[home] = worth[goal] = 0;

    const bool mayMove = StepsAside(like);
    using Price = std::tuple<bool, int, int, int>;
    std::optional<std::pair<Price, Pair>> best;
    for (const auto& [others, itsWorth] : worth)
        for (Cell side : kSides) {
            const auto own = worth.find(others + side);
            const bool moves = others != goal;
            if (own == worth.end() || (moves && !mayMove))
                continue;
            const Price price{moves, itsWorth + own->second, Distance(others, goal) + Distance(own->first, goal),
                              moves ? Distance(own->first, home) : 0};
            if (!best || price < best->first)
                best = {price, {own->first, others}};
        }
    return best ? std::optional(best->second) : std::nullopt;
}

// A site or an open chest of its kind stands there, and one that merges beside that.
bool BaseMoveCtl::MeetsLikeInPlaceOf(const BaseMoveCtl& occupant) const {
    return IscanCompos && !occupant.IscanCompos && std::ranges::any_of(kSides, [&](Cell side) {
        const BaseMoveCtl* next = ItemAt(Cell::Of(occupant.m_tileInfo->localPos) + side);
        return next && next != this && next->IscanCompos && next->m_tileInfo->itemId == m_tileInfo->itemId;
    });
}

// Two alike that only changed places would never merge on a full board. Where the other one has room beside it, it takes that itself.
std::optional<BaseMoveCtl::Pair> BaseMoveCtl::PairsWith(const BaseMoveCtl& occupant) const {
    const Cell cell = Cell::Of(occupant.m_tileInfo->localPos);
    const bool isLike = &occupant != this && occupant.m_held == Held::Not && !m_itemInfo->composeId.empty() &&
                        occupant.m_itemInfo->itemId == m_itemInfo->itemId;
    const bool isFull = isLike && Distance(Cell::Of(WayOut(cell)->localPos), cell) > 1;
    return isFull && !MeetsLikeInPlaceOf(occupant) ? PlacesBeside(occupant) : std::nullopt;
}
