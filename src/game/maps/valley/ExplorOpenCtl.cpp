/*
 * Runs one timed expedition from opening to payout, all of its state in the saved record openData.
 * A check each second creates the record once; stamina, track, sprint, piggy bank and picture book
 * then read and change it and save it after a change. Spent stamina flows through UpdateTiLiData
 * into the bank, while sprint costs and track points come in by calls of their own. At the end
 * PayRest turns what is left into rewards, and Forget clears the record. Most methods read
 * openData without a test, so callers must know that there is a run.
 */
#include "game/maps/valley/ExplorOpenCtl.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/maps/OwnEvening.h"
#include "game/maps/valley/ExplorTables.h"
#include "game/net/Purchases.h"
#include "game/player/letters/Gifts.h"
#include "game/shop/goods/Sold.h"
#include "game/shop/goods/TiLiShop.h"
#include "game/shop/goods/TimedOffer.h"
#include "game/story/Stories.h"
#include "game/ui/DialogManager.h"
#include "game/ui/OrderText.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"

static const bool s_model = Models::Add<ExplorOpenCtl>();

constexpr int kFunction = 18;
constexpr int kBankPopup = 803;
constexpr const char* kBank = "explorBank";

constexpr int kMost = 100000000;  // of anything that a record may hold

// Saved numbers are brought back into range before they serve as amounts or as an index into the
// sprint rows.
void ExplorSprintData::AfterLoad() {
    completetili = std::clamp(completetili, 0, kMost);
    completelevel = std::clamp(completelevel, 0, ExplorOpenCtl::levels);
}

// The order counts: a saved list that differs from it in type or order is replaced on loading.
constexpr int kWaysToTiLi[] = {BuyTiLiInfo::Pack, BuyTiLiInfo::LeftCoins, BuyTiLiInfo::Video};

static std::vector<Rec<BuyTiLiInfo>> WaysToTiLi() {
    std::vector<Rec<BuyTiLiInfo>> ways;
    for (int type : kWaysToTiLi) {
        auto way = std::make_shared<BuyTiLiInfo>();
        way->type = type;
        way->getState = BuyTiLiInfo::Ready;
        way->buyTime = 1;
        way->isOpen = type != BuyTiLiInfo::LeftCoins;
        way->isfreeTime = type == BuyTiLiInfo::Video;
        ways.push_back(way);
    }
    return ways;
}

void ExplorOpenData::AfterLoad() {
    for (int* number : {&tili, &score, &curscorelevel})
        *number = std::clamp(*number, 0, kMost);
    // Only the types are compared, in order. When they differ the whole list is made anew, and
    // whatever the old entries had stored goes with them.
    if (!std::ranges::equal(buyTiLiList, kWaysToTiLi, {}, [](const auto& way) { return way->type; }))
        buyTiLiList = WaysToTiLi();
}

ExplorOpenCtl& ExplorOpenCtl::Instance() {
    static ExplorOpenCtl ctl;
    return ctl;
}

ExplorOpenCtl::ExplorOpenCtl()
    : TimedEvent({.order = 80, .ids = {id}, .length = 432000, .level = 10, .dialog = "OpenExplorActivityDlg", .popup = 802,
                  .rest = "ExplorRest", .button = "explorBtn", .place = 50}) {
    openData.onRead.Add([this] { FollowTables(); });
    Hooks::eachSecond.Add([this] {
        if (IsAwaited() && GameData::Instance().playInfo->FunIsOpen(kFunction) && HasSleptOnIt("explor"))
            CreateOpenInfo();
    });
    // The ways to get stamina start afresh each day; without a run there is no list to reset.
    Hooks::newDay.Add([this] {
        if (!HasRun())
            return;
        TiLiShop::BeginDay(openData->buyTiLiList);
        openData.Save();
    });
    Hooks::mapIsGone.Add([this](const std::string& map) { return map.starts_with("ExploreLand") && !HasRun(); });
    Gifts::expeditionRuns.Add(this, [this] { return IsOpen(); });
    Gifts::expeditionComes.Add(this, [this] { return IsAwaited(); });
    Rewards::AddCurrency(ToInt(key), [](int count) { GameData::Instance().playInfo->explorkey += count; });
    // UpdateTiLiData works on the record, so stamina that arrives without a run is dropped here.
    Rewards::AddCurrency(ToInt(stamina), [this](int count) {
        if (HasRun())
            UpdateTiLiData(count);
    });
}

