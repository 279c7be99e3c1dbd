/*
 * Holds the rules of the costume party: which costume has its turn, which errands are open, what
 * cloth they need and what they bring. Begin picks the next costume and makes a fresh run; from
 * then on cloth arriving on the board leads to CheckTaskState, and a finished errand goes through
 * Do, which takes the cloth, refills the errands and adds points. Everything about the run sits in
 * info, and changes are written through SaveTrack or a direct Save. Most methods read Run()
 * directly, so they need a run; HasRun and HasCostume are the guards. After loading, the
 * constructor's onRead step repairs the saved run against the tables.
 */
#include "game/events/costumes/DressEvent.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/calendar/ChooseRun.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/Trade.h"
#include "game/calendar/Turns.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/events/WhatHelps.h"
#include "game/events/costumes/Wardrobe.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Rewards.h"

constexpr int kForCostume = 3500;  // points

static Table<DressActivityInfo> s_costumes("dressActivityList", "acitivtyExcel");
static Table<DressTaskInfo> s_errands("dressTaskList", "acitivtyExcel");
static Table<GiftRow> s_gifts("dressLevelList", "acitivtyExcel");

static const bool s_model = Models::Add<DressEvent>();

DressEvent& DressEvent::Instance() {
    static DressEvent event;
    return event;
}

static Rec<DressActivityInfo> RowOf(int dressId) {
    return s_costumes.First([=](const DressActivityInfo& costume) { return costume.dressId == dressId; });
}

// Two numberings meet here: dressId counts the party's costumes, dressInfoId is what the player's
// collection knows. A costume missing from the table counts as not won.
static bool IsWon(int dressId) {
    auto row = RowOf(dressId);
    return row && GameData::Instance().playInfo->HasDressId(row->dressInfoId);
}

static bool IsOneLeft() {
    return std::ranges::any_of(s_costumes.Rows(), [](const auto& costume) { return !IsWon(costume->dressId); });
}

static void GoOn(DressEvent& party) {
    // The last test refuses a run whose costume is no longer in the table, which Costume() relies
    // on. The record is saved only when ChooseRun reports true.
    if (ChooseRun(party.info, party.info->dressStateInfo, &DressStateInfo::openTime, [&](const auto&) { return party.GetPlan().length; },
                  [](const auto& run) { return bool(RowOf(run.dressId)); }))
        party.info.Save();
}

DressEvent::DressEvent()
    : TimedEvent({.order = 2, .ids = {kId}, .length = 4 * Clock::kDay, .window = 3 * Clock::kDay, .needsCell = true, .mayBegin = IsOneLeft,
                  .dialog = "OpenDressDlg", .popup = 2000, .story = 2610, .farewell = true, .button = "dressbtn", .place = 51,
                  .removed = {kWardrobes}, .changed = {kCloth}, .begins = EventType::OPENDRESSEVENT,
                  .ends = EventType::CLOSEDRESSACTIVITYEVENT}) {
    info.onRead.Add([this] {
        // The order matters: turns of unknown costumes are handled first, then the run is settled,
        // and only with a costume are its errands touched. Errands that no longer parse go before
        // UpdateTask, so that it fills the gaps they leave.
        Unseen(info).Sort(info->m_openTimes, [](const auto& turn) { return bool(RowOf(turn->dressId)); });
        GoOn(*this);
        if (!HasCostume())
            return;
        std::erase_if(Run()->taskInfoList, [](const auto& errand) {
            return ParseRewards(errand->need).empty() || ParseRewards(errand->reward).empty();
        });
        UpdateTask();
        FollowTables();
    });
    ItemCreateManager::arrived.Add(kNew, [this](const ItemInfo& item, Object*) {
        if (item.itemType == kCloth && IsOpen())
            CheckTaskState();
    });
    // Whoever has won a costume can also show themselves in it.
    Hooks::addAvatars.Add([] {
        for (const auto& costume : s_costumes.Rows())
            if (IsWon(costume->dressId))
                HeadModel::Instance().AddInfoToList(Wardrobe::HeadOf(costume->dressInfoId));
    });
    // Another one takes its place as long as there is something to sew.
    KanFaItem::usedUp.Add([this](const KanFaItem& item, std::string& next) {
        // Naming the same item as the next one puts an equal wardrobe in the place of the used one
        // while the party is open.
        if (item.Info()->itemType == kWardrobes && IsOpen())
            next = item.Info()->itemId;
    });
    BaseItem::marks.Add(MapKind::Main, [this](const BaseItem& item, std::vector<std::string>& pictures) {
        if (item.Info()->itemType == kCloth && IsOpen() && IsNeeded(*item.Info()))
            pictures.push_back("costumes/wanted");
    });
}

void DressEvent::Begin(int64_t start, const ActivityServerInfo&) {
    std::vector<int> costumes;
    for (const auto& costume : s_costumes.Rows())
        costumes.push_back(costume->dressId);
    // Costumes are offered in table order, and the last function tells NextTurn which are already
    // won.
    auto next = NextTurn(info->m_openTimes, costumes, &DressOpenTimesInfo::dressId, &DressOpenTimesInfo::openTimes,
                         [](const DressOpenTimesInfo& turn) { return IsWon(turn.dressId); });
    // A new record also resets points, gifts taken and the errand count to zero. It has to be in
    // place before UpdateTask, which writes into the run.
    info->dressStateInfo = std::make_shared<DressStateInfo>(DressStateInfo{next->dressId, start});
    UpdateTask();
    SaveTrack();
}

