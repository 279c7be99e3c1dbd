// Energy, coins, gems and drinks: what a tap takes up at once.

#include "game/land/Pickups.h"

#include <set>

#include "engine/assets/Layouts.h"
#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseItem.h"
#include "game/board/CollectUI.h"
#include "game/board/ItemPanel.h"
#include "game/core/BoxModel.h"
#include "game/core/BuildModel.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/OpenWuxianTili.h"
#include "game/net/AdManager.h"
#include "game/ui/BoxContents.h"
#include "game/ui/CollectGoldTips.h"
#include "game/ui/Rewards.h"

using Drops = DropRows::Drops;

// The test is "greater than", so level 6 is the first at which a player can be asked.
constexpr int kAsksAbove = 5;  // the player's level

// Shows and pays out the drops one by one. The item goes last, because the payment still reads its
// position.
static void Collect(BaseItem& item, const Drops& drops) {
    for (const auto& [id, count] : drops) {
        item.ShowAddNum(id, count);
        Rewards::Earn(ToInt(id), count, item.Owner().Position());
    }
    item.PlayEffect("ItemBursts");
    item.Owner().Send("DestroyItem");
    Sounds::Play("get_currency");
}

// The first orb that a new player takes up
static void CountFirst(const std::string& itemId) {
    // Moving guidId from 1 to 2 makes this happen once: the next orb fails the test above. The
    // step is stored as well, so that it outlasts the session.
    auto& game = GameData::Instance();
    if (itemId != ItemIds::smallestOrb || game.guidId != 1)
        return;
    game.guidId = 2;
    Store::SetInt("GuideId", 2);
    AdManager::GameBuryingPoint("907");
    AdManager::Report("guide_finish_node", {{"guide_step4", "4"}});
}

// The first one after the first reward for a meal
static void CountAfterMeal(const std::string& itemId) {
    // The stored value works as a latch: 1 lets the report through, and the 2 written afterwards
    // shuts it.
    if (itemId != ItemIds::smallestOrb || Store::Int("buryingPoint") != 1)
        return;
    AdManager::GameBuryingPoint("20308");
    Store::SetInt("buryingPoint", 2);
}

// Asks once whether the player wants to be asked at all, and then starts the same pickup again. As
// isOverShowCollectTips is set before PickUp runs, the second pass cannot end up here. A yes leads
// on to the panel, a no to Collect.
static void LetThemChoose(BaseItem& item) {
    auto question = DialogManager::Open<CollectGoldTips>("CollectTips");
    question->itemId = item.Info()->itemId;
    // The dialog may stay open for long, so the item is held by a Ref and tested before use.
    question->chosen = [item = Ref<BaseItem>(&item)](bool asks) {
        auto& player = GameData::Instance().playInfo;
        player->isOverShowCollectTips = true;
        player->isOpenCollectTips = asks;
        player.Save();
        if (item)
            PickUp(*item);
    };
}

// Later on the player may want to keep it for a merge, and is asked; what the panel shows is what it pays. Who taps the thing
// once more needs no button.
static void Ask(BaseItem& item, const Drops& drops) {
    // The general question comes first. After it, a tap opens the panel, and a tap on the same
    // item while that is open collects as its button would.
    if (!GameData::Instance().playInfo->isOverShowCollectTips)
        return LetThemChoose(item);
    if (auto open = item.Owner().Find("CollectUI"); open && ItemPanel::IsOpen(&item.Owner()))
        return open->Get<CollectUI>()->ClickCollectEvent();
    Object* panel = ItemPanel::Toggle("CollectUI", &item.Owner());
    if (!panel)
        return;
    auto question = panel->Get<CollectUI>();
    for (const auto& [id, count] : drops)
        question->UpdateCost(id, ToText(count));
    // The list is copied into the callback because the caller's own is gone by the time of the
    // answer. The panel so pays the very amounts it has shown.
    question->collectCallBack = [&item, drops] { Collect(item, drops); };
    Sounds::Play("object_tap");
}

// Both counters run on the tap itself, before it is settled whether the item is taken or the
// player is asked. Their own latches keep the second pass out of LetThemChoose from counting
// twice.
bool PickUp(BaseItem& item) {
    const PlayInfo& player = *GameData::Instance().playInfo;
    Drops drops = DropRows::GetDropItemList(item.Info()->dropId);
    CountFirst(item.Info()->itemId);
    CountAfterMeal(item.Info()->itemId);
    if (player.isOpenCollectTips == 1 && player.playerLevel > kAsksAbove)
        Ask(item, drops);
    else
        Collect(item, drops);
    return true;
}

// From a sip to a whole can
static const std::vector<std::string> kDrinks{"2091", "2092", "2093", "2094", "2095", "2096"};

// The amount comes from the id: 2091 gives 10, 2096 gives 60. It holds for the ids in kDrinks; a
// new drink has to continue that row.
static int StaminaIn(const ItemInfo& drink) { return (ToInt(drink.itemId) - 2090) * 10; }

static bool DrinkStamina(BaseItem& item) {
    int amount = StaminaIn(*item.Info());
    item.ShowAddItem(ItemIds::stamina, amount);
    Rewards::Earn(ItemIds::kStamina, amount, item.Owner().Position());
    item.PlayEffect("ItemBursts");
    item.Owner().Send("DestroyItem");
    return true;
}

static const std::vector<std::string> kClocks{"2081", "2082", "2083", "2084"};

// Five minutes for each step of the id: 2081 gives 5, 2084 gives 20. The badge and the reward both
// use this, so they agree.
static int MinutesOf(const ItemInfo& clock) { return (ToInt(clock.itemId) - 2080) * 5; }

