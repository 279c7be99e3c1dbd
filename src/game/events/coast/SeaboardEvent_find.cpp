#include <algorithm>
#include <iterator>

#include "engine/core/Strings.h"
#include "game/board/GameMapInfoManager.h"
#include "game/calendar/EventItems.h"
#include "game/core/BuildModel.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/WhatHelps.h"
#include "game/events/coast/SeaboardEvent.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/MoreRoom.h"

// The thing for the next part, or one that still waits for its builder
static Object* Load(const ItemCreateManager& board, const std::string& itemId) {
    if (const auto finished = board.GetItemsToGive(itemId); !finished.empty())
        return finished.front();
    const auto sites = board.Where([&](const MapTileInfo& tile, const ItemInfo& info) {
        const auto site = info.itemId == itemId ? board.Sites().GetBuildinfoByLocalPos(tile.localPos) : nullptr;
        return site && site->state == BuildInfo::Waiting;
    });
    return sites.empty() ? nullptr : sites.front();
}

static Object* Heap() { return ItemCreateManager::Instance()->GetItemByItemType(SeaboardEvent::kHeaps); }

// That, or the heap
static Object* NextThing(const std::string& load) {
    const auto* board = ItemCreateManager::Instance();
    if (!board)
        return nullptr;
    Object* thing = Load(*board, load);
    return thing ? thing : Heap();
}

// To its pieces: those that merge, or wait for a builder, come before what somebody is building.
static Ways ToPieces(const std::string& load) {
    if (load.empty() || !ItemCreateManager::Instance())
        return std::vector<Way>();
    std::vector<Way> ways{Way::BuiltNow(load)};
    std::ranges::copy(WhatHelps{.missing = {load}}.All(), std::back_inserter(ways));
    std::ranges::transform(ItemRows::GetComposeChain(load), std::back_inserter(ways), Way::BuiltNow);
    return ways;
}

// Where there is none for what the heap gives: to its pieces that merge or wait for a builder, or to any merge
static Ways ToRoom(const std::string& load) {
    if (load.empty() || GlobalManager::mainMapCtl().hasIdleTile())
        return std::vector<Way>();
    std::vector<Way> ways = WhatHelps{.missing = {load}}.All();
    ways.push_back(Way::Mergeable());
    return ways;
}

void SeaboardEvent::LeadIn() { EventItems::LeadBackTo(Heap()); }

std::string SeaboardEvent::NextLoad() const {
    const Rec<SeaboardRewardInfo> part = GetCurActivityPart();
    return part ? ToText(part->needitemid) : "";
}

bool SeaboardEvent::NeedsStamina() const {
    return Run().usetili < NeededTiLi() && !NextThing(NextLoad()) && !ToPieces(NextLoad()).Exist();
}

void SeaboardEvent::FindMine() const {
    constexpr int kStillLoading = 8122;
    const auto* board = ItemCreateManager::Instance();
    if (Object* thing = NextThing(NextLoad())) {
        if (const Ways room = ToRoom(NextLoad()); thing == Heap() && room.Exist())
            return void(room.Lead());
        return EventItems::LeadTo(thing);
    }
    if (const Ways pieces = ToPieces(NextLoad()); pieces.Exist())
        return void(pieces.Lead());
    if (const auto airship = Airship())
        EventItems::LeadTo(airship->Position());
    if (Run().usetili < NeededTiLi())
        Hooks::showTip(kStillLoading);
    else if (board && !board->Map().hasIdleTile())
        MoreRoom::Ask();
}
