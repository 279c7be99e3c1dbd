/*
 * Finds where the player can get on with a goal, and leads there. A Way bundles functions: exists
 * and lead, and for some also cell, left and wasInVain. Those that point at the map search it anew
 * at each call, mostly through CellWhere, which ranks cells by waiting time and then by steps
 * left. Ways holds them in order of preference. Its First takes the first that exists, unless that
 * was in vain and a later one helps at once; Exist, Suffice, Goal, MustWait and Lead all build on
 * this choice.
 */
#include "game/life/tasks/Ways.h"

#include <algorithm>
#include <iterator>
#include <map>
#include <set>
#include <utility>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ThreeAlike.h"
#include "game/calendar/EventItems.h"
#include "game/core/BoxModel.h"
#include "game/core/BuildModel.h"
#include "game/core/CommonUtils.h"
#include "game/core/Deliveries.h"
#include "game/core/GameData.h"
#include "game/core/HiddenPlane.h"
#include "game/core/Hooks.h"
#include "game/core/ProgressRecords.h"
#include "game/core/Texts.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemInfo.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/KanFaInfo.h"
#include "game/core/rows/LandRows.h"
#include "game/core/rows/ProducerRows.h"
#include "game/land/FeiJIItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemInfoBar.h"
#include "game/land/KanFaItem.h"
#include "game/land/KanFaModel.h"
#include "game/land/MapOpen.h"
#include "game/land/MoreRoom.h"
#include "game/land/PointAt.h"
#include "game/land/SavedLand.h"
#include "game/land/SunItem.h"
#include "game/land/UnderClouds.h"
#include "game/life/people/Orders.h"
#include "game/life/producers/CastleModel.h"
#include "game/life/producers/Harvest.h"
#include "game/life/producers/LivesFarmsModel.h"
#include "game/life/producers/StatueModel.h"
#include "game/life/tasks/Journey.h"
#include "game/ui/BoxContents.h"
#include "game/ui/ButtonArrow.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Moment.h"
#include "game/ui/UITipsManager.h"

// About eleven and a half days. It is still a rank, not a refusal: such a cell is chosen when
// nothing better fits.
constexpr int kLater = 1'000'000;  // seconds

// Seconds until something gives, or can be used. What is worn out, was never built or finds no worker comes after all that only
// rests or is being worked.
static int WaitFor(const std::string& cell, const ItemInfo& item) {
    // A building site on the cell counts before the item's own kind. The added 1 keeps a job with
    // 0 seconds left behind what is ready, which gives 0.
    if (auto site = BuildModel::Instance().GetBuildinfoByLocalPos(cell))
        return 1 + site->Left();
    switch (item.kindType) {
        case ItemInfo::Felling:
        case ItemInfo::RichTree: {
            auto tree = KanFaModel::Instance().GetKanFaStateInfo(cell);
            // leftTime holds for the moment curTime: 60 seconds left, noted 45 seconds ago, gives
            // 1 + 60 - 45 = 16.
            if (tree && tree->state == KanFaStateInfo::Working)
                return 1 + tree->leftTime - int(Clock::Since(tree->curTime));
            const bool isDone = tree && tree->state == KanFaStateInfo::Done;
            // Done needs no worker, so it is ready even when all are busy. Anything else that
            // isn't being worked needs a free one.
            return isDone || GameData::Instance().playInfoCtl.GetFreeWorkNum() > 0 ? 0 : kLater;
        }
        case ItemInfo::Statue: {
            auto statue = StatueModel::Instance().GetStateInfoByType(item.itemId);
            if (statue && statue->state == StatueStateInfo::INCD)
                return 1 + StatueStateInfo::JobOf(statue).Left();
            // The comparison becomes a number: 1 for INREWARD, which ranks just behind a ready
            // statue, and 0 for the other states or none.
            return statue && statue->state == StatueStateInfo::INREWARD;  // its presents have to be taken first
        }
        case ItemInfo::Workshop: {
            auto factory = CastleModel::Instance().GetCastleStateInfo(cell);
            // A workshop without any state counts as built. This also guards the next line, which
            // reads factory only when it exists.
            const bool isBuilt = !factory || (factory->state != CastleStateInfo::NEEDJIANZAO && factory->state != CastleStateInfo::INJIANZAO);
            return isBuilt ? 0 : factory->state == CastleStateInfo::INJIANZAO ? 1 + CastleStateInfo::JobOf(factory).Left() : kLater;
        }
        default: return 0;
    }
}

