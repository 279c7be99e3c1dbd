/*
 * Ties the general item factory to one island: its saved state, its stamina, its stars and its own
 * book of finds. Small adapters hand the state's lists to shared board code, and the cost of work
 * is checked with HasStamina and taken with SpendStamina. Arrives is where a new item takes
 * effect: depending on its tile and how it came, it is noted as met, earns stars, is passed to
 * CreateBallnoon or is told to give what it holds.
 */
#include "game/maps/island/IsolaItemCreateCtl.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemFamily.h"
#include "game/board/VideoPause.h"
#include "game/core/EventManager.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemRows.h"
#include "game/maps/island/IslandFinds.h"
#include "game/maps/island/IslandPeople.h"
#include "game/maps/island/IslandRows.h"
#include "game/maps/island/IslandStars.h"
#include "game/maps/island/IsolaDataCtl.h"
#include "game/maps/island/IsolaItem.h"
#include "game/maps/island/IsolaMove.h"
#include "game/maps/island/LandDmapCtl.h"
#include "game/maps/island/OwnItems.h"
#include "game/net/Platfrom.h"
#include "game/ui/Rewards.h"

COMPONENT(IsolaItemCreateCtl, ItemCreateFactory);

static IsolaDataCtl& Data() { return IsolaDataCtl::Instance(); }

namespace {
class IslandSites : public BuildSites {
public:
    // Asked of the state at each call and not kept, so the one static object serves whichever
    // state is current.
    std::vector<Rec<BuildInfo>>& List() override { return Data().isolaStateInfo->buildList; }
    void Save() override { Data().SaveIsolaStateInfo(); }
};
class IslandChests : public OpenChests {
public:
    std::vector<Rec<BoxStateInfo>>& List() override { return Data().isolaStateInfo->boxList; }
    void Save() override { Data().SaveIsolaStateInfo(); }
};
class IslandVideos : public VideoPause {
public:
    bool IsOver() const override { return Data().isolaStateInfo->IsCanPlayBuildVideo(); }
    void Begin() override {
        Data().isolaStateInfo->cdStartTime = Clock::Now();
        Data().isolaStateInfo->playCdTime = Platfrom::Instance().GetActivityBuildVideoTime();
        Data().SaveIsolaStateInfo();
    }
};
}

GameMapInfoManager& IsolaItemCreateCtl::Map() const { return GlobalManager::isolaMapCtl(); }

BuildSites& IsolaItemCreateCtl::Sites() const {
    static IslandSites sites;
    return sites;
}

OpenChests& IsolaItemCreateCtl::Chests() const {
    static IslandChests chests;
    return chests;
}

VideoPause& IsolaItemCreateCtl::Videos() {
    static IslandVideos pause;
    return pause;
}

void IsolaItemCreateCtl::AddOrdinary(Object& item) const { item.Add<IsolaItem>(); }

BaseMoveCtl& IsolaItemCreateCtl::AddMove(Object& item) const { return item.Add<IsolaMove>(); }

// Who is short of stamina is shown where to get more. What has grown while the game rested counts before the counter tells.
bool IsolaItemCreateCtl::HasStamina(int amount) {
    Data().UpdateRecoverTiLi();
    // Only asks, and takes nothing: with 5 left, a cost of 5 passes, while a cost of 6 opens the
    // shop and returns false.
    if (Data().isolaStateInfo->tiLiNum >= amount)
        return true;
    EventManager::dispatchEvent(EventType::OPENTILISHOP);
    return false;
}

// Doesn't look whether there is enough, so HasStamina has to be asked first.
void IsolaItemCreateCtl::SpendStamina(int amount, Vec3 from) { Data().AddTiLiNum(-amount, from); }

