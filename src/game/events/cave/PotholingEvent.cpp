/*
 * Runs the descent into the cave. A wish is drawn from a table; HandIn swaps the things for a
 * gift, adds a point and draws the next wish, and enough points open the next floor, whose chosen
 * gift can then be taken. All of this lives in run, and Changed() saves it before it tells the
 * dialogs and the map. Whoever reads the wish relies on there being one as soon as there is a run,
 * which Prepare sees to for a new run and Mend for one that was read.
 */
#include "game/events/cave/PotholingEvent.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/board/GameMapInfoManager.h"
#include "game/calendar/EventFigure.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/RunMemory.h"
#include "game/calendar/Trade.h"
#include "game/calendar/Wish.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/core/Weighted.h"
#include "game/events/WhatHelps.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/Rewards.h"

static Table<PotholingLevelInfo> s_floors("potholingLevelList", "acitivtyExcel");
static Table<PotholingTaskInfo> s_wishes("potholingTaskList", "acitivtyExcel");

static const bool s_model = Models::Add<PotholingEvent>();

PotholingEvent& PotholingEvent::Instance() {
    static PotholingEvent event;
    return event;
}

PotholingEvent::PotholingEvent()
    : EventOf({.order = 64, .ids = {kId}, .length = Clock::kDay, .window = 75600, .dialog = "OpenPotholingDlg", .popup = 77, .story = 3960,
               .button = "potholingBtn", .place = 64, .figure = "potholingNpc", .removed = {"277"}, .changed = {kThings}},
              "potholingdata", {109, "potholingData"}) {
    run.onRead.Add([this] {
        if (run)
            Mend();
    });
    ItemCreateManager::arrived.Add(kNew, [this](const ItemInfo& info, Object*) {
        if (info.itemType == kThings)
            Look();
    });
    // On the main map the things of the present wish get a mark, and lose it once the wish is
    // another or the event is closed.
    BaseItem::marks.Add(MapKind::Main, [this](const BaseItem& item, std::vector<std::string>& pictures) {
        if (item.Info()->itemType == kThings && GetItemIsNeed(item.Info()->itemId))
            pictures.push_back("hole/wanted");
    });
    EventItems::Explain({kThings}, "PotholingShowDlg");
}

// What comes from a file leads into tables.
void PotholingEvent::Mend() {
    // The level is used as an index into the floors, and the list of choices is expected to have
    // an entry for each of them.
    run->rewardLevel = std::clamp(run->rewardLevel, 0, kFloors);
    run->jifenSum = std::max(run->jifenSum, 0);
    run->chosedList.resize(kFloors);
    if (!run->curTask)
        SetCurTask();
    FollowTables();
}

void PotholingEvent::FollowTables() {
    std::vector<int> needs;
    for (const auto& floor : s_floors.Rows())
        needs.push_back(floor->needJf);
    // Lets the points follow the table's present needs. The exchange returns the old number, so
    // that a file is written just when something differs.
    const int before = std::exchange(run->jifenSum, RunMemory::KeepPart(kId, needs, run->rewardLevel, run->jifenSum));
    if (run->jifenSum != before)
        run.Save();
}

// The wish comes first: a choice tells everybody.
void PotholingEvent::Prepare(const ActivityServerInfo&) {
    SetCurTask();
    for (int floor = 0; floor < kFloors; ++floor) {
        // Choose ignores a floor beyond the end of the list, so the entry has to be there first.
        run->chosedList.emplace_back();
        // The first offer is the default, and HasChosen stays false until the player picks
        // another.
        Choose(floor, Choices(floor).front());
    }
}

void PotholingEvent::LeadIn() { EventItems::LeadBackTo(kHole); }
void PotholingEvent::Find() { WhatHelps{.asked = Needs(), .stand = kHole}.Find(); }
void PotholingEvent::BoardStands() {
    EventItems::Restore(kHole);
    // Things that already lie on the board may meet the wish without any new arrival.
    Look();
}

void PotholingEvent::Changed() {
    run.Save();
    GiftTrack::changed();
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
}

// What he asks for

void PotholingEvent::SetCurTask() {
    // Goes on with the step after the last one, or with step 1 in a new run: after taskId 7 a row
    // of step 8 is asked for.
    run->curTask = DrawStep(s_wishes.Rows(), &PotholingTaskInfo::taskId, run->curTask ? run->curTask->taskId + 1 : 1);
    // A new wish may bring up the dialog once more. Nothing is saved here; in HandIn, Changed
    // follows.
    run->isOpenDlg = false;
}

std::vector<ItemReawrdInfo> PotholingEvent::Needs() const { return run ? Rewards::Read(run->curTask->need) : std::vector<ItemReawrdInfo>(); }
std::vector<std::string> PotholingEvent::MayGive() const { return Split(run->curTask->rewardItems, ','); }

bool PotholingEvent::IsEnoughCurTask() const { return IsOpen() && Trade::CanGive(Needs()); }

bool PotholingEvent::GetItemIsNeed(const std::string& itemId) const {
    return IsOpen() && std::ranges::any_of(Needs(), [&](const auto& need) { return ToText(need.itemId) == itemId; });
}

// The dialog comes by itself once for each wish that can be met.
void PotholingEvent::Look() {
    if (!IsOpen())
        return;
    // Comes before the test, because a new thing changes what the views show even if the wish
    // still can't be met.
    GiftTrack::changed();
    if (run->isOpenDlg || !IsEnoughCurTask())
        return;
    // Noted and saved before the dialog opens, so that neither the next arrival nor a restart
    // brings it up again for this wish.
    run->isOpenDlg = true;
    run.Save();
    ShowNow();
}

