#include "game/maps/island/IslandSources.h"

#include <algorithm>
#include <optional>
#include <ranges>
#include <vector>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/board/FellingItem.h"
#include "game/board/ItemCreateFactory.h"
#include "game/board/ThreeAlike.h"
#include "game/core/EventManager.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemInfoBar.h"
#include "game/maps/island/IslandCells.h"

using Ids = std::vector<std::string>;

// What merges into it, from the smallest on
static Ids PiecesOf(const std::string& itemId) {
    Ids chain = ItemRows::GetComposeChain(itemId);
    chain.erase(std::ranges::find(chain, itemId), chain.end());
    return chain;
}

// The finest first
static Object* OfThree(const ItemCreateFactory& board, const Ids& pieces) {
    const ThreeAlike likes(board.Map(), [&](const ItemInfo& item) {
        const auto piece = std::ranges::find(pieces, item.itemId);
        return piece == pieces.end() ? -1 : int(pieces.end() - piece);
    });
    return board.GetItemByLocal(likes.First());
}

// What waits on a tree or a rock to be taken
static Ids ReadyOn(const Object* item) {
    const auto felled = item->Get<FellingItem>();
    return felled && *felled->Work().state == FellingItem::Progress::Done ? *felled->Work().drops : Ids();
}

// The finest first
static Object* ThatHolds(const ItemCreateFactory& board, const Ids& wanted) {
    const auto items = board.Where([](const MapTileInfo& tile, const ItemInfo& info) { return !tile.limit && info.kindType == ItemInfo::Felling; });
    for (const std::string& id : wanted | std::views::reverse)
        if (auto found = std::ranges::find_if(items, [&](const Object* item) { return Holds(ReadyOn(item), id); }); found != items.end())
            return *found;
    return nullptr;
}

// In the order in which they are listed; those last on which something else is ready
static Object* AnyOf(const ItemCreateFactory& board, const Ids& ids, bool locked) {
    for (const std::string& id : ids) {
        const auto items = board.Where([&](const MapTileInfo& tile, const ItemInfo& info) { return info.itemId == id && bool(tile.limit) == locked; });
        auto empty = items;
        std::erase_if(empty, [](const Object* item) { return !ReadyOn(item).empty(); });
        if (Object* soonest = FellingItem::Soonest(empty.empty() ? items : empty))
            return soonest;
    }
    return nullptr;
}

static Ids SourcesOf(const ItemInfo& info) { return info.dorpparent.empty() ? Ids{info.itemId} : Split(info.dorpparent, ';'); }

Object* IslandSources::Of(const std::string& itemId) {
    const auto board = ItemCreateFactory::Shown();
    const Rec<ItemInfo> info = ItemRows::GetItemInfoById(itemId);
    if (!board || !info)
        return nullptr;
    const Ids pieces = PiecesOf(itemId), sources = SourcesOf(*info);
    Ids givers = sources;
    std::erase_if(givers, [&](const std::string& id) { return Holds(pieces, id); });
    if (Object* piece = OfThree(*board, pieces))
        return piece;
    Ids wanted = pieces;
    wanted.push_back(itemId);
    if (Object* tree = ThatHolds(*board, wanted))
        return tree;
    for (const auto& [ids, locked] : {std::pair(givers, false), {sources, false}, {sources, true}})
        if (Object* source = AnyOf(*board, ids, locked))
            return source;
    return nullptr;
}

// Whether the player is led to it for a merge. Who asks again is led to the next one.
static bool IsToMerge(Object*& thing) {
    const auto item = thing->Get<BaseItem>();
    if (!item || item->Info()->kindType == ItemInfo::Chest || item->IsWanted())
        return false;
    const ThreeAlike likes = ThreeAlike::Like(*item);
    if (likes.First() != item->Tile()->localPos)
        return false;
    thing = item->Board().GetItemByLocal(likes.Next());
    return true;
}

bool IslandSources::Show(Object* thing) {
    if (!thing)
        return false;
    const bool merges = IsToMerge(thing);
    EventManager::dispatchEvent(EventType::MOVECAMERA, thing->Position());
    thing->Send("ShowJianTou", 3.f);
    ItemInfoBar::Tell(PartOf<BaseItem>(thing));
    if (merges)
        ItemInfoBar::AskToMerge();
    return true;
}

// What nobody has found yet, or what gives it
static std::optional<Cell> PlaceUnderClouds(const std::string& itemId) {
    Ids places{itemId};
    if (const Rec<ItemInfo> info = ItemRows::GetItemInfoById(itemId))
        std::ranges::copy(SourcesOf(*info), std::back_inserter(places));
    for (const std::string& id : places)
        if (auto place = IslandCells::PlaceUnderClouds(id))
            return place;
    return {};
}

bool IslandSources::Exist(const std::string& itemId) { return Of(itemId) || PlaceUnderClouds(itemId); }

void IslandSources::LeadTo(const std::string& itemId) {
    if (Show(Of(itemId)))
        return;
    if (auto place = PlaceUnderClouds(itemId))
        EventManager::dispatchEvent(EventType::MOVECAMERA, Grid::Stand(*place));
}
