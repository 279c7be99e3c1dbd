/*
 * Runs a juice bar: guests order drinks, and serving them brings points, payment and cakes. Three
 * kinds of ingredients are counted where they lie on the map, fruit in run->yuanliao, whose length
 * also tells how many kinds are in use, which stand is the newest and which step comes next. Make
 * takes the ingredients, sets cakes aside, adds points, lets AddStep open the next kind and draws
 * a new order. Cakes wait in cakeDropList until DropCakes or Ending puts them out.
 */
#include "game/events/drinks/MakeDrinkEvent.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/board/GameMapInfoManager.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/Trade.h"
#include "game/calendar/Wish.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/core/Seasons.h"
#include "game/core/Tables.h"
#include "game/events/WhatHelps.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/SpentItem.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Rewards.h"

constexpr size_t kOnMap = 3, kMostGuests = 3;
constexpr const char *kFirstStand = "10610", *kCake = "10651", *kCakes = "89";

static Table<MakeDrinkTaskInfo> s_orders("makeDrinkTaskList", "acitivtyExcel");
static Table<ChosenGiftRow> s_gifts("makeDrinkLevelList", "acitivtyExcel");

static const bool s_model = Models::Add<MakeDrinkEvent>();

MakeDrinkEvent& MakeDrinkEvent::Instance() {
    static MakeDrinkEvent event;
    return event;
}

MakeDrinkEvent::MakeDrinkEvent()
    : TrackEvent({.order = 41, .ids = {kId}, .length = 3 * Clock::kDay, .window = 2 * Clock::kDay, .needsCell = true,
                  .dialog = "ClickOpenMakeDrinkDlg", .popup = 37, .story = 3640, .farewell = true, .rest = "MakeDrinkEndDlg", .button = "makeDrinkBtn", .place = 41,
                  .figure = "makeDrinkNpc", .removed = {"84", "86", "87", "88"}, .changed = {kIngredients, kCakes},
                  .begins = EventType::OPENMAKEDRINKEVENT, .ends = EventType::CLOSEMAKEDRINKEVENT},
                 "makedrinkinfo", {59, "makeDrinkInfo"}) {
    run.onRead.Add([this] {
        if (!run)
            return;
        // Loaded data is made to fit: three to six kinds, because the length is used to index
        // Ingredients() and kStands.
        run->yuanliao.resize(std::clamp(run->yuanliao.size(), kOnMap, Ingredients().size()));
        run->orderId = std::clamp(run->orderId, 0, s_orders.Rows().back()->orderId);
        // An order without needs would count as fulfilled at once, as all_of is true for an empty
        // list, so it has to go.
        std::erase_if(run->drinklist, [](const auto& order) { return Needs(*order).empty() || ParseRewards(order->rewardItem).empty(); });
        run->drinklist.resize(std::min(run->drinklist.size(), kMostGuests));
        // Make only replaces guests who are there, so with an empty list nobody would ever come
        // again.
        if (run->drinklist.empty())
            SetDrinkList(0);
    });
    EventItems::HandIn({"10625", "10635", "10645"}, [this](const std::string&) { return IsOpen(); },
                       [this](const std::string& fruit) { AddYuanliaoNum(fruit, 1); });
    EventItems::Explain({kCakes}, "DrinkItemTips");
    // When everybody has admired it, it can be traded.
    ItemCreateManager::taps.OfIds({kGrandCake}, [](BaseItem& cake) {
        SpentItem::Offer(cake, [] { DialogManager::Open("DrinkItemTips"); });
        return true;
    });
    ItemCreateManager::arrived.Add(kNew, [this](const ItemInfo& info, Object* item) { Look(info, item); });
    BaseItem::marks.Add(MapKind::Main, [this](const BaseItem& item, std::vector<std::string>& pictures) {
        if (item.Info()->itemType == kIngredients && GetYuanLiaoIsNeed(item.Info()->itemId))
            pictures.push_back("drinks/wanted");
    });
}

// After the last row of the table its gift comes again and again.
std::vector<GiftTrack::Gift> MakeDrinkEvent::OwnGifts() const {
    constexpr size_t kInAll = 9;  // of so many the table tells the points from the start on, of the others those of each
    std::vector<Gift> gifts;
    const auto& rows = s_gifts.Rows();
    for (size_t i = 0; i < rows.size() || gifts.back().needed <= Points(); ++i) {
        Gift gift = rows[std::min(i, rows.size() - 1)]->AsGift();
        // If the ninth gift needs 500 and the tenth and last row says 80, the tenth needs 580;
        // with 700 points, 660 and 740 follow, and the loop stops at the first gift above the
        // points. Without the minimum of 1, a last row of 0 would keep it running.
        if (i >= kInAll)
            gift.needed = gifts.back().needed + std::max(gift.needed, 1);
        gifts.push_back(std::move(gift));
    }
    return gifts;
}

// Ingredients

