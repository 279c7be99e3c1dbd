/*
 * Answers whether the player's island is open, ending or closed, and applies changes to its
 * stamina and shop counters. State() is the base of the other questions: it starts from the
 * record's own answer, lets a finished island without a time limit count as open while the player
 * is on it with work left, and then checks that a config row exists. The methods that change
 * something alter the record and save it before any hook or event, so listeners find the new
 * values already stored.
 */
#include "game/maps/island/IsolaDataCtl.h"

#include "engine/core/Scene.h"
#include "game/core/EventManager.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/maps/island/IslandFinds.h"
#include "game/maps/island/IslandRows.h"
#include "game/shop/goods/TiLiShop.h"

template class Saved<Rec<IsolaStateInfo>>;

static const bool s_model = Models::Add<IsolaDataCtl>();

IsolaDataCtl& IsolaDataCtl::Instance() {
    static IsolaDataCtl model;
    return model;
}

IsolaDataCtl::IsolaDataCtl() {
    // The callback keeps a bare this; that holds because the object is the static one in
    // Instance() and lives until the program ends.
    Stamina::comesBack.Add([this](int64_t until) {
        isolaStateInfo->RecoverTili(until);
        SaveIsolaStateInfo();
    });
}

int IsolaDataCtl::IslandId() const {
    auto island = Island();
    return island ? island->activityId : 0;
}

bool IsolaDataCtl::IsThere() { return Scene::Name().starts_with("LandActivity"); }

// The last gifts of the island that stays are for its book.
static bool HasMoreToDo(const LandActivityInfo& island) {
    if (island.gameTime)
        return false;
    const auto book = IslandFinds::GetTuJianList(island.activityId);
    // Either is enough: an open main task, or a gap in the book, such as 11 of 12 items met.
    return !island.mainTaskIds.empty() || IslandFinds::GetTuJianComplete(book) < int(book.size());
}

// Whoever is there may still fill it, and end the tasks, before saying goodbye.
static bool StillSeeks(const LandActivityInfo& island) { return IsolaDataCtl::IsThere() && HasMoreToDo(island); }

// One that only a newer game knows waits for it until time is up.
LandActivityState IsolaDataCtl::State() const {
    using enum LandActivityState;
    auto island = Island();
    auto state = island ? isolaStateInfo->StateOf(*island) : CLOSE;
    // Without an island the state is CLOSE, so neither this line nor the last one follows the null
    // pointer. END must become OPEN before the config check, or a reopened island would skip it.
    if (state == END && StillSeeks(*island))
        state = OPEN;
    return state == OPEN && !IslandRows::GetLandActivityConfig(island->activityId) ? NOOPEN : state;
}

bool IsolaDataCtl::IsolaIsOpen() const { return GoesOn() || State() == LandActivityState::END; }

// Island() can be followed here because OPEN and END both need an island.
bool IsolaDataCtl::Invites() const { return GoesOn() || (IsolaIsOpen() && isolaStateInfo->IsJoined(*Island())); }

bool IsolaDataCtl::IsLeaving() const {
    auto island = Island();
    bool gaveAll = island && !island->gameTime && isolaStateInfo->starLevel >= IsolaStateInfo::kLastLevel && !StillSeeks(*island);
    return gaveAll || State() == LandActivityState::END;
}

bool IsolaDataCtl::EndsAtHome() const {
    auto island = Island();
    return island && isolaStateInfo->starLevel >= IsolaStateInfo::kLastLevel && HasMoreToDo(*island);
}

void IsolaDataCtl::AddTiLiNum(int amount, Vec3 from) {
    constexpr int kLittle = 20;
    IsolaStateInfo& info = *isolaStateInfo;
    info.AddTili(amount);
    // Once set, the flag stays set: a balance of 20 after the change opens the shop, and later
    // gains don't close it.
    info.tiLiShopIsOpen |= info.tiLiNum <= kLittle;
    SaveIsolaStateInfo();
    if (amount < 0)
        Hooks::tiLiSpent(MapKind::Island, -amount);
    else
        Hooks::rewardFlies(ItemIds::islandSpark, from, amount);
    EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
}

int IsolaDataCtl::UpdateRecoverTiLi() {
    IsolaStateInfo& info = *isolaStateInfo;
    if (info.RecoverTili() > 0) {
        SaveIsolaStateInfo();
        EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
    }
    return info.NextTili();
}

void IsolaDataCtl::AddMaterialBuyTime(const std::string& key) {
    ++isolaStateInfo->materialShopBuyTimeDic[key];
    SaveIsolaStateInfo();
}

void IsolaDataCtl::FreshVideoTiLiTimes() {
    if (!IsolaIsOpen())
        return;
    TiLiShop::BeginDay(isolaStateInfo->GetBuyTiLiList());
    SaveIsolaStateInfo();
}