bool PotholingEvent::HandIn() {
    if (!IsEnoughCurTask())
        return false;
    std::vector<std::string> weighted;
    auto gifts = MayGive(), weights = Split(run->curTask->weight, ',');
    // Joins the two lists by position: gifts "5,6" with weights "70,30" become "5,70" and "6,30".
    for (size_t i = 0; i < gifts.size(); ++i)
        weighted.push_back(gifts[i] + "," + EntryAt(weights, int(i)));
    const std::string gift = Weighted::PickInOrder(weighted);
    // Has to come before SetCurTask, since Needs() reads the present wish. If nothing was drawn,
    // the first gift stands in, so the things aren't given for nothing.
    EventFigure::Swap(*this, Trade::Given(Needs()), gift.empty() ? gifts.front() : gift);
    AddJifen();
    SetCurTask();
    Changed();
    return true;
}

// Floors

// With the fourth floor he can see the last.
void PotholingEvent::AddJifen() {
    // From here on wishes still bring their gifts, but no points.
    if (run->rewardLevel >= kFloors - 1)
        return;
    ++run->jifenSum;
    int needed = s_floors.Rows().at(size_t(run->rewardLevel))->needJf;
    if (run->jifenSum < needed)
        return;
    // With 3 needed and 2 collected, this point makes 3, leaves 0 and opens one floor.
    run->jifenSum -= needed;
    // Level 3 goes through 4 straight to 5, which makes the gifts of both lower floors ready and
    // ends the goal.
    if (++run->rewardLevel == kFloors - 1)
        ++run->rewardLevel;
}

std::pair<int, int> PotholingEvent::Goal() const {
    // The level counts floors reached, so as an index it is the next one. At kFloors there is no
    // such row, and the pair of zeros says that nothing is left to reach.
    return run && run->rewardLevel < kFloors ? std::pair(run->jifenSum, s_floors.Rows().at(size_t(run->rewardLevel))->needJf) : std::pair(0, 0);
}

std::vector<NextGift> PotholingEvent::AllGifts() const {
    std::vector<NextGift> gifts;
    for (int floor = 0; floor < kFloors; ++floor)
        gifts.push_back({{Chosen(floor)}, StateOf(floor)});
    return gifts;
}

float PotholingEvent::Depth() const {
    auto [points, needed] = Goal();
    // Needs a run. Level 2 with 1 of 4 points gives 2.25; at the bottom the needed points are 0
    // and the fraction is left out.
    return float(run->rewardLevel) + (needed ? float(points) / float(needed) : 0);
}

RewardCell::State PotholingEvent::StateOf(int floor) const {
    // The list holds floors from 1, the argument counts from 0. Taken is tested before Ready,
    // since a taken floor is also one that was reached.
    return !run ? RewardCell::Waiting : Holds(run->getRewardList, floor + 1) ? RewardCell::Taken : floor < run->rewardLevel ? RewardCell::Ready : RewardCell::Waiting;
}

bool PotholingEvent::HasReward() const {
    for (int floor = 0; run && floor < run->rewardLevel; ++floor)
        if (StateOf(floor) == RewardCell::Ready)
            return true;
    return false;
}

// What another event puts in the gift's place comes first.
std::vector<ItemReawrdInfo> PotholingEvent::Choices(int floor) const {
    const PotholingLevelInfo& row = *s_floors.Rows().at(size_t(floor));
    std::vector<ItemReawrdInfo> choices = Replaced::Or({}, kId, floor + 1);
    for (const std::string& reward : {row.reward1, row.reward2, row.reward3, row.reward4, row.reward5})
        std::ranges::copy(Rewards::Read(reward), std::back_inserter(choices));
    // Added without a condition, so the list isn't empty and callers may use front().
    choices.push_back({ToInt(GiftTrack::ForSeason(Split(row.rewardSea, ','))), ToInt(row.rewardSeaNum)});
    return choices;
}

ItemReawrdInfo PotholingEvent::Chosen(int floor) const {
    auto chosen = run && floor < int(run->chosedList.size()) ? Rewards::Read(run->chosedList[size_t(floor)]) : std::vector<ItemReawrdInfo>();
    // An entry that yields no gift falls back to the first offer.
    return chosen.empty() ? Choices(floor).front() : chosen.front();
}

bool PotholingEvent::HasChosen(int floor) const {
    const ItemReawrdInfo first = Choices(floor).front(), chosen = Chosen(floor);
    // Whoever picks the first offer on purpose therefore counts as not having chosen.
    return chosen.itemId != first.itemId || chosen.itemNum != first.itemNum;
}

void PotholingEvent::Choose(int floor, const ItemReawrdInfo& gift) {
    if (!run || StateOf(floor) == RewardCell::Taken || floor >= int(run->chosedList.size()))
        return;
    // Written as "1720,1", the form that Rewards::Read takes apart in Chosen.
    run->chosedList[size_t(floor)] = ToText(gift.itemId) + "," + ToText(gift.itemNum);
    Changed();
}

void PotholingEvent::Take(int floor) {
    // Doesn't look whether the floor is ready or already noted; callers test StateOf first.
    run->getRewardList.push_back(floor + 1);
    Changed();
}

void PotholingEvent::PayRest() {
    std::vector<ItemReawrdInfo> gifts;
    for (int floor = 0; floor < kFloors; ++floor)
        if (StateOf(floor) == RewardCell::Ready) {
            // Marked as taken and saved before anything is handed over. The choice itself stays,
            // so Chosen still finds it.
            Take(floor);
            gifts.push_back(Chosen(floor));
        }
    Rewards::Give(gifts);
}
