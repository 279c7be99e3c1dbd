#include "game/maps/island/IslandSources.h"

#include <algorithm>
#include <functional>
#include <initializer_list>
#include <map>
#include <ranges>
#include <set>
#include <vector>

#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "game/board/FellingItem.h"
#include "game/board/ItemCreateFactory.h"
#include "game/board/ThreeAlike.h"
#include "game/core/BuildModel.h"
#include "game/core/EventManager.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/MoreRoom.h"
#include "game/land/PointAt.h"
#include "game/maps/island/IslandCells.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaItem.h"
#include "game/maps/island/IsolaMapData.h"
#include "game/maps/island/LandDNpcItem.h"
#include "game/ui/BoxContents.h"

using Ids = std::vector<std::string>;
using Wanted = ThreeAlike::Wanted;

// The finest first
static ThreeAlike LikesAmong(const ItemCreateFactory& board, const Ids& pieces, Wanted wanted) {
    return ThreeAlike(board.Map(), [&](const ItemInfo& item) {
        const auto piece = std::ranges::find(pieces, item.itemId);
        return piece == pieces.end() ? -1 : int(pieces.end() - piece);
    }, wanted);
}

static Object* OfThree(const ItemCreateFactory& board, const Ids& pieces, Wanted wanted) {
    return board.GetItemByLocal(LikesAmong(board, pieces, wanted).First());
}

// What waits on a tree, a rock or a bush to be taken
static Ids ReadyOn(const Object* item) {
    if (const auto bush = item->Get<IsolaItem>())
        return bush->Waiting();
    const auto felled = item->Get<FellingItem>();
    return felled && *felled->Work().state == FellingItem::Progress::Done ? *felled->Work().drops : Ids();
}

// The finest first
static Object* ThatHolds(const ItemCreateFactory& board, const Ids& wanted) {
    auto items = board.Where([](const MapTileInfo& tile, const ItemInfo&) { return !tile.limit; });
    std::erase_if(items, [](const Object* item) { return ReadyOn(item).empty(); });
    for (const std::string& id : wanted | std::views::reverse)
        if (auto found = std::ranges::find_if(items, [&](const Object* item) { return Holds(ReadyOn(item), id); }); found != items.end())
            return *found;
    return nullptr;
}

static Rec<BuildInfo> SiteOn(const ItemCreateFactory& board, const Object* item) {
    return board.Sites().GetBuildinfoByLocalPos(item->Get<BaseItem>()->Tile()->localPos);
}

// Somebody is at work there, and one waits.
static bool IsBusy(const ItemCreateFactory& board, const Object* item) {
    const auto felled = item->Get<FellingItem>();
    const auto site = SiteOn(board, item);
    return (felled && felled->Wait() > 1) || (site && site->state == BuildInfo::Running);
}

// All but those, unless none is left then
static std::vector<Object*> Without(const std::vector<Object*>& items, const std::function<bool(const Object* item)>& isWorse) {
    auto others = items;
    std::erase_if(others, isWorse);
    return others.empty() ? items : others;
}

// In the order in which they are listed. Of a kind first where one can begin, then where something else is ready, and last where somebody
// is at work.
static Object* AnyOf(const ItemCreateFactory& board, const Ids& ids, bool locked) {
    for (const std::string& id : ids) {
        const auto items = board.Where([&](const MapTileInfo& tile, const ItemInfo& info) { return info.itemId == id && bool(tile.limit) == locked; });
        const auto free = Without(items, [&](const Object* item) { return IsBusy(board, item); });
        if (Object* soonest = FellingItem::Soonest(Without(free, [](const Object* item) { return !ReadyOn(item).empty(); })))
            return soonest;
    }
    return nullptr;
}

// One in which that may be
static Object* ChestWith(const ItemCreateFactory& board, const std::function<bool(const std::string& id)>& fits) {
    const auto chests = board.Where([&](const MapTileInfo& tile, const ItemInfo& info) {
        return !tile.limit && info.kindType == ItemInfo::Chest && !StaysClosed(tile, board.Chests()) &&
               std::ranges::any_of(DropRows::DropAllItemType(info.dropId), fits);
    });
    return chests.empty() ? nullptr : chests.front();
}

// What waits for its builder comes before what is being built.
static Object* SiteOf(const ItemCreateFactory& board, const std::string& itemId) {
    auto sites = board.GetItemListById(itemId);
    std::erase_if(sites, [&](const Object* item) { return !SiteOn(board, item); });
    const auto first = std::ranges::min_element(sites, {}, [&](const Object* item) { return SiteOn(board, item)->state; });
    return first == sites.end() ? nullptr : *first;
}

