#include "game/maps/island/IslandSources.h"

#include <algorithm>
#include <ranges>
#include <vector>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/board/FellingItem.h"
#include "game/board/ItemCreateFactory.h"
#include "game/board/Likes.h"
#include "game/core/EventManager.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/InSight.h"
#include "game/maps/island/IslandCells.h"

using Ids = std::vector<std::string>;

// What merges into it, from the smallest on
static Ids PiecesOf(const std::string& itemId) {
    Ids chain = ItemRows::GetComposeChain(itemId);
    chain.erase(std::ranges::find(chain, itemId), chain.end());
    return chain;
}

// Those first that don't stand behind a figure
static Object* OfThree(const ItemCreateFactory& board, const Ids& pieces) {
    const auto mergeable = board.GetMergeable();
    for (const std::string& piece : pieces | std::views::reverse) {
        std::vector<Object*> likes;
        std::ranges::copy_if(mergeable, std::back_inserter(likes), [&](const Object* item) { return item->Get<BaseItem>()->Info()->itemId == piece; });
        if (likes.size() < 3)
            continue;
        const InSight sight(board.Owner());
        std::ranges::stable_partition(likes, [&](const Object* item) { return sight.Shows(*item); });
        return Likes::FirstToMerge(likes);
    }
    return nullptr;
}

// In the order in which they are listed
static Object* AnyOf(const ItemCreateFactory& board, const Ids& ids, bool locked) {
    for (const std::string& id : ids) {
        const auto items = board.Where([&](const MapTileInfo& tile, const ItemInfo& info) { return info.itemId == id && bool(tile.limit) == locked; });
        if (Object* soonest = FellingItem::Soonest(items))
            return soonest;
    }
    return nullptr;
}

Object* IslandSources::Of(const std::string& itemId) {
    const auto board = ItemCreateFactory::Shown();
    const Rec<ItemInfo> info = ItemRows::GetItemInfoById(itemId);
    if (!board || !info)
        return nullptr;
    const Ids pieces = PiecesOf(itemId), sources = info->dorpparent.empty() ? Ids{itemId} : Split(info->dorpparent, ';');
    Ids givers = sources;
    std::erase_if(givers, [&](const std::string& id) { return Holds(pieces, id); });
    if (Object* piece = OfThree(*board, pieces))
        return piece;
    for (const auto& [ids, locked] : {std::pair(givers, false), {sources, false}, {sources, true}})
        if (Object* source = AnyOf(*board, ids, locked))
            return source;
    return nullptr;
}

bool IslandSources::Show(Object* thing) {
    if (thing) {
        EventManager::dispatchEvent(EventType::MOVECAMERA, thing->Position());
        thing->Send("ShowJianTou", 3.f);
    }
    return thing;
}

void IslandSources::LeadTo(const std::string& itemId) {
    if (!Show(Of(itemId)))
        if (auto place = IslandCells::PlaceUnderClouds(itemId))
            EventManager::dispatchEvent(EventType::MOVECAMERA, Grid::Stand(*place));
}