// The beginning

bool ExplorOpenCtl::IsAwaited() const {
    // Two conditions, because the record goes away at the end while the entry in openTimesInfos
    // stays and keeps a second expedition from coming.
    return !HasRun() && std::ranges::none_of(openTimesInfos, [](const auto& info) { return info->id == id; });
}

// The record is made before the event is sent and the buttons are updated, so whoever reacts to
// them finds a running expedition.
void ExplorOpenCtl::CreateOpenInfo() {
    OpenTimesInfo::Opened(openTimesInfos, id);
    openTimesInfos.Save();
    Begin(Clock::Now(), {});
    EventManager::dispatchEvent(EventType::OPENACTIVITYIDEVENT, id);
    SideButtons::Update();
    Stories::Play(invitation);
}

// The record must be complete before FollowTables and BuyPass, which work on it. A pass that is
// still owed for this id is handed over last.
void ExplorOpenCtl::Begin(int64_t start, const ActivityServerInfo&) {
    openData = std::make_shared<ExplorOpenData>();
    openData->explordId = id;
    openData->opentime = start;
    openData->tili = fullTiLi;
    openData->tilibankdata = std::make_shared<TiliBankData>();
    openData->explorSprintData = std::make_shared<ExplorSprintData>();
    openData->buyTiLiList = WaysToTiLi();
    openData.Save();
    FollowTables();
    if (TakeOwedPass(id))
        BuyPass();
}

void ExplorOpenCtl::FollowTables() {
    if (HasRun())
        PassTrack::FollowTables();
}

// The sprint counts from the same start, so it moves along.
void ExplorOpenCtl::MoveStart(int64_t now) {
    openData->opentime = now;
    openData.Save();
}

// With the clock set back, the start moves back to now, so no more than the full length can be
// left. Opened at 1000 and read at 400, it counts from 400.
int64_t ExplorOpenCtl::Start() const { return std::min(OpenTime(), Clock::Now()); }

// The end

bool ExplorOpenCtl::EndEarly() {
    constexpr int kHalfADay = 43200;
    if (!HasRun() || LeftTime() <= kHalfADay)
        return false;
    // The length is cut, not the start. With 200000 of 432000 seconds left, 232000 have passed, so
    // the end already lies behind; with 400000 left, 32000 have passed and 11200 remain.
    openData->lasttime = openData->explorSprintData->lasttime = kHalfADay;
    openData.Save();
    return true;
}

void ExplorOpenCtl::Ending() { ending(EndTime()); }

// Stamina for the explorers is of use at home: what is won now, and whatever is more than a rest gives, for that was won or paid.
void ExplorOpenCtl::PayRest() {
    // What has come back by now must be in before the amount is measured, or it would look like
    // stamina won below.
    FreshTiliNum();
    // The part that is not paid out. With 90 in stock it is 75; if the rewards then add 20, 110 -
    // 75 = 35 go home. With 40 in stock and the same 20, it is 20.
    const int rested = std::min(openData->tili, fullTiLi);
    PayAll();
    std::vector<ItemReawrdInfo> rewards;
    settles(rewards);
    for (int level = 0; level < levels; ++level)
        if (SprintState(level) == RewardCell::Ready) {
            // Marked and saved before the gift is listed, so a second pass finds the level taken.
            TakeSprint(level);
            rewards.push_back(SprintGift(level));
        }
    // Goes through a copy, since TakeBookCoins changes and saves the record meanwhile. Items whose
    // coins were taken before give 0 and add nothing.
    for (int itemId : std::vector(openData->hasGetItems))
        if (int coins = TakeBookCoins(itemId))
            rewards.push_back({ItemIds::kCoins, coins});
    // Must come before the last step: expedition stamina among these rewards goes into tili first
    // and is counted there as surplus.
    Rewards::Give(rewards);
    if (int more = openData->tili - rested; more > 0)
        Rewards::Give({{ItemIds::kStamina, more}});
}