// Of a tree or a rock, beside the one that is worked. Those that never go come after all others.
static int StepsLeft(const std::string& cell, const ItemInfo& item) {
    constexpr int kMany = 100;
    if (item.kindType != ItemInfo::Felling && item.kindType != ItemInfo::RichTree)
        return 0;
    auto tree = KanFaModel::Instance().GetKanFaStateInfo(cell);
    // The step being worked counts as begun: of 5 steps, with step at 2 and Working, 3 are begun
    // and 2 are left. A RichTree with the same numbers gives 102.
    const int begun = tree ? tree->step + (tree->state == KanFaStateInfo::Working) : 0;
    return int(ProducerRows::GetKanFaInfoByItemId(item.itemId).size()) - begun + (item.kindType == ItemInfo::RichTree ? kMany : 0);
}

// Seconds until a worker can go to a tree or a rock: what is full has to be emptied first.
static int WaitForWork(const std::string& cell, const ItemInfo& item) {
    auto tree = KanFaModel::Instance().GetKanFaStateInfo(cell);
    if (!tree || tree->state != KanFaStateInfo::Done)
        return WaitFor(cell, item);
    // A full one can be worked once it is emptied, so it gets 1, just behind an idle one with 0.
    // If it has no step left or no worker is free, it goes last.
    return GameData::Instance().playInfoCtl.GetFreeWorkNum() > 0 && StepsLeft(cell, item) > 0 ? 1 : kLater;
}

// What is ready comes first, then what is ready next; of equal ones what is used up soonest, so that trees and rocks that are begun
// get done.
template <class Fits, class Wait = decltype(&WaitFor)>
static std::string CellWhere(Fits fits, Wait wait = WaitFor) {
    return FirstCell([&](const MapTileInfo& tile, const ItemInfo& item) -> std::optional<CellRank> {
        // An empty rank takes the cell out of the search altogether, whereas a long wait merely
        // moves it back.
        if (!fits(item) || StaysClosed(tile, BoxModel::Instance()))
            return {};
        return CellRank(wait(tile.localPos, item), StepsLeft(tile.localPos, item));
    });
}

// Nothing covers what is pointed at before the player has seen it.
static void LookThere() { LookOn(3); }

static void LeadToButton(Object* button) {
    PointAtButton(button);
    LookThere();
}

static Object* ThingAt(const std::string& cell) {
    const auto board = ItemCreateManager::Instance();  // none on other maps
    return board ? board->GetItemByLocal(cell) : nullptr;
}

static bool LacksWorker(Object* thing) {
    const auto item = PartOf<BaseItem>(thing);
    return item && item->LacksWorker();
}

template <class Find>
static Way ToCell(Find find) {
    // find runs separately for each of the three, so the answer fits the map at the moment of the
    // call. An empty string means that there is no such cell.
    return {[=] { return !find().empty(); }, [=] { ShowCell(find()); }, find};
}

template <class Fits, class Wait = decltype(&WaitFor)>
static Way ToItem(Fits fits, Wait wait = WaitFor) {
    return ToCell([=] { return CellWhere(fits, wait); });
}

Way Way::Item(const std::string& itemId) {
    return ToItem([=](const ItemInfo& item) { return item.itemId == itemId; });
}

Way Way::Kind(int kindType) {
    return ToItem([=](const ItemInfo& item) { return item.kindType == kindType; });
}

Way Way::Felled(std::vector<std::string> items, bool onlyOne) {
    // With onlyOne the wait is 0 for all, so the steps left decide alone: a tree with 1 step left
    // that is still being worked comes before an idle one with 3.
    return ToItem([items = std::move(items)](const ItemInfo& item) { return Holds(items, item.itemId); },
                  [=](const std::string& cell, const ItemInfo& item) { return onlyOne ? 0 : WaitFor(cell, item); });
}

