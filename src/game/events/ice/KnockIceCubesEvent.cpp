/*
 * Runs a timed event in which hammers knock blocks out of a wall of ice. Prepare fills the run and
 * builds the first wall, Knock spends a hammer and books what was found, and LeaveWall hands over
 * the prize of a cleared wall and puts up the next. Icebergs are first counted in kuangNum, then
 * sent to the map one at a time, and Ending turns the remainder into other items. Points also feed
 * a team total, which opens the way to a place whose prize can be taken once after the end. All
 * these steps share the state in run.
 */
#include "game/events/ice/KnockIceCubesEvent.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/FromButton.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/land/HourLimitItem.h"
#include "game/land/ItemCreateManager.h"
#include "game/ui/Guide.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"
#include "game/ui/TestCtl.h"

static Table<PassLevel> s_levels("knockIceCubesLevelList", "acitivtyExcel");
static Table<KnockIceCubesRankRewardInfo> s_places("knockIceCubesRankRewardList", "acitivtyExcel");

static const bool s_model = Models::Add<KnockIceCubesEvent>();
// His Majesty gives presents.
static const bool s_class = ItemCreateManager::items.OfIds({"11728"}, Use<HourLimitItem>);

KnockIceCubesEvent& KnockIceCubesEvent::Instance() {
    static KnockIceCubesEvent event;
    return event;
}

KnockIceCubesEvent::KnockIceCubesEvent()
    : PassEvent({.order = 53, .ids = {kId}, .length = 4 * Clock::kDay, .window = 302400, .level = 8, .duringIslandGuide = true,
                 .dialog = "OpenKnockIceCubesDlg", .popup = 59, .story = 3901, .rest = "KnockIceCubesEndDlg",
                 .button = "knockIceCubesBtn", .place = 53, .removed = {kIcebergs}, .changed = {"248"}},
                "knockicecubesdata", {87, "knockIceCubesData"}) {
    // A stored run whose wall isn't whole gets a new one, built as an ordinary wall and not as the
    // lesson. Testing run first keeps Wall() from reaching into a run that isn't there.
    run.onRead.Add([this] {
        if (run && !Wall().IsWhole())
            Wall().Build(false);
    });
    EventItems::Explain({"248"}, "KnockIceCubesShowDlg");
    Hooks::eachSecond.Add(this, [this] { AskForPlaces(); });
    // Who hasn't looked behind the button is called when there are hammers to try.
    Hooks::tiLiSpent.Add(kId + 1, {MapKind::Main, MapKind::Island}, [this](int) {
        if (IsOpen() && IsNews())
            ShowPopup();
    });
}

void KnockIceCubesData::AfterLoad() {
    // The order matters: isWuxian picks the upper bound of level, and level gives the side of the
    // wall. With a side of 5, blocks 0 to 24 stay and block 25 is dropped.
    isWuxian = std::clamp(isWuxian, 0, 1);
    level = std::clamp(level, 0, (isWuxian ? IceWall::kAgain : IceWall::kOnce) - 1);
    addTili = std::clamp(addTili, 0, 10000);
    kuangNum = std::clamp(kuangNum, 0, 100);
    int size = level + IceWall::kSmallest;
    std::erase_if(knockedIceCubes, [=](int block) { return block < 0 || block >= size * size; });
}

const std::vector<Rec<PassLevel>>& KnockIceCubesEvent::Levels() const { return s_levels.Rows(); }

void KnockIceCubesEvent::Prepare(const ActivityServerInfo& entry) {
    run->cuizinum = 2;
    run->activity_id = entry.id ? entry.id : kId;
    run->addTili = ToInt(entry.activity_param);
    // Has to be set before the wall is built, because IsLesson reads guidStep. The comparison
    // stores 1 or 0.
    run->guidStep = Store::Int(kLesson) < kLearnt;  // also for who left it in the middle of an earlier run
    Wall().Build(IsLesson());
}

void KnockIceCubesEvent::Begun() {
    constexpr int kKnockKnock = 92114;
    CallFromButton(*this, kKnockKnock);
}

// The button knocks from inside, and the player is curious or isn't.
void KnockIceCubesEvent::ShowPopup() const {
    if (IsOver() || IsCurious())
        PassEvent::ShowPopup();
}

bool KnockIceCubesEvent::IsCurious() const {
    constexpr int kFirstHammers = 2, kCurious = 50;
    // Hammers beyond the first two count at their price in stamina, plus what is gathered towards
    // the next. At a price of 20, four hammers and 10 gathered make 2 * 20 + 10 = 50, which is
    // enough; three hammers and 10 make only 30. Used hammers drop out of the sum.
    return (run->cuizinum - kFirstHammers) * run->addTili + run->useTili >= kCurious;
}

// Knocks

bool KnockIceCubesEvent::IsLesson() const { return run->guidStep == 1 && run->level == 0 && run->isWuxian == 0; }