std::vector<ItemReawrdInfo> ExplorOpenCtl::Left() const { return {{ToInt(key), GameData::Instance().playInfo->explorkey}}; }

// The keys lie in playInfo, not in the expedition's record, so they need a reset and a save of
// their own. openTimesInfos is left alone on purpose: IsAwaited depends on it.
void ExplorOpenCtl::Forget() {
    GameData::Instance().playInfo->explorkey = 0;
    GameData::Instance().playInfo.Save();
    openData.OnNeverMet();
    forgotten();
}

// Stamina

void ExplorOpenCtl::UpdateTiLiData(int num) {
    // The time that has passed is settled on the old stock before the change is added.
    TiLi().Recover();
    TiLi().Add(num);
    // Only spending feeds the bank: -10 puts in 10, a gift nothing. The save below covers the bank
    // too, as it is part of the same record.
    if (num < 0)
        PutIntoBank(-num);
    openData.Save();
    EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
}

// Without anything new there is neither a save nor an event, so it can be called often.
void ExplorOpenCtl::FreshTiliNum() {
    if (TiLi().Recover() < 1)
        return;
    openData.Save();
    EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
}

// The shop works directly on the list in the record, which is why it gets a reference and a save
// function. The list may be asked for only while isHere holds, since openData isn't tested there.
static const bool s_shop = TiLiShop::Add({
    .isHere = [] { return Scene::Name() == ExplorOpenCtl::scene && ExplorOpenCtl::Instance().IsOpen(); },
    .cells = []() -> std::vector<Rec<BuyTiLiInfo>>& { return ExplorOpenCtl::Instance().openData->buyTiLiList; },
    .save = [] { ExplorOpenCtl::Instance().openData.Save(); },
    .give = [](int count, Vec3 from) {
        std::vector<ItemReawrdInfo> reward{{ToInt(ExplorOpenCtl::stamina), count}};
        Rewards::Grant(reward);
        Rewards::Fly(reward, from);
    },
    .icon = "itemIcon/2101"});

// The track

const std::vector<Rec<PassLevel>>& ExplorOpenCtl::Levels() const {
    // Kept between calls because a reference is returned. It is filled on the first call and again
    // when the number of rows changes, which replaces the entries, so don't hold on to a single
    // one.
    static std::vector<Rec<PassLevel>> levels;
    const auto& rows = ExplorConfigManager::GetExplorLevelConfigs();
    if (levels.size() != rows.size()) {
        levels.clear();
        for (const auto& row : rows)
            levels.push_back(std::make_shared<PassLevel>(
                PassLevel{row->level, row->needscord, row->normalrewards, row->normalrewardnums, row->payrewards, row->payrewardnums}));
    }
    return levels;
}

PassTrack::Fields ExplorOpenCtl::State() const {
    return {openData->score, openData->curscorelevel, openData->normalrewards, &openData->viprewards, &openData->isvip};
}

// The sprint saves through here as well, so listeners of the track hear of both.
void ExplorOpenCtl::SaveTrack() {
    openData.Save();
    GiftTrack::changed();
}

// They may be enough for several levels.
void ExplorOpenCtl::AddPoints(int points) {
    if (points < 1 || !HasRun())
        return;
    // Pass(0) repeats until the level stands still. If the points lead to level 3 and one more
    // pass to 4, the next leaves it at 4 and the loop ends. The -1 is no possible level, so at
    // least one repeat takes place.
    Pass(points);
    for (int before = -1; before != openData->curscorelevel; Pass(0))
        before = openData->curscorelevel;
    SaveTrack();
}