Way Way::Work(std::vector<int> kinds) {
    // WaitForWork instead of WaitFor, because a full tree is ready to be emptied but not to be
    // worked.
    return ToItem([kinds = std::move(kinds)](const ItemInfo& item) { return Holds(kinds, item.kindType); }, WaitForWork);
}

static bool IsToSpare(const ItemInfo& item) {
    const auto board = ItemCreateManager::Instance();  // none on other maps
    // Asks one thing with this itemId, not necessarily the one on the cell in question. Where
    // there is no board or no such thing, the item counts as spare.
    const auto thing = PartOf<BaseItem>(board ? board->GetItemByItemId(item.itemId) : nullptr);
    return !thing || thing->IsToSpare();
}

Way Way::Pickup(const std::string& itemType) {
    return ToItem([=](const ItemInfo& item) { return item.itemType == itemType && item.kindType == ItemInfo::Pickup && IsToSpare(item); });
}

static Way ToThree(std::function<bool(const ItemInfo& item)> fits) {
    // Builds a new ThreeAlike for each question, so the group is looked for on the map as it is
    // then.
    const auto likes = [fits = std::move(fits)] {
        return ThreeAlike(GlobalManager::mainMapCtl(), [&](const ItemInfo& item) { return fits(item) ? 0 : -1; });
    };
    // The fourth place, left, stays empty, so Suffice takes a merge as enough for any number.
    return {[=] { return likes().Exist(); }, [=] { PointAt(likes()); }, [=] { return likes().First(); }, nullptr,
            [=] { return likes().WasInVain(); }};
}

Way Way::Mergeable(const std::string& itemType) {
    // An empty itemType lets every kind through.
    return ToThree([=](const ItemInfo& item) { return itemType.empty() || item.itemType == itemType; });
}

Way Way::Three(const std::string& itemId) {
    return ToThree([=](const ItemInfo& item) { return item.itemId == itemId; });
}

Way Way::ThreeThat(std::function<bool(const ItemInfo& item)> fits) { return ToThree(std::move(fits)); }

Way Way::NewSite() {
    return ToThree([](const ItemInfo& item) {
        // Looks at what the merge would make: it counts if that exists and has a needTime above 0.
        Rec<ItemInfo> made = ItemRows::GetItemInfoById(item.composeId);
        return made && made->needTime > 0;
    });
}

static bool HaveCommon(const std::vector<std::string>& some, const std::vector<std::string>& others) {
    return std::ranges::any_of(some, [&](const std::string& id) { return Holds(others, id); });
}

// By chance, or because the next friend or statue wants them
static bool MayLeave(const std::string& itemId, const std::vector<std::string>& goods) {
    // A set, because several steps may share a dropId and its goods need to be looked up just
    // once.
    std::set<int> drops;
    for (const auto& step : ProducerRows::GetKanFaInfoByItemId(itemId))
        drops.insert(step->dropId);
    return std::ranges::any_of(drops, [&](int dropId) {
        return HaveCommon(goods, DropRows::DropAllItemType(dropId)) || HaveCommon(goods, DropRows::DropMaterials(dropId));
    });
}

// What lies there many times is looked up once.
template <class Ask>
static auto OncePerKind(Ask ask) {
    return [ask = std::move(ask), known = std::map<std::string, bool>()](const std::string& itemId) mutable {
        // try_emplace leaves a known answer alone and tells whether the entry is new, so ask runs
        // at the first sight of an id. The answers live as long as the returned function; both
        // users create it within a single search, so nothing outdated is carried into the next.
        auto [answer, isNew] = known.try_emplace(itemId);
        if (isNew)
            answer->second = ask(itemId);
        return answer->second;
    };
}

// A chest that offers this player some of them or may hold some, or an open one that has some left
static Way ToChestWith(std::vector<std::string> items) {
    return ToCell([items = std::move(items)] {
        auto offers = OncePerKind([&](const std::string& chest) { return HaveCommon(ContentsOf(chest), items); });
        return FirstCell([&](const MapTileInfo& tile, const ItemInfo&) -> std::optional<CellRank> {
            const Rec<BoxStateInfo> open = BoxModel::Instance().GetBoxStateInfo(tile.localPos);
            // An open chest is judged by what is left in its own dropList. An unopened one is
            // judged by its kind, and must not be closed to the player.
            const bool has = open ? HaveCommon(open->dropList, items) : offers(tile.itemId) && WhyClosed(tile.itemId).empty();
            return has ? std::optional(CellRank()) : std::nullopt;
        });
    });
}