const std::vector<std::string>& MakeDrinkEvent::Ingredients() {
    static const std::vector<std::string> ids{"10613", "10614", "10615", "10625", "10635", "10645"};
    return ids;
}

// An unknown id gets place 6, which is never below yuanliao.size(), so GetYuanliaoNum and
// AddYuanliaoNum turn it away.
static size_t PlaceOf(const std::string& id) {
    const auto& ids = MakeDrinkEvent::Ingredients();
    return size_t(std::find(ids.begin(), ids.end(), id) - ids.begin());
}

int MakeDrinkEvent::GetYuanliaoNum(const std::string& id) const {
    size_t place = PlaceOf(id);
    if (!run || place >= run->yuanliao.size())
        return 0;
    if (place >= kOnMap)
        return run->yuanliao[place];
    // Until the first drink is made, one "10615" counts as given: with none held the result is 1,
    // with two it is 3.
    bool given = place + 1 == kOnMap && !run->isFree;
    return Trade::Held(ToInt(id)) + given;
}

// One that was left over from an earlier run is lost when its kind isn't in use yet.
void MakeDrinkEvent::AddYuanliaoNum(const std::string& id, int num) {
    size_t place = PlaceOf(id);
    if (!run || place < kOnMap || place >= run->yuanliao.size())
        return;
    run->yuanliao[place] += num;
    SaveTrack();
}

bool MakeDrinkEvent::GetYuanLiaoIsNeed(const std::string& id) const {
    return IsOpen() && std::ranges::any_of(run->drinklist, [&](const auto& order) {
        return std::ranges::any_of(Needs(*order), [&](const auto& need) { return ToText(need.itemId) == id; });
    });
}

// The dialog comes by itself when somebody can be served who had to wait, and to admire the grand cake.
void MakeDrinkEvent::Look(const ItemInfo& info, Object* item) {
    if (!IsOpen())
        return;
    // The exchange is reached only for the grand cake, so arrow and dialog come once per run. The
    // flag also opens the special reward.
    if (info.itemId == kGrandCake && !std::exchange(run->isShowJt, true)) {
        run.Save();
        item->Send("ShowJianTou", 3.f);
        After(item, 1.5f, [this] { ShowNow(); });
    }
    if (info.itemType != kIngredients)
        return;
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
    changed();
}

// Guests

void MakeDrinkEvent::Prepare(const ActivityServerInfo&) {
    // The numbers in these three places stay unused, but they keep places in yuanliao equal to
    // those in Ingredients().
    run->yuanliao.resize(kOnMap);
    SetDrinkList(0);
}

// All guests share one running number: with orderId at 5, whoever is served next gets an order of
// number 6. At the last number it stays, and orders go on being drawn from there. A guest one past
// the end lengthens the list, which is how AddStep adds one.
void MakeDrinkEvent::SetDrinkList(size_t guest) {
    run->orderId = std::min(run->orderId + 1, s_orders.Rows().back()->orderId);
    run->drinklist.resize(std::max(run->drinklist.size(), guest + 1));
    run->drinklist[guest] = DrawStep(s_orders.Rows(), &MakeDrinkTaskInfo::orderId, run->orderId);
}

bool MakeDrinkEvent::GetYuanliaoIsEnough(const MakeDrinkTaskInfo& order) const {
    return std::ranges::all_of(Needs(order), [this](const auto& need) {
        return GetYuanliaoNum(ToText(need.itemId)) >= need.itemNum;
    });
}

Rec<MakeDrinkTaskInfo> MakeDrinkEvent::Ready() const {
    return IsOpen() ? First(run->drinklist, [this](const auto& order) { return GetYuanliaoIsEnough(*order); }) : nullptr;
}

// An empty result means either that nothing was made or that the drink was paid for in cakes
// alone.
std::vector<ItemReawrdInfo> MakeDrinkEvent::Make(size_t guest) {
    if (!IsOpen() || guest >= run->drinklist.size() || !GetYuanliaoIsEnough(*run->drinklist[guest]))
        return {};
    Rec<MakeDrinkTaskInfo> order = run->drinklist[guest];
    // While isFree is false, nothing is taken from the map, not even the kinds that had to be
    // held; fruit is deducted all the same. So the flag may be set only after this loop.
    for (const auto& [id, count] : Needs(*order))
        if (size_t place = PlaceOf(ToText(id)); place >= kOnMap)
            run->yuanliao[place] -= count;
        else if (run->isFree)
            Trade::Take({{id, count}});
    run->isFree = true;
    auto pay = ParseRewards(order->rewardItem);
    // Cakes move from the payment to cakeDropList, one entry for each: "10651,2" adds two.
    std::erase_if(pay, [this](const ItemReawrdInfo& reward) {
        if (ToText(reward.itemId) != kCake)
            return false;
        run->cakeDropList.insert(run->cakeDropList.end(), size_t(reward.itemNum), kCake);
        return true;
    });
    // AddStep compares the new sum, so the points come first. It also draws before the served
    // guest does: from orderId 7, a newcomer gets 8 and the served one 9.
    run->jifenSum += order->rewardJf;
    AddStep();
    SetDrinkList(guest);
    SaveTrack();
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
    return pay;
}