// The sprint

int64_t ExplorOpenCtl::SprintEnd() const {
    if (!HasRun())
        return 0;
    const ExplorSprintData& sprint = *openData->explorSprintData;
    int64_t end = Start() + sprint.lasttime;
    // Levels that are reached but not taken keep the sprint open until its time is up; it closes
    // sooner once the list of taken ones is full.
    return end > Clock::Now() && int(sprint.rewardlist.size()) < levels ? end : 0;
}

// completetili holds just what counts towards the next level. If the first two levels need 20 and
// 30, a cost of 60 passes both and leaves 10. Behind the last row the rest simply stays.
void ExplorOpenCtl::AddExplorSprintCost(int costnum) {
    if (!SprintIsOpen())
        return;
    ExplorSprintData& sprint = *openData->explorSprintData;
    const auto& rows = ExplorConfigManager::GetExplorSprintConfigs();
    sprint.completetili += costnum;
    while (size_t(sprint.completelevel) < rows.size() && sprint.completetili >= rows[size_t(sprint.completelevel)]->needtili)
        sprint.completetili -= rows[size_t(sprint.completelevel++)]->needtili;
    SaveTrack();
}

// Items and numbers are two lists in the table, and the season picks from each, so they must have
// the same order. A level outside the table throws.
ItemReawrdInfo ExplorOpenCtl::SprintGift(int level) const {
    const ExplorSprintConfig& row = *ExplorConfigManager::GetExplorSprintConfigs().at(size_t(level));
    return {ToInt(GiftTrack::ForSeason(Split(row.rewards, ','))), ToInt(GiftTrack::ForSeason(Split(row.rewardnum, ',')))};
}

// The list stores level + 1. Taken is tested first, because a taken level is also a completed one.
// With 3 completed and {1} in the list, level 0 is taken, 1 and 2 are ready and 3 waits.
RewardCell::State ExplorOpenCtl::SprintState(int level) const {
    const ExplorSprintData& sprint = *openData->explorSprintData;
    return Holds(sprint.rewardlist, level + 1) ? RewardCell::Taken : level < sprint.completelevel ? RewardCell::Ready : RewardCell::Waiting;
}

// Neither tests that the level is ready nor pays: the caller does both, with SprintState and
// SprintGift.
void ExplorOpenCtl::TakeSprint(int level) {
    AddOnce(openData->explorSprintData->rewardlist, level + 1);
    SaveTrack();
}

// Adds the needs of the passed levels to both numbers. With needs of 20, 30 and 40, two levels
// done and 10 on top, it gives 60 of 90.
std::pair<int, int> ExplorOpenCtl::SprintGoal() const {
    const ExplorSprintData& sprint = *openData->explorSprintData;
    const auto& rows = ExplorConfigManager::GetExplorSprintConfigs();
    if (size_t(sprint.completelevel) >= rows.size())
        return {};
    int passed = 0;
    for (int level = 0; level < sprint.completelevel; ++level)
        passed += rows[size_t(level)]->needtili;
    return {passed + sprint.completetili, passed + rows[size_t(sprint.completelevel)]->needtili};
}

// Whole levels plus the share of the next: two done and 10 of 40 give 2.25. After the last there
// is no share, which also avoids reading past the rows.
float ExplorOpenCtl::SprintProgress() const {
    const ExplorSprintData& sprint = *openData->explorSprintData;
    const auto& rows = ExplorConfigManager::GetExplorSprintConfigs();
    const size_t level = size_t(sprint.completelevel);
    return float(level) + (level < rows.size() ? float(sprint.completetili) / float(rows[level]->needtili) : 0);
}

// Comparing counts is enough as long as the list holds each level once and none that isn't
// reached.
bool ExplorOpenCtl::SprintWaits() const {
    return openData->explorSprintData->completelevel > int(openData->explorSprintData->rewardlist.size());
}