// A chain, as the island's own book has it
ItemFamily IsolaItemCreateCtl::FamilyOf(const std::string& itemId) const {
    ItemFamily family;
    auto page = IslandFinds::GetTuJianInfo(itemId);
    if (!page)
        return ItemCreateFactory::FamilyOf(itemId);
    // The chain keeps the order of the book's list and takes only rows of the page's own type. An
    // item without a page has already gone to the general factory.
    for (const auto& row : IslandFinds::GetTuJianList(page->activityId))
        if (row->type == page->type)
            family.first.push_back(row->itemId);
    return family;
}

bool IsolaItemCreateCtl::HasMet(const std::string& itemId) const { return IslandFinds::GetHasReward(ToInt(itemId)) != 0; }

// With the last level there are no more stars to earn.
std::pair<std::string, int> IsolaItemCreateCtl::Earned(const ItemInfo& info) const {
    bool over = info.kindType == ItemInfo::Pickup || Data().isolaStateInfo->starLevel >= IsolaStateInfo::kLastLevel;
    // A negative addExp counts as none: -3 gives 0 stars, while 4 gives 4 below the last level and
    // 0 once it is reached.
    return {star, over ? 0 : std::max(0, info.addExp)};
}

static void GiveStars(int stars, Vec3 from) {
    if (stars < 1)
        return;
    IslandStars::AddStarNum(stars);
    Hooks::rewardFlies(IsolaItemCreateCtl::star, from, stars);
}

void IsolaItemCreateCtl::Pay(const ItemInfo& info, Vec3 from) {
    Rewards::Earn(ItemIds::kCoins, info.addCoin, from);
    GiveStars(Earned(info).second, from);
}

bool IsolaItemCreateCtl::ShowWay(const BaseItem& locked) {
    auto land = Scene::Find<LandDmapCtl>();
    return land && land->LandFindPaths(locked);
}

// Stars don't bring more of themselves.
static bool IsGiftOfStars(const std::string& itemId) {
    // Both reward lists of each star level of the current island are searched. Without this, a
    // reward that drops would itself bring stars towards the next reward.
    return std::ranges::any_of(IslandRows::GetLandStarLevelList(Data().IslandId()), [&](const auto& row) {
        return Holds(row->rewardList1, itemId) || Holds(row->rewardList2, itemId);
    });
}

// What is free on open land has been met, and what comes out of something earns stars as what is merged does.
void IsolaItemCreateCtl::Arrives(const ItemInfo& info, Object* item, Came way) {
    // Made and Built are in both sets, Begun only in the first and Dropped only in the second. So
    // a dropped item may give what it holds but never reaches CreateBallnoon, while one just begun
    // reaches it but isn't yet told to give anything.
    constexpr Some<Came> kMade{Came::Made, Came::Begun, Came::Built}, kGives{Came::Made, Came::Built, Came::Dropped};
    const MapTileInfo& tile = *item->Get<BaseItem>()->Tile();
    if (Sites().MayGive(tile))
        IslandFinds::AddItemActivity(ToInt(info.itemId), item->Position());
    if (way == Came::Dropped && !IsGiftOfStars(info.itemId))
        GiveStars(Earned(info).second, item->Position());
    if (kMade.Has(way))
        CreateBallnoon(info, item->Position(), way == Came::Built);
    // Reaches IsolaItem::CreateOtherDrop by the name listed in its COMPONENT line, so the two have
    // to be changed together.
    if (kGives.Has(way))
        item->Send("CreateOtherDrop");
}

// Only on wide islands somebody asks for fruit; elsewhere eggs lie there. What waits until somebody has gone comes as what it
// turns into then.
std::string IsolaItemCreateCtl::DropsAs(const ItemInfo& info) const {
    auto island = Data().Island();
    // This case comes before the exchange below and wins over it: if FirstOf gives 500, the item
    // becomes "501", whoever has gone. With no current island it is skipped.
    if (info.itemType == "2009" && island && island->typindex != LandActivityInfo::Wide)
        return ToText(OwnItems::FirstOf(island->activityId) + 1);
    auto change = IslandPeople::HasGone(info.itemType, *this) ? ItemRows::GetChangeInfo(info.itemId) : nullptr;
    return change ? change->nItemId : info.itemId;
}