// One sees how long each of them lasts.
static const bool s_minutes = (ItemCreateManager::arrived.Add(kAnyWay, [](const ItemInfo& info, Object* item) {
    constexpr int kMinutes = 4005;
    if (!Holds(kClocks, info.itemId))
        return;
    Object* badge = Layouts::Create("ItemBadge", item);
    badge->At<Label>("plate/text").SetText(ToText(MinutesOf(info)) + Texts::Of(kMinutes));
}), true);

// The tap just opens the dialog. The clock is used up when callBackOpen fires, and until then it
// stays on the board. For 2082 that is 10 minutes, or 600 seconds.
static bool AskForEndlessStamina(BaseItem& item) {
    auto question = DialogManager::Open<OpenWuxianTili>("WuxianTili", "popup_open");
    int seconds = MinutesOf(*item.Info()) * 60;
    question->callBackOpen.Listen(&item, [&item, seconds] {
        GameData::Instance().playInfo->SetInfiniteTiliTime(seconds);
        EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
        // This needs the item's position, so it comes before the item is destroyed. The first
        // clock's id is passed whichever clock was opened.
        Hooks::rewardFlies(kClocks.front(), item.Owner().Position(), 1);
        item.Owner().Send("DestroyItem");
    });
    return true;
}

// Registers the tap handlers while the program's statics are set up. The two id lists must stay
// above this, since statics of one source file are built from top to bottom. With && a
// registration that returns false would skip those after it.
static const bool s_taps =
    ItemCreateManager::taps.OfKind(ItemInfo::Pickup, PickUp, Texts::tapToCollect) &&
    ItemCreateManager::taps.OfIds(kDrinks, DrinkStamina, Texts::tapToCollect) &&
    ItemCreateManager::taps.OfIds(kClocks, AskForEndlessStamina, Texts::tapToOpen);

// What lies about

static int WorthOf(const ItemInfo& info, const std::string& currency) {
    // A pickup is worth what its drop list holds of the currency. Of the rest, drinks count, and
    // they count for stamina alone.
    if (info.kindType == ItemInfo::Pickup)
        return DropRows::GetDropItemList(info.dropId).Get(currency);
    return currency == ItemIds::stamina && Holds(kDrinks, info.itemId) ? StaminaIn(info) : 0;
}

int LiesFree(const std::string& currency) {
    const auto* board = ItemCreateManager::Instance();
    if (!board)
        return 0;
    int sum = 0;
    // One item per ItemInfo record is held back while somebody wants it. Of three wanted drinks
    // worth 20 each, the first enters the set and is skipped, so the sum is 40. Items that are
    // worth nothing in this currency do not enter it.
    std::set<const ItemInfo*> kept;
    for (const Object* thing : board->Where([board](const MapTileInfo& tile, const ItemInfo&) { return board->Sites().MayGive(tile); })) {
        const BaseItem& item = *thing->Get<BaseItem>();
        const int worth = WorthOf(*item.Info(), currency);
        if (worth > 0 && !(item.IsWanted() && kept.insert(item.Info().get()).second))
            sum += worth;
    }
    return sum;
}

// An id without a row counts as worth nothing.
static float WorthOf(const std::string& itemId, const std::string& currency) {
    const Rec<ItemInfo> info = ItemRows::GetItemInfoById(itemId);
    return info ? float(WorthOf(*info, currency)) : 0;
}

// Multiplies the average count of a drop by its worth: 0.5 on average of something worth 10 adds
// 5.
float WorthOfDrops(int dropId, const std::string& currency) {
    float sum = 0;
    for (const auto& [id, count] : DropRows::OnAverage(dropId))
        sum += count * WorthOf(id, currency);
    return sum;
}

// A chest that has a box state is counted exactly, from the list of what is in it. Without one the
// average has to do, provided that WhyClosed gives no reason against opening it; otherwise it
// counts as 0.
static float HeldBy(const Object& chest, const std::string& currency) {
    const auto& item = *chest.Get<BaseItem>();
    const auto open = item.Board().Chests().GetBoxStateInfo(item.Tile()->localPos);
    if (!open)
        return WhyClosed(item.Info()->itemId).empty() ? WorthOfDrops(item.Info()->dropId, currency) : 0;
    float sum = 0;
    for (const std::string& id : open->dropList)
        sum += WorthOf(id, currency);
    return sum;
}

Object* ChestWith(const std::string& currency, float least) {
    Object* best = nullptr;
    for (Object* chest : ItemCreateManager::Instance()->Where([](const MapTileInfo& tile, const ItemInfo& info) {
             return !tile.limit && tile.IsOpen() && info.kindType == ItemInfo::Chest;
         }))
        if (const float held = HeldBy(*chest, currency); held >= least) {
            // The bar rises with each chest that passes, so the last one to pass is the fullest.
            // On a tie the later chest wins: with 5 asked for and chests of 6, 9 and 9, it is the
            // third.
            best = chest;
            least = held;
        }
    return best;
}

// Speaks up when what lies there covers the whole gap, and then names the full sum. With 30
// missing, 25 on the map give an empty text, while 40 give a text that says 40. A gap of zero or
// less gives none.
std::string TellWhatLies(const std::string& currency, int missing) {
    constexpr int kLieOnTheMap = 90282;
    const int lies = LiesFree(currency);
    return missing > 0 && lies >= missing
               ? Replace(Texts::Of(kLieOnTheMap), "|param1|", ToText(lies) + " " + Texts::Sprite(currency)) : "";
}