IceWall::Found KnockIceCubesEvent::Knock(int block) {
    constexpr int kPoints = 3;
    IceWall::Found found = IsOpen() && hammers.Held() > 0 ? Wall().Knock(block, IsLesson()) : IceWall::Found();
    // Without a broken block no hammer is used and no points are given.
    if (!found.broke)
        return found;
    run->cuizinum += found.item == IceWall::kHammer;
    run->kuangNum += found.item == IceWall::kIceberg;
    hammers.Use();
    // An iceberg isn't granted here: it was counted in kuangNum above and reaches the land through
    // SendIceberg.
    if (int item = ToInt(found.item); item > 0 && found.item != IceWall::kIceberg)
        Rewards::Grant({{item, 1}});
    AddPoints(kPoints);
    // Saves the run, so the counters changed above are stored with the points.
    AddTotalPoints(kPoints);
    return found;
}

std::vector<ItemReawrdInfo> KnockIceCubesEvent::LeaveWall() {
    if (!HasRun() || !Wall().IsDown())
        return {};
    // Read before Next, which moves the run on to another wall and so to another row.
    std::vector<ItemReawrdInfo> prize = IceWall::PrizeOf(Wall().Row());
    Wall().Next();
    run.Save();
    return prize;
}

// Icebergs

static Guide& Harvest() {
    constexpr int kItRanAway = 23911;
    static Guide guide(Guide::Kept("icebergGuide"), [] { return KnockIceCubesEvent::Instance().IsOpen(); }, {
        {.mark = 1, .find = [] {
            auto* board = ItemCreateManager::Instance();
            Object* iceberg = board ? board->GetItemByItemId(IceWall::kIceberg) : nullptr;
            return iceberg ? EventItems::Spot(*iceberg) : nullptr;
        }, .text = kItRanAway}});
    return guide;
}

// Only tells what could come now; the count goes down in SendIceberg, so asking repeatedly costs
// nothing.
std::string KnockIceCubesEvent::NextIceberg() const { return run->kuangNum > 0 && !PopupQueue::MapCovered() ? IceWall::kIceberg : ""; }

void KnockIceCubesEvent::SendIceberg() {
    // Relies on NextIceberg having seen a count above zero, as nothing is checked here.
    --run->kuangNum;
    run->kuangStartTime = Clock::Now();
    run.Save();
    Harvest().Begin();
}

// Those that haven't got there melt to a few eggs, which become what eggs become.
void KnockIceCubesEvent::Ending() {
    PassEvent::Ending();
    constexpr int kEggs = 3;
    // The exchange empties the count while reading it, so the same icebergs can't melt twice. Four
    // of them give 12 items, none gives an empty list.
    std::vector<std::string> melted(size_t(std::exchange(run->kuangNum, 0) * kEggs), "11721");
    EventItems::Deliver(melted);
    run.Save();
}

// The team

void KnockIceCubesEvent::AddTotalPoints(int points) {
    // Both knocks and merged penguins end up here, the latter with the item's eatExp.
    run->totalPoints += points;
    run.Save();
    Report();
}

int64_t KnockIceCubesEvent::TimeToJoin() const {
    constexpr int64_t kTooLate = 28799;
    // Joining closes before the event does: with 36000 left there are 7201 to join, and from 28799
    // down the result stays 0.
    return std::max<int64_t>(0, LeftTime() - kTooLate);
}

bool KnockIceCubesEvent::MayJoin() const {
    // Both conditions must hold. At 3 points a knock, six knocks give 18 and aren't enough, while
    // the seventh makes 21.
    return TimeToJoin() > 0 && run->totalPoints >= kPointsToJoin;
}

JoinTeamInfo KnockIceCubesEvent::Entry() const {
    JoinTeamInfo entry;
    entry.activity_id = run->activity_id;
    entry.activity_number = kId;
    entry.flag = 1;
    return entry;
}

std::vector<ItemReawrdInfo> KnockIceCubesEvent::PrizeOf(int place) {
    constexpr int kLast = 10;
    // Places after the tenth get nothing, whatever the last row of the table offers. The two lists
    // are matched by position: "2075;2015" with "20;300" means 20 of 2075 and 300 of 2015.
    Rec<KnockIceCubesRankRewardInfo> row = place <= kLast ? Team::PrizeOf(s_places.Rows(), place) : nullptr;
    return row ? Rewards::Of(Split(row->reward, ';'), Split(row->num, ';')) : std::vector<ItemReawrdInfo>();
}

std::vector<ItemReawrdInfo> KnockIceCubesEvent::PlacePrize() const {
    return IsOver() && PlacesStand() && run->teamId && !run->isGetRankReward ? PrizeOf(run->curRank) : std::vector<ItemReawrdInfo>();
}

std::vector<ItemReawrdInfo> KnockIceCubesEvent::TakePlacePrize() {
    // Fetched before the flag is set, since PlacePrize is empty from then on. An empty prize
    // leaves the flag alone, so asking too early doesn't use up the claim.
    std::vector<ItemReawrdInfo> prize = PlacePrize();
    run->isGetRankReward |= !prize.empty();
    SaveTrack();
    return prize;
}

void KnockIceCubesEvent::PayRest() {
    Rewards::Give(LeaveWall());
    Rewards::Give(TakePlacePrize());
    PassEvent::PayRest();
}

std::vector<ItemReawrdInfo> KnockIceCubesEvent::Left() const {
    constexpr int kHammer = 53001;
    return {{kHammer, run ? run->cuizinum : 0}};
}

static const bool s_row = TestCtl::Add(6, {"ice/button", "+10", [](const std::string&) {
    KnockIceCubesEvent::Instance().hammers.Add(10);
    return KnockIceCubesEvent::Instance().HasRun();
}});
