/*
 * Finds the next source of energy and points the player at it. Lead goes through the sources in a
 * fixed order and stops at the first that yields something; most helpers only look and return an
 * object or null. Whether the land has a free cell is asked once, and decides which sources are
 * tried at all. Two tables outlive the calls: the things already shown for a trade, and the energy
 * that each tree gives for its stamina.
 */
#include "game/land/NextMagic.h"

#include <algorithm>
#include <tuple>
#include <unordered_map>

#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ThreeAlike.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ProducerRows.h"
#include "game/core/rows/TaskRows.h"
#include "game/land/DailyItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/land/MoreRoom.h"
#include "game/land/Pickups.h"
#include "game/land/PointAt.h"

static ItemCreateManager& Land() { return *ItemCreateManager::Instance(); }

// A meal may lie behind a neighbour's clock.
static Object* MealOrChest(int missing) {
    const auto meals = Land().Where([](const MapTileInfo& tile, const ItemInfo& info) {
        return !tile.limit && TaskRows::GetOrderInfoByItemId(info.itemId);
    });
    // The chest is asked for a tenth of what is missing, but for no less than 1: 250 gives 25, and
    // 5 or the default 0 gives 1.
    if (meals.empty())
        return ChestWith(ItemIds::energy, std::max(1.f, float(missing) / 10));
    // A meal within reach is preferred; if there is none, the first one found is still shown.
    const auto open = std::ranges::find_if(meals, [](const Object* meal) { return meal->Get<BaseItem>()->IsWithinReach(); });
    return open == meals.end() ? meals.front() : *open;
}

static bool AnyOrderIsReady() {
    return std::ranges::any_of(GameData::Instance().orderInfoList, [](const auto& order) {
        return order->state == OrderInfo::complete || order->state == OrderInfo::materialEnough;
    });
}

static bool IsOrb(const std::string& id) {
    const Rec<ItemInfo> item = ItemRows::GetItemInfoById(id);
    return item && item->itemType == FamilyIds::orbs;
}

// Whoever keeps it for its looks is shown it once.
static Object* TradedForOrb() {
    static std::vector<Ref<const Object>> s_shown;
    const auto things = Land().Where([](const MapTileInfo& tile, const ItemInfo&) { return !tile.limit; });
    const auto thing = std::ranges::find_if(things, [](const Object* thing) {
        const auto daily = thing->Get<DailyItem>();
        return daily && daily->CanBeTraded() && IsOrb(SpentItem::GivesWay(daily->Info()->itemId)) &&
               !Holds(s_shown, Ref<const Object>(thing));
    });
    if (thing == things.end())
        return nullptr;
    // It is noted when it is returned, not when it is traded, so a second call passes over it.
    // Call this only when the result will be shown.
    s_shown.emplace_back(*thing);
    return *thing;
}

// For each point of stamina. What stands there many times is looked up once.
static float MagicOf(const std::string& tree) {
    static std::unordered_map<std::string, float> s_known;
    // The entry is made with 0 and filled in at the end, so a later call for the same id returns
    // the stored number without reading the rows.
    const auto [known, isNew] = s_known.try_emplace(tree);
    if (!isNew)
        return known->second;
    float magic = 0, stamina = 0;
    for (const auto& step : ProducerRows::GetKanFaInfoByItemId(tree)) {
        magic += WorthOfDrops(step->dropId, ItemIds::energy);
        stamina += float(step->needTiLi);
    }
    // Two steps worth 3 and 5 energy at 2 stamina each give 8 / 4 = 2. The lower bound of 1 avoids
    // a division by zero where no step costs stamina.
    return known->second = magic / std::max(1.f, stamina);
}

static Object* TreeOrRock() {
    auto trees = Land().Where([](const MapTileInfo& tile, const ItemInfo& info) {
        return !tile.limit && (info.kindType == ItemInfo::Felling || info.kindType == ItemInfo::RichTree);
    });
    std::erase_if(trees, [](Object* tree) {
        const auto item = PartOf<KanFaItem>(tree);
        return !item || !item->GivesNow() || MagicOf(item->Info()->itemId) == 0;
    });
    // The tuples are compared from left to right: the lowest Wait() wins, then a begun one,
    // because false sorts before true, then the highest yield, because it is negated. With equal
    // waits a begun tree that yields 1 beats an untouched one that yields 3.
    const auto best = std::ranges::min_element(trees, {}, [](Object* tree) {
        const auto& item = *PartOf<KanFaItem>(tree);
        return std::tuple(item.Wait(), *item.Work().step == 0, -MagicOf(item.Info()->itemId));
    });
    return best == trees.end() ? nullptr : *best;
}

// Experienced players have a button for them. Others meet their friends on the land.
static void ShowOrders() {
    constexpr int kExperienced = 11;
    const bool isExperienced = GameData::Instance().playInfo->playerLevel >= kExperienced;
    // Below the level the message isn't sent at all. From the level on, a message that nobody
    // answers also ends in ShowFriend.
    if (!isExperienced || !Scene::Find("PrefabmainPanel")->SendNearest("ShowJianTou"))
        Land().ShowFriend();
}

bool NextMagic::LeadToLargestOrb() {
    auto orbs = Land().Where([](const MapTileInfo& tile, const ItemInfo& info) { return !tile.limit && info.itemType == FamilyIds::orbs; });
    std::erase_if(orbs, [](const Object* orb) { return !orb->Get<BaseItem>()->IsToSpare(); });
    // Ids are compared as numbers; as text "9" would come after "10".
    const auto largest = std::ranges::max_element(orbs, {}, [](const Object* orb) { return ToInt(orb->Get<BaseItem>()->Info()->itemId); });
    if (largest == orbs.end())
        return false;
    PointAt(**largest);
    return true;
}

// The smallest of which three lie there
static ThreeAlike OrbsToMerge() {
    const auto smallestFirst = [](const ItemInfo& item) { return item.itemType == FamilyIds::orbs ? ToInt(item.itemId) : -1; };
    return ThreeAlike(Land().Map(), smallestFirst, ThreeAlike::Wanted::Never);
}

bool NextMagic::AnyOrbsMerge() { return OrbsToMerge().Exist(); }

bool NextMagic::LeadToOrbs() {
    const ThreeAlike orbs = OrbsToMerge();
    // When pointing at the merge has been in vain, a single orb that can be spared is shown
    // instead.
    if (!orbs.Exist() || orbs.WasInVain())
        return LeadToLargestOrb();
    PointAt(orbs);
    return true;
}

void NextMagic::Lead(int missing) {
    const bool hasRoom = Land().Map().hasIdleTile();
    // On a full land the meals, and further down the orders and the trees, are skipped without a
    // search.
    if (Object* full = hasRoom ? MealOrChest(missing) : nullptr)
        PointAt(*full);
    else if (hasRoom && AnyOrderIsReady())
        ShowOrders();
    else if (LeadToOrbs())
        return;
    else if (Object* spent = TradedForOrb())
        PointAt(*spent);
    else if (Object* tree = hasRoom ? TreeOrRock() : nullptr)
        PointAt(*tree);
    else
        hasRoom ? ShowOrders() : MoreRoom::Ask();
}