// A tree or a rock that gives this player some of them. One may be full of what was wanted before.
static Way ToSource(std::vector<std::string> items, int kindType) {
    return ToCell([=, items = std::move(items)] {
        std::vector<std::string> goods;
        // Items without a row or of no use to the player are dropped first. If none remain, no
        // source fits and the Way doesn't exist.
        std::ranges::copy_if(items, std::back_inserter(goods), [](const std::string& id) {
            Rec<ItemInfo> item = ItemRows::GetItemInfoById(id);
            return item && CommonUtils::IsOfUse(*item);
        });
        auto mayLeave = OncePerKind([&](const std::string& source) { return MayLeave(source, goods); });
        const auto mayGive = [&](const ItemInfo& item) { return item.kindType == kindType && mayLeave(item.itemId); };
        return CellWhere(mayGive, [&](const std::string& cell, const ItemInfo& item) {
            auto tree = KanFaModel::Instance().GetKanFaStateInfo(cell);
            // If its dropList already holds something wanted, a full tree is as good as ready.
            // Otherwise its goods are merely in the way, and WaitForWork puts it behind idle ones.
            return tree && HaveCommon(tree->dropList, goods) ? WaitFor(cell, item) : WaitForWork(cell, item);
        });
    });
}

// On a full land merges help more than a plane that can't be unloaded.
static Way ToPlaneWith(const std::string& itemId) {
    Way way = Way::Aboard([=](const ItemInfo& item) { return item.itemId == itemId; });
    // The old function is moved into the new one before it is replaced. Only exists becomes
    // stricter; lead stays that of Aboard.
    way.exists = [brings = std::move(way.exists)] { return brings() && GlobalManager::mainMapCtl().hasIdleTile(); };
    return way;
}

std::vector<Way> Way::ToMore(const std::vector<std::string>& family) {
    std::vector<Way> ways;
    // Runs from the last member to the first; testing before the decrement keeps the unsigned i
    // from wrapping at 0. For {a, b, c} the order is: site of c; site, three and plane of b; site,
    // three and plane of a; then the chests and sources.
    for (size_t i = family.size(); i-- > 0;) {
        ways.push_back(SiteOf({family[i]}));
        if (i + 1 < family.size())
            ways.insert(ways.end(), {Three(family[i]), ToPlaneWith(family[i])});
    }
    ways.insert(ways.end(), {ToChestWith(family), ToSource(family, ItemInfo::Felling), ToSource(family, ItemInfo::RichTree)});
    return ways;
}

Way Way::Aboard(std::function<bool(const ItemInfo& item)> fits) {
    const auto brings = [=](const Rec<FeiJiInfo>& plane) {
        // A plane counts if at least one item aboard fits and isn't closed to the player. Hidden
        // planes are left out, and ids without a row are passed over.
        return !HiddenPlane::IsIt(*plane) && std::ranges::any_of(plane->itemList, [&](const std::string& id) {
            Rec<ItemInfo> item = ItemRows::GetItemInfoById(id);
            return item && fits(*item) && WhyClosed(id).empty();
        });
    };
    return {[=] { return std::ranges::any_of(Deliveries::Main().List(), brings); }, [=] {
                for (FeiJIItem* plane : Scene::FindAll<FeiJIItem>())
                    if (plane->Info() && brings(plane->Info())) {
                        // Asked only after a fitting plane is found, so that the player isn't sent
                        // to make room for nothing.
                        if (!GlobalManager::mainMapCtl().hasIdleTile())
                            return MoreRoom::Ask();
                        EventItems::ShowPlace(plane->Home());
                        plane->ShowJianTou();
                        return LookThere();
                    }
            }};
}