// The piggy bank

const StaminaBank::Terms& ExplorOpenCtl::GetTerms() const {
    constexpr int kLittleDeal = 607;
    static const Terms terms{550, 700, "4.99", kBank, "itemIcon/2101", kLittleDeal};
    return terms;
}

// openTime is 0 until the bank has come. IsOpen stands first, as the bank is read from the record.
bool ExplorOpenCtl::BankIsOpen() const { return IsOpen() && openData->tilibankdata->openTime && !openData->tilibankdata->isBuy; }

// It comes with the first stamina that is spent on the second day.
void ExplorOpenCtl::PutIntoBank(int spent) {
    TiliBankData& bank = Inside();
    bool comes = !bank.openTime && !CommonUtils::IsToday(openData->opentime);
    // Set before Put, so the spending that brings the bank is already counted in it. What was
    // spent earlier is not. The time also tells this bank from another when a purchase arrives.
    if (comes)
        bank.openTime = Clock::Now();
    bool isNews = bank.openTime && Put(spent);
    if (comes || isNews)
        TimedOffer::Show(kBankPopup);
    if (comes)
        TimedOffer::Update();
}

// Paid for too late, it is of use at home.
static const bool s_bank = [] {
    Purchases::AddOffer(kBank, [](const std::string& ticket) {
        const OrderText sold(ticket);
        ExplorOpenCtl& ctl = ExplorOpenCtl::Instance();
        Sold::Give({{ToInt(ctl.IsOpen() ? ExplorOpenCtl::stamina : ItemIds::stamina), sold.Number(1, 1, OrderText::kMostStamina)}});
        // The stamina is given in any case, but the bank is closed only if the order names its
        // opening time. An order for another bank leaves this one open.
        if (ctl.HasRun() && ctl.Inside().openTime == ToInt64(sold.Piece(0))) {
            ctl.Inside().isBuy = true;
            ctl.SaveBank();
        }
        TimedOffer::Update();
    });
    // The offer lasts as long as the expedition, and 0 stands for a bank that hasn't come or is
    // sold. The cast matters: the controller has several bases, and the dialog needs the address
    // of the StaminaBank part.
    return TimedOffer::Add({
        .button = "explorBankBtn", .place = 10, .popup = kBankPopup,
        .until = [] { return ExplorOpenCtl::Instance().BankIsOpen() ? ExplorOpenCtl::Instance().EndTime() : 0; },
        .open = [] { return DialogManager::Call("OpenTiliBankDlg", static_cast<StaminaBank*>(&ExplorOpenCtl::Instance())); },
        .waits = [] { return ExplorOpenCtl::Instance().IsEnough(); },
        .rows = {"valleybtn"}});
}();

// The picture book

void ExplorOpenCtl::AddItemToHasGet(int itemId) {
    // An item that is already in the book causes neither a save nor an event.
    if (!HasRun() || !AddOnce(openData->hasGetItems, itemId))
        return;
    openData.Save();
    EventManager::dispatchEvent(EventType::UPDATEATLASREWARDEVENT);
}

int ExplorOpenCtl::TakeBookCoins(int itemId) {
    auto row = HasRun() && Holds(openData->hasGetItems, itemId) ? ExplorConfigManager::GetAtlasConfig(itemId) : nullptr;
    // The row is tested before AddOnce, so an item that the player never had, or that has no row,
    // isn't marked as paid. The mark is saved before the coins are returned; paying them is up to
    // the caller.
    if (!row || !AddOnce(openData->hasRewardItems, itemId))
        return 0;
    openData.Save();
    return row->rewardcoin;
}

// Works by count because TakeBookCoins marks only items that are in the first list, and each once.
bool ExplorOpenCtl::BookWaits() const { return HasRun() && openData->hasGetItems.size() > openData->hasRewardItems.size(); }