// The cloth goes now; what was sewn in time counts, and is paid.
void DressEvent::Ending() {
    // The loop needs its own copy, since Do erases from the list and adds new errands to it.
    // Errands that come in this way are not tried here.
    for (const auto& errand : std::vector(Errands()))
        if (Do(errand))
            Rewards::Give(ParseRewards(errand->reward));
}

void DressEvent::Forget() {
    info->dressStateInfo = nullptr;
    GoOn(*this);
    SaveTrack();
}

void DressEvent::SaveTrack() {
    info.Save();
    changed();
}

const DressActivityInfo& DressEvent::Costume() const { return *RowOf(Run()->dressId); }

std::vector<GiftTrack::Gift> DressEvent::OwnGifts() const {
    // The costume is appended behind the table's gifts, at 3500 points. Its reward number is
    // kCostumes plus dressInfoId, which works for the numbers that Wardrobe.cpp registers: 1310 to
    // 1990 in steps of ten.
    auto gifts = GiftsOf(s_gifts.Rows());
    if (HasCostume())
        gifts.push_back({kForCostume, {{Wardrobe::kCostumes + Costume().dressInfoId, 1}}});
    return gifts;
}

bool DressEvent::HasReward() const {
    return HasRun() && (AnyReady() || std::ranges::any_of(Errands(), [this](const auto& errand) { return CanDo(*errand); }));
}

void DressEvent::AddPoints(int points) {
    if (!HasRun())
        return;
    Run()->costTiLi += points;
    SaveTrack();
}

void DressEvent::LeadIn() { EventItems::LeadBackTo(ToText(Costume().caiJiItemId)); }
void DressEvent::Find() {
    constexpr int kBag = 5;
    std::vector<ItemReawrdInfo> asked;
    // Gathers the cloth for all open errands into one request, so with two errands the search
    // covers both.
    for (const auto& errand : Errands())
        std::ranges::copy(Needs(*errand), std::back_inserter(asked));
    WhatHelps{.opened = {ToText(ClothOf(kBag))}, .asked = asked, .stand = ToText(Costume().caiJiItemId)}.Find();
}
void DressEvent::BoardStands() { EventItems::Restore(ToText(Costume().caiJiItemId)); }

// Errands

// They come one at a time, later two.
void DressEvent::UpdateTask() {
    constexpr int kFirstPair = 5;
    auto& errands = Run()->taskInfoList;
    // openTaskTimes counts the errands handed out so far, and the wanted number is fixed before
    // the loop. At a count of 4 one is wanted, so the fifth still comes alone; the next call sees
    // 5 and fills up to two.
    size_t wanted = Run()->openTaskTimes >= kFirstPair ? 2 : 1;
    while (errands.size() < wanted)
        RandomTaskInfo();
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
}

void DressEvent::RandomTaskInfo() {
    // The count goes up first, so the first errand has place 1. Past the table's end it stays at
    // the last row's taskIndex, which must therefore be the highest; a place without rows would
    // make at() throw.
    int place = std::clamp(++Run()->openTaskTimes, 1, s_errands.Rows().back()->taskIndex);
    auto rows = s_errands.All([=](const DressTaskInfo& row) { return row.taskIndex == place; });
    // The run gets a copy, because canGetReward is later set on it and must not change the table's
    // row.
    Run()->taskInfoList.push_back(std::make_shared<DressTaskInfo>(*rows.at(size_t(Random::Range(0, int(rows.size()))))));
}

std::vector<ItemReawrdInfo> DressEvent::Needs(const DressTaskInfo& errand) const {
    // The table names steps, not items. For costume 2, "1,3;2,1" becomes three of 1621 and one of
    // 1622, so the same row fits any costume.
    auto needs = ParseRewards(errand.need);
    for (auto& need : needs)
        need.itemId = ClothOf(need.itemId);
    return needs;
}

int DressEvent::ClothOf(int step) const {
    constexpr int kBeforeFirst = 1600;
    // Families lie ten numbers apart: costume 1, step 5 gives 1615. A step of 10 would already
    // reach 1620, in the range of costume 2.
    return kBeforeFirst + 10 * Run()->dressId + step;
}

bool DressEvent::CanDo(const DressTaskInfo& errand) const { return HasRun() && Trade::CanGive(Needs(errand)); }

bool DressEvent::Do(Rec<DressTaskInfo> errand) {
    // An errand that is no longer in the list is refused, so it can't be paid twice. The parameter
    // is a copy of the Rec, which keeps the errand alive for its score after the erase.
    if (!Holds(Errands(), errand) || !CanDo(*errand))
        return false;
    Trade::Take(Needs(*errand));
    std::erase(Run()->taskInfoList, errand);
    UpdateTask();
    // This comes last because AddPoints saves: the removed errand, its successor and the points
    // are written together.
    AddPoints(errand->rewardScore);
    return true;
}

// The dialog comes by itself when an errand can be done, once for each.
void DressEvent::CheckTaskState() {
    changed();
    // One errand is announced per arrival of cloth. It is marked and saved before the dialog
    // opens, so the next piece doesn't open it for the same errand again.
    auto ready = First(Errands(), [this](const auto& errand) { return !errand->canGetReward && CanDo(*errand); });
    if (!ready)
        return;
    ready->canGetReward = true;
    info.Save();
    ShowNow();
}

bool DressEvent::IsNeeded(const ItemInfo& item) const {
    return std::ranges::any_of(Errands(), [&](const auto& errand) {
        // When nothing matches, First gives an empty need whose itemId is 0, and that reads as
        // false here.
        return First(Needs(*errand), [&](const auto& need) { return ToText(need.itemId) == item.itemId; }).itemId;
    });
}