// Hardly a tree holds one: they lie on new land. Until that can be cleared, trees bring the level for it.
std::vector<Way> Way::ToChests(const std::vector<std::string>& chests) {
    const auto counts = [=](const ItemInfo& item) { return chests.empty() ? item.kindType == ItemInfo::Chest : Holds(chests, item.itemId); };
    // Leads to the same place as NextLand but exists under a narrower condition. So new land comes
    // before the trees when it can be cleared, and after them as the last resort when it can't.
    const Way newLand{MapOpen::AnyToClear, NextLand().lead};
    return {ToItem(counts), Aboard(counts), Shop(), newLand, Kind(ItemInfo::Felling), Kind(ItemInfo::RichTree), NextLand()};
}

Way Way::RedWorker() {
    return ToCell([]() -> std::string {
        auto workers = GameData::Instance().playInfo->redWorkList;
        // Works on a copy, so the player's own list keeps its workers. What remains has isCanUse
        // at 0 and isn't working; of these the least leftTime wins.
        std::erase_if(workers, [](const auto& worker) { return worker->isCanUse != 0 || worker->inworking; });
        auto first = std::ranges::min_element(workers, {}, &RedWorkerInfo::leftTime);
        return first == workers.end() ? "" : (*first)->localPos;
    });
}

Way Way::Statue() {
    return ToItem([](const ItemInfo& item) {
        return item.kindType == ItemInfo::Statue && StatueModel::Instance().StatueHasComplete(item.itemId);
    });
}

// Those that wait for a builder come first, then what is built next.
template <class Fits>
static Way ToSite(Fits fits) {
    return ToCell([=]() -> std::string {
        std::vector<Rec<BuildInfo>> sites = BuildModel::Instance().m_buildList;
        std::erase_if(sites, [&](const auto& site) { return !fits(*site); });
        // Any site that isn't Running gives 0. A running one gives at least 1 as long as Left
        // isn't negative, so it comes after them even in its last second.
        auto first = std::ranges::min_element(sites, {}, [](const auto& site) { return site->state == BuildInfo::Running ? 1 + site->Left() : 0; });
        return first == sites.end() ? "" : (*first)->localPos;
    });
}

Way Way::SiteOf(std::vector<std::string> items) {
    Way way = ToSite([items = std::move(items)](const BuildInfo& site) { return site.state != BuildInfo::Running && Holds(items, site.itemId); });
    // Takes its own copy of cell, because way itself leaves the function. A site is in vain once
    // it has been shown or while it lacks a worker; First may then look further.
    way.wasInVain = [cell = way.cell] {
        Object* site = ThingAt(cell());
        return ThreeAlike::WasShown(site) || LacksWorker(site);
    };
    return way;
}

Way Way::BuiltNow(const std::string& itemId) {
    return ToSite([=](const BuildInfo& site) { return site.itemId == itemId; });
}

Way Way::Site() {
    return ToSite([](const BuildInfo&) { return true; });
}

// A house that has all that it needs for it
static bool AwaitsBuilder(const std::string& cell, const ItemInfo& item) {
    if (item.kindType == ItemInfo::Statue) {
        auto statue = StatueModel::Instance().GetStateInfoByType(item.itemId);
        return statue && statue->state == StatueStateInfo::WAITCREATE;
    }
    if (item.kindType == ItemInfo::Workshop) {
        auto factory = CastleModel::Instance().GetCastleStateInfo(cell);
        return factory && factory->state == CastleStateInfo::NEEDJIANZAO;
    }
    // Everything that is neither a statue nor a workshop is looked up among the farms by itemId,
    // not by cell.
    return std::ranges::any_of(LivesFarmsModel::Instance().liveFarmsStateList, [&](const auto& farm) {
        return farm->itemId == item.itemId && farm->state == LivesFarmsStateInfo::Assembled;
    });
}

Way Way::Unbuilt() {
    return ToCell([]() -> std::string {
        // Sites that haven't begun come before houses. The open tiles are searched after that, and
        // the first match ends the search.
        for (const auto& site : BuildModel::Instance().m_buildList)
            if (site->state != BuildInfo::Running)
                return site->localPos;
        for (const auto& [cell, tile] : GlobalManager::mainMapCtl().m_openDic)
            if (Rec<ItemInfo> item = ItemOn(*tile); item && AwaitsBuilder(cell, *item))
                return cell;
        return "";
    });
}