namespace {
// A thing, and all that leads to one more of it
struct Wish {
    explicit Wish(const std::string& itemId);
    int PartUnderClouds() const;  // where it waits, or what gives it; or 0

    Ids chain;   // what merges into it, from the smallest on, and itself
    Ids pieces;  // without it
    Ids givers;  // trees, rocks and chests; or the thing itself, which lies there
};
}

Wish::Wish(const std::string& itemId) : pieces(ItemRows::GetComposeChain(itemId)) {
    pieces.erase(std::ranges::find(pieces, itemId), pieces.end());
    chain = pieces;
    chain.push_back(itemId);
    const Rec<ItemInfo> info = ItemRows::GetItemInfoById(itemId);
    givers = info && !info->dorpparent.empty() ? Split(info->dorpparent, ';') : Ids{itemId};
    std::erase_if(givers, [this](const std::string& id) { return Holds(pieces, id); });
}

int Wish::PartUnderClouds() const {
    Ids places{chain.back()};
    std::ranges::copy(givers, std::back_inserter(places));
    for (const std::string& id : places)
        if (const auto place = IslandCells::UnderClouds(id))
            return IslandCells::FirstOnTheWayTo(place->tileType);
    return 0;
}

// Over clouds that can be cleared, or say what they wait for; or what has to be mended before that land opens
static Object* SignOf(const ItemCreateFactory& board, int part) {
    if (auto sign = Scene::Find("Grid/yun" + ToText(part)))
        return sign;
    const auto repair = part ? IslandRows::GetFixOf(part) : nullptr;  // some of them open no land
    return repair ? board.GetItemByItemId(ToText(repair->itemId)) : nullptr;
}

static Object* First(std::initializer_list<std::function<Object*()>> finders) {
    for (const auto& find : finders)
        if (Object* thing = find())
            return thing;
    return nullptr;
}

// Trees come before chests, unless somebody is at work there, and what isn't within reach yet last.
static Object* GiverOf(const ItemCreateFactory& board, const Wish& wish) {
    Object* tree = AnyOf(board, wish.givers, false);
    return First({
        [&] { return tree && !IsBusy(board, tree) ? tree : nullptr; },
        [&] { return ChestWith(board, [&](const std::string& id) { return Holds(wish.chain, id); }); },
        [&] { return tree; },
        [&] { return AnyOf(board, wish.givers, true); },
    });
}

// One of three that nobody waits for. Who was led to all of them in vain gets more first, where a tree or a rock gives some at once.
static Object* MergeFor(const ItemCreateFactory& board, const Wish& wish) {
    const ThreeAlike likes = LikesAmong(board, wish.pieces, Wanted::Never);
    Object* source = !likes.WasInVain() ? nullptr : First({
        [&] { return ThatHolds(board, wish.chain); },
        [&] { return AnyOf(board, wish.givers, false); },
    });
    return PartOf<FellingItem>(source) && !IsBusy(board, source) ? source : board.GetItemByLocal(likes.First());
}

Object* IslandSources::Of(const std::string& itemId) {
    const auto board = ItemCreateFactory::Shown();
    if (!board)
        return nullptr;
    const Wish wish(itemId);
    return First({
        [&] { return SiteOf(*board, itemId); },
        [&] { return MergeFor(*board, wish); },
        [&] { return ThatHolds(*board, wish.chain); },
        [&] { return OfThree(*board, wish.pieces, Wanted::Last); },
        [&] { return GiverOf(*board, wish); },
        [&] { return SignOf(*board, wish.PartUnderClouds()); },
        [&] { return AnyOf(*board, wish.pieces, false); },
        [&] { return AnyOf(*board, wish.pieces, true); },
    });
}

bool IslandSources::Exist(const std::string& itemId) { return Of(itemId) || Wish(itemId).PartUnderClouds(); }

static Object* NextFor(const ItemCreateFactory& board, const std::string& itemId, std::set<int>& asked);

// What opens clouds. Where only what somebody waits for would do, their sign asks for it. Each is asked for once.
static Object* Opener(const ItemCreateFactory& board, int part, std::set<int>& asked) {
    const auto area = IslandRows::GetUnIsolaUnLockInfo(part);
    const auto repair = part && !area ? IslandRows::GetFixOf(part) : nullptr;
    if ((!area && !repair) || !asked.insert(part).second)
        return nullptr;
    if (area && IslandCells::ItemIsInOpenMap(area->needItem))
        return SignOf(board, part);
    const std::string needed = ToText(area ? area->needItem : repair->needId);
    if (Object* next = NextFor(board, needed, asked))
        return next;
    return OfThree(board, Wish(needed).pieces, Wanted::Last) ? SignOf(board, part) : nullptr;
}