// Points bring more guests and more kinds of fruit, one step at a time.
void MakeDrinkEvent::AddStep() {
    static constexpr int kSteps[] = {100, 300, 1000};
    // A length of 3 means that no step is done and 100 points are needed; at 6 there are no more.
    // Each drink opens one step at most: going from 90 to 320 points opens the first, and the next
    // drink the second.
    size_t step = run->yuanliao.size() - kOnMap;
    if (step >= std::size(kSteps) || run->jifenSum < kSteps[step])
        return;
    run->yuanliao.push_back(0);
    if (run->drinklist.size() < kMostGuests)
        SetDrinkList(run->drinklist.size());
    EventManager::dispatchEvent(EventType::ADDDRINKNEWKUANGEVENT, kSteps[step]);
}

void MakeDrinkEvent::DropCakes() {
    auto* board = ItemCreateManager::Instance();
    if (!board || !run || run->cakeDropList.empty())
        return;
    auto bar = board->Owner().Find("makeDrinkNpc");
    board->CreateItemByList(run->cakeDropList, "0,0,0", bar ? bar->Position() : Vec3());
    SaveTrack();
}

// What was baked is the player's, whether there is room or not.
void MakeDrinkEvent::Ending() {
    // What finds room is put down first; only what DropCakes leaves in the list is delivered.
    DropCakes();
    EventItems::Deliver(run->cakeDropList);
    run.Save();
}

// Fruit in the jars
std::vector<ItemReawrdInfo> MakeDrinkEvent::Left() const {
    std::vector<ItemReawrdInfo> fruit;
    for (size_t place = kOnMap; run && place < run->yuanliao.size(); ++place)
        fruit.push_back({ToInt(Ingredients()[place]), run->yuanliao[place]});
    return fruit;
}

// The grand cake

std::vector<ItemReawrdInfo> MakeDrinkEvent::SpecialReward() {
    return {{2145, 8}, {2143, 4}, {Seasons::Chest(ItemIds::kMonumentChest), 2}, {ItemIds::kLuckyChest, 3}};
}

// Only marks the reward as taken. Handing it over is for the caller, as in PayRest, where a second
// call then finds nothing to pay.
void MakeDrinkEvent::GetSpecialReward() {
    run->isGetSpecialReward = true;
    SaveTrack();
}

void MakeDrinkEvent::PayRest() {
    TrackEvent::PayRest();
    if (!CanGetSpecialReward())
        return;
    GetSpecialReward();
    Rewards::Give(SpecialReward());
}

// Stands

static const char* const kStands[] = {"10620", "10630", "10640"};

void MakeDrinkEvent::FindStand(bool isAsked) const {
    auto* board = ItemCreateManager::Instance();
    if (!board || !run)
        return;
    size_t kinds = run->yuanliao.size() - kOnMap;
    if (!kinds)
        return isAsked ? EventItems::Place(kFirstStand) : EventItems::LeadBackTo(kFirstStand);
    EventItems::Restore(kFirstStand);
    const char* newest = kStands[kinds - 1];
    Vec3 place;
    // Every stand but the newest goes, and the last one found passes on its position. Comparing
    // pointers is enough, as newest comes from this same array.
    for (const char* earlier : kStands)
        if (Object* stand = earlier == newest ? nullptr : board->GetItemByItemId(earlier)) {
            place = stand->Position();
            EventItems::Wither(earlier);
        }
    if (isAsked || board->Map().hasIdleTile())
        EventItems::Place(newest, place);
}

// Fruit grows on the finest trees. Without any in an order, the first stand has all that it takes.
void MakeDrinkEvent::FindMissing(const MakeDrinkTaskInfo& order) const {
    WhatHelps helps{.stand = kFirstStand};
    for (const auto& guest : run->drinklist)
        std::ranges::copy(Needs(*guest), std::back_inserter(helps.asked));
    for (const auto& [item, count] : Needs(order)) {
        // A tree's id is one below its fruit's: whoever lacks "10625" is sent to tree "10624".
        // Kinds from the map are looked for themselves.
        const std::string id = ToText(item), tree = ToText(item - 1);
        if (GetYuanliaoNum(id) >= count)
            continue;
        const bool isFruit = PlaceOf(id) >= kOnMap;
        helps.missing.push_back(isFruit ? tree : id);
        if (!isFruit)
            continue;
        helps.taken.push_back(id);
        helps.opened.push_back(tree);
        helps.source = [this] { FindStand(); };
    }
    helps.Find();
}

void MakeDrinkEvent::BoardStands() {
    EventItems::Restore(kFirstStand);
    size_t kinds = run->yuanliao.size() - kOnMap;
    // With three kinds this looks for "10640"; while the newest stand is there, nothing is moved.
    if (kinds && !ItemCreateManager::Instance()->GetItemByItemId(kStands[kinds - 1]))
        FindStand(false);
}