Way Way::Customer() {
    return ToCell([]() -> std::string {
        auto& orders = GameData::Instance().orderInfoList;
        // This sorts the game's own list, not a copy. Being stable, it keeps orders of equal state
        // in their sequence.
        std::ranges::stable_sort(orders, {}, &OrderInfo::state);
        // The first order whose roleId is found on the map wins; customers who aren't there are
        // passed over.
        for (const auto& order : orders)
            if (std::string cell = CellWhere([&](const ItemInfo& item) { return item.itemId == order->roleId; }); !cell.empty())
                return cell;
        return "";
    });
}

Way Way::Harvest(std::vector<std::string> goods) {
    // The leading colons are needed: within Way, the plain name means this function and not the
    // class.
    const ::Harvest harvest(std::move(goods));
    // Gives left as well, so Suffice can compare what remains with the number of times asked for.
    return {[=] { return harvest.Exists(); }, [=] { harvest.Lead(); }, [=] { return harvest.Cell(); },
            [=] { return harvest.Left(); }};
}

Way Way::NextLand() {
    return {[] { return !LandRows::AllMapIsOpen(); }, UnderClouds::LeadToNext};
}

Way Way::Sun() {
    constexpr int kFirstLevel = 6, kTheyComeSoon = 94502;
    return {[] { return GameData::Instance().playInfo->playerLevel >= kFirstLevel; }, [] {
                const auto suns = Scene::FindAll<SunItem>();
                const auto sun = std::ranges::find_if(suns, [](const SunItem* one) { return !one->LacksRoom(); });
                // Three outcomes: a sun that has room is shown; with no suns at all a tip appears;
                // if there are suns but each lacks room, more room is asked for.
                if (sun != suns.end())
                    EventItems::ShowPlace((*sun)->Owner().Position());
                else
                    suns.empty() ? Hooks::showTip(kTheyComeSoon) : MoreRoom::Ask();
            }};
}

// Buttons

Way Way::Story() {
    auto first = [] {
        auto bar = Scene::Find("PrefabmainPanel/tasks");
        // A missing or empty bar gives null, which makes exists false.
        return bar && bar->ChildCount() > 0 ? bar->ChildAt(0) : nullptr;
    };
    return {[=] { return bool(first()); }, [=] { LeadToButton(first()); }};
}

Way Way::Button(const std::string& path) {
    // The button is looked up when the player is led, so a Way can be made before the panel is
    // there.
    return {[] { return true; }, [=] { LeadToButton(Scene::Find("PrefabmainPanel/" + path).Get()); }};
}

// The function alone isn't enough: its screen must be there.
static Way ToFunction(const std::string& path, int function, const std::string& screen) {
    Way way = Way::Button(path);
    way.exists = [=] {
        // A function of 0 stands for no condition on the player, so the screen alone decides.
        return Layouts::Exists(screen) && (function == 0 || GameData::Instance().playInfo->FunIsOpen(function));
    };
    return way;
}

Way Way::Shop() { return ToFunction("gongnengList2/shangdian", PlayInfo::Shop, "DialogShop"); }
Way Way::Orders() {
    Way way = Way::Button("gongnengList2/dingdan");
    way.exists = ::Orders::HaveBegun;
    return way;
}
static void ShowZooGift() {
    const ItemCreateFactory& zoo = *ItemCreateFactory::Shown();
    ItemCreateFactory::Items things = zoo.GetItemListById(ItemIds::zooGift);
    // The bushes are added after the gifts, so a gift is at the front if there is one.
    std::ranges::copy(zoo.GetItemListById(ItemIds::giftBush), std::back_inserter(things));
    const auto ready = std::ranges::find(things, Texts::tapToCollect, [](const Object* thing) { return thing->Get<BaseItem>()->TapHint(); });
    // Without anything ready to collect, the first thing is pointed at; with no things at all,
    // nothing happens.
    if (!things.empty())
        PointAt(ready == things.end() ? *things.front() : **ready);
}

static Way ToZoo(std::function<void()> then) {
    constexpr int kOpens = 9;  // the player's level
    return {[] { return Layouts::SceneExists("ZoomScene") && GameData::Instance().playInfo->playerLevel >= kOpens; }, [=] {
                constexpr int kZoosCard = 1;  // at which the page points
                Journey::LeadAfter(kZoosCard, [] { return Scene::Name() == "ZoomScene"; }, then);
            }};
}