static Object* NextFor(const ItemCreateFactory& board, const std::string& itemId, std::set<int>& asked) {
    const Wish wish(itemId);
    Object* next = First({
        [&] { return SiteOf(board, itemId); },
        [&] { return MergeFor(board, wish); },
        [&] { return ThatHolds(board, wish.chain); },
        [&] { return GiverOf(board, wish); },
    });
    return !next ? Opener(board, wish.PartUnderClouds(), asked) : IsBusy(board, next) ? nullptr : next;
}

Object* IslandSources::Next(const std::string& itemId) {
    const auto board = ItemCreateFactory::Shown();
    std::set<int> asked;
    return board ? NextFor(*board, itemId, asked) : nullptr;
}

// Coins don't. Who has reached the last level still finds things for the book that way.
static bool BringsStars(const std::string& itemId) {
    const Rec<ItemInfo> info = ItemRows::GetItemInfoById(itemId);
    return info && info->kindType != ItemInfo::Pickup && info->addExp > 0;
}

static Object* ThreeForStars(const ItemCreateFactory& board) {
    const ThreeAlike likes(board.Map(), [](const ItemInfo& item) { return BringsStars(item.composeId) ? 0 : -1; }, Wanted::Never);
    return board.GetItemByLocal(likes.First());
}

// Where bombs are stored there are none.
static bool GivesStars(const std::string& tree) {
    const auto steps = IsolaExcelData::isolaFelledList.All([id = ToInt(tree)](const auto& step) { return step.itemId == id; });
    return std::ranges::any_of(steps, [](const auto& step) { return std::ranges::any_of(DropRows::DropAllItemType(step->dropId), BringsStars); });
}

static Object* TreeForStars(const ItemCreateFactory& board) {
    std::map<std::string, bool> gives;  // what stands there many times is looked up once
    return FellingItem::Soonest(board.Where([&](const MapTileInfo& tile, const ItemInfo& item) {
        if (tile.limit || item.kindType != ItemInfo::Felling)
            return false;
        const auto [known, isNew] = gives.try_emplace(item.itemId);
        if (isNew)
            known->second = GivesStars(item.itemId);
        return known->second;
    }));
}

static Object* WaitingSite(const ItemCreateFactory& board) {
    const auto sites = board.Where([&](const MapTileInfo& tile, const ItemInfo&) {
        const auto site = board.Sites().GetBuildinfoByLocalPos(tile.localPos);
        return site && site->state == BuildInfo::Waiting;
    });
    return sites.empty() ? nullptr : sites.front();
}

static Object* CloudsToClear(const ItemCreateFactory& board) {
    for (const auto& [part, cells] : IsolaMapData::Of(IsolaDataCtl::Instance().IslandId()))
        if (const auto area = IslandRows::GetUnIsolaUnLockInfo(part); area && IslandCells::ItemIsInOpenMap(area->needItem))
            if (Object* sign = SignOf(board, part))
                return sign;
    return nullptr;
}

// What they give for it brings more than any merge. Traders often pay in coins.
static Object* WhoGetsAll(const ItemCreateFactory& board) {
    const auto people = board.Where([](const MapTileInfo& tile, const ItemInfo&) { return !tile.limit; });
    const auto found = std::ranges::find_if(people, [](const Object* item) {
        const auto person = item->Get<LandDNpcItem>();
        return person && item->Shown() && person->GetsAll();
    });
    return found == people.end() ? nullptr : *found;
}

Object* IslandSources::OfStars() {
    const auto board = ItemCreateFactory::Shown();
    return !board ? nullptr : First({
        [&] { return WhoGetsAll(*board); },
        [&] { return ThreeForStars(*board); },
        [&] { return ChestWith(*board, BringsStars); },
        [&] { return WaitingSite(*board); },
        [&] { return CloudsToClear(*board); },
        [&] { return TreeForStars(*board); },
    });
}

// Whether the player is led to it for a merge. Who asks again is led to the next one.
static bool ShowMerge(Object& thing) {
    const auto item = PartOf<BaseItem>(&thing);
    if (!item || item->Info()->kindType == ItemInfo::Chest || item->IsWanted())
        return false;
    const ThreeAlike likes = ThreeAlike::Like(*item);
    if (likes.First() != item->Tile()->localPos)
        return false;
    PointAt(likes);
    return true;
}

bool IslandSources::Show(Object* thing) {
    if (!thing)
        return false;
    EventManager::dispatchEvent(EventType::SHOWARROWGUIDEVENT);
    if (!ShowMerge(*thing) && !MoreRoom::IsMissedAt(thing))
        PointAt(*thing);
    return true;
}