Way Way::Zoo() { return ToZoo([] {}); }
Way Way::ZooGifts() { return ToZoo(ShowZooGift); }

Way Way::Town() {
    return {[] { return true; }, [] {
                constexpr int kTownsCard = 3;
                DialogManager::Call("OpenJumpPanel", kTownsCard);
            }};
}

Way Way::LuckyCards() { return ToFunction("tilibox", PlayInfo::TiLiShop, "GuaGuaCaiDialog"); }

Way Way::Dialog(const std::string& layout) {
    return {[] { return true; }, [=] { DialogManager::Open(layout); }};
}

Way Way::Page(FollowType type) {
    return {[] { return true; }, [=] { DialogManager::Call("FollowPanel", int(type)); }};
}

Way Way::Setting(int part) {
    return {[] { return true; }, [=] { DialogManager::Call("OpenSettingDlg", part); }};
}

static Object* ThingOf(const Way& way) { return way.cell ? ThingAt(way.cell()) : nullptr; }

static bool WasInVain(const Way& way) { return way.wasInVain && way.wasInVain(); }

// One gets on there at once: somebody can begin, or no work is needed. A single piece only waits for others of its kind.
static bool HelpsNow(const Way& way) {
    Object* thing = ThingOf(way);
    // A tree or a rock decides this alone, and the checks below don't apply to it.
    if (const auto tree = PartOf<KanFaItem>(thing))
        return tree->GivesNow();
    const auto item = PartOf<BaseItem>(thing);
    // Pages and empty cells have no item and count as help. An item must not lack a worker, and
    // either its Way can tell whether it was in vain, as merges and sites can, or it awaits a tap.
    // Here wasInVain is tested for being set, not called.
    return !item || (!item->LacksWorker() && (way.wasInVain || item->AwaitsTap()));
}

static bool Exists(const Way& way) { return way.exists(); }

const Way* Ways::First() const {
    const auto first = std::ranges::find_if(m_ways, Exists);
    if (first == m_ways.end())
        return nullptr;
    // The last in the list has no alternative, so it stays even if it was in vain.
    if (first + 1 == m_ways.end() || !WasInVain(*first))
        return &*first;
    const bool waits = LacksWorker(ThingOf(*first));  // clouds and pages don't help meanwhile
    const auto next = std::find_if(first + 1, m_ways.end(), [=](const Way& way) {
        // While a worker is lacking, ways without a cell are skipped. The candidate must exist,
        // must not have been in vain itself and must help at once.
        return (way.cell || !waits) && way.exists() && !WasInVain(way) && HelpsNow(way);
    });
    // If nothing later helps, the first is shown again. The pointer leads into m_ways and holds as
    // long as that list isn't changed.
    return next == m_ways.end() ? &*first : &*next;
}

bool Ways::Exist() const { return First(); }

bool Ways::Suffice(int times) const {
    const Way* way = First();
    // A way without left sets no limit and counts as enough; one with left 2 suffices for 2 times
    // but not for 3.
    return way && (!way->left || way->left() >= times);
}

std::string Ways::Goal() const {
    const Way* way = First();
    return way && way->cell ? way->cell() : "";
}

bool Ways::MustWait() const { return ::MustWait(ThingAt(Goal())); }

bool Ways::Lead() const {
    constexpr int kNothingYet = 94501;
    const Way* way = First();
    if (!way) {
        UITipsManager::ShowUiTips(Texts::Of(kNothingYet), Tone::No);
        return false;
    }
    ItemInfoBar::Tell(nullptr);
    // True when First passed over an earlier way that exists and chose one with no thing on the
    // map. For a merge followed by the shop, that is when the merge was in vain; if there is no
    // merge at all, the shop is itself the first and nothing begins anew.
    if (way != &m_ways.front() && !ThingOf(*way) && &*std::ranges::find_if(m_ways, Exists) != way)
        ThreeAlike::BeginAnew();  // a page or the clouds come in place of a merge
    way->lead();
    return true;
}
