/*
 * Keeps the monthly pass: which season runs, its points and levels, the surprises after the last
 * level, and what is paid for. Begin makes a run from a calendar entry, and GoOn chooses the one
 * to continue when the state is read. Points come in through AddPoints, which turns them into
 * levels and surprises, saves, and tells those who listen to GiftTrack::changed. The gifts come
 * from tables and depend on the season and on whether the player had its costume at the start.
 * Much here takes a run for granted, so the public ways in check Run() first.
 */
#include "game/shop/passes/MonthlyPass.h"

#include <algorithm>
#include <map>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/View.h"
#include "game/calendar/ChooseRun.h"
#include "game/calendar/LatePass.h"
#include "game/core/Calendar.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/core/Texts.h"
#include "game/events/costumes/Wardrobe.h"
#include "game/life/tasks/DailyTaskModel.h"
#include "game/net/Purchases.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/QuestionDlg.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"
#include "game/ui/TestCtl.h"

constexpr int kFirstTurn = 3001, kLastTurn = 3014;

namespace {
// Gifts have an entry for each season.
struct MonthlyPassReward {
    int level = 0;
    int needscore = 0;
    std::string normalrewards, normalrewardnums, payrewards, payrewardnumls;
    RECORD(MonthlyPassReward, level, needscore, normalrewards, normalrewardnums, payrewards, payrewardnumls);
};
}
static Table<MonthlyPassReward> s_levels("monthlyPassRewards", "acitivtyExcel");
static KeyedTable s_passes("montyLyConfigs", &MontyLyConfig::activityid, "acitivtyExcel");

static const bool s_model = Models::Add<MonthlyPass>();
// This gift is a switch and not a number: it sets a flag in the run, whatever the amount, and the
// hook passCutsBuildTime reads it. Without a run it has no effect.
static const bool s_faster = Rewards::AddCurrency(MonthlyPass::kFasterBuilding, [](int) {
    auto& pass = MonthlyPass::Instance();
    if (!pass.Run())
        return;
    pass.state->monthlyPassInfo->reducetimecd = true;
    pass.state.Save();
});
// One that comes when it has nothing more to open, or once more, is for the next pass.
static const bool s_pass = Purchases::AddOffer("monthlyPass", [](const std::string&) {
    auto& pass = MonthlyPass::Instance();
    // A purchase that can still open levels goes to this pass. Otherwise it is noted as owed, and
    // Begin redeems it for the next run.
    if (LatePass::Levels(pass) > 0)
        pass.BuyPass();
    else
        PassTrack::OwePass(MonthlyPass::kId);
});

void MonthlyPassInfo::AfterLoad() {
    constexpr int kMostSurprises = 100;  // in a month
    // Saved numbers may be anything. From here on the code counts on them not being negative, for
    // instance where curlevel is an index into the levels.
    for (int* number : {&curscore, &curlevel, &maxscoreuse, &remaintime, &activitylandscore})
        *number = std::clamp(*number, 0, 100000000);
    rewardtimes = std::clamp(rewardtimes, 0, kMostSurprises);
    curscore = std::min(curscore, MonthlyPass::kMostAWeek);
    // Later code uses the row of a task without asking, so states that are empty or whose row has
    // gone are dropped here.
    std::erase_if(monthlyPassTaskStates, [](const auto& task) { return !task || !MonthlyPass::TaskOf(task->id); });
}

static void GoOn(MonthlyPass& pass) {
    auto& state = pass.state;
    // The chooser is told how to read the start and the length of a run, and accepts those whose
    // season the table knows.
    const bool changes = ChooseRun(state, state->monthlyPassInfo, &MonthlyPassInfo::opentime, [](const auto& run) { return run.remaintime; },
                                   [](const auto& run) { return bool(s_passes.Find(run.actid)); });
    // The season follows the run that was chosen. Without a run the last one stays, and with it
    // the layout and the picture of the points.
    if (pass.Run())
        state->activityid = pass.Run()->actid;
    if (changes)
        state.Save();
}

MonthlyPass& MonthlyPass::Instance() {
    static MonthlyPass pass;
    return pass;
}

MonthlyPass::MonthlyPass()
    : TimedEvent({.order = 300, .ids = {kId, 4001, 4002, 4003, 4004, kTrial}, .level = 9,
                  .mayBegin = [this] { return NextTurn() != 0 || !Calendar::Begun(kId, 7 * Clock::kDay); }, .dialog = "OpenMonthlyDlg",
                  .popup = 7300, .farewell = true, .button = "monthlypassbtn", .place = 300}) {
    // The order counts: the run has to be chosen before FollowTables asks for it.
    state.onRead.Add([this] { GoOn(*this); });
    state.onRead.Add([this] { FollowTables(); });
    Hooks::monthlyPassTask.Add(this, [this](int type, int count) { Count(type, count); });
    Hooks::passCutsBuildTime.Add(this, [this] { return Run() && Run()->reducetimecd; });
    Hooks::newDay.Add(this, [this] { DrawTasks(); });
    // Gives back the week's share of points that AddPoints lets through after the last level.
    Hooks::newWeek.Add(this, [this] {
        if (!Run())
            return;
        state->monthlyPassInfo->maxscoreuse = 0;
        state.Save();
    });
    // The avatar of a season belongs to whoever owns its costume, with or without a run.
    Hooks::addAvatars.Add(this, [] {
        for (const auto& config : s_passes.Rows())
            if (GameData::Instance().playInfo->HasDressId(config->dressId))
                HeadModel::Instance().AddInfoToList(config->rewardicon);
    });
}

// Runs

int64_t MonthlyPass::OpenTime() const { return state->monthlyPassInfo ? state->monthlyPassInfo->opentime : 0; }

int64_t MonthlyPass::Length() const { return state->monthlyPassInfo ? state->monthlyPassInfo->remaintime : 0; }

// It can be joined for a week, unless it is shorter.
int64_t MonthlyPass::WindowOf(int id) const {
    Rec<ActivityServerInfo> entry = Calendar::Find(id);
    // A pass of 28 days can be joined for 7, one of 3 days for 3. Without an entry the window is
    // 0.
    return entry ? std::min(7 * Clock::kDay, ToInt(entry->activity_param) * Clock::kDay) : 0;
}

void MonthlyPass::MoveStart(int64_t now) {
    state->monthlyPassInfo->opentime = now;
    state.Save();
}

// Those that haven't come yet, in their order; then the rarest whose costume is still to be won.
int MonthlyPass::NextTurn() const {
    const MonthlyOpenTime* next = nullptr;
    // A season without an entry comes at once, in the order of the numbers. If all have one, the
    // fewest openings decide among those that aren't complete: with 2, 1 and 1 it is the second,
    // as a tie leaves the earlier one. When all are complete the result is 0, and mayBegin refuses
    // a new run.
    for (int id = kFirstTurn; id <= kLastTurn; ++id) {
        auto turn = First(state->monthlyOpenTimes, [=](const auto& known) { return known->id == id; });
        if (!turn)
            return id;
        if (!turn->iscomplete && (!next || turn->opentimes < next->opentimes))
            next = turn.get();
    }
    return next ? next->id : 0;
}

void MonthlyPass::Begin(int64_t start, const ActivityServerInfo& entry) {
    auto run = std::make_shared<MonthlyPassInfo>();
    // The regular pass takes its season from NextTurn and the trial the first one; with other
    // entries the number of the activity is the season itself.
    run->actid = entry.activity_number == kId ? NextTurn() : entry.activity_number == kTrial ? kFirstTurn : entry.activity_number;
    run->opentime = start;
    run->remaintime = int(ToInt(entry.activity_param) * Clock::kDay);
    // Just the regular pass counts as a turn. Trials and the seasons with their own numbers leave
    // the rotation as it is.
    if (entry.activity_number == kId) {
        auto turn = First(state->monthlyOpenTimes, [&](const auto& known) { return known->id == run->actid; });
        if (!turn) {
            turn = std::make_shared<MonthlyOpenTime>(MonthlyOpenTime{.id = run->actid});
            state->monthlyOpenTimes.push_back(turn);
        }
        ++turn->opentimes;
    }
    state->monthlyPassInfo = run;
    // Has to be set before the next line, since Config looks up the season by it.
    state->activityid = run->actid;
    // Fixed for the whole run. If it were asked anew, winning the costume would turn that same
    // gift into a royal box.
    run->hadCostume = Config() && GameData::Instance().playInfo->HasDressId(Config()->dressId);
    // Redeems a pass that was bought when there was nothing to open.
    run->isvip = TakeOwedPass(kId);
    // The tasks must exist before the count below can reach one of them.
    DrawTasks();
    if (DailyTaskModel::Instance().dailyStateInfo->_taskAllComplete)  // before the pass began
        Count(MonthlyTask::DailyList, 1);
}

void MonthlyPass::FollowTables() {
    if (Run())
        PassTrack::FollowTables();
}

void MonthlyPass::ChangCurrBg() {
    // Replaces the whole state, with the turns of all seasons, and not just the run.
    state = std::make_shared<MonthlyPassState>();
    Store::Delete("monthlypassdata");
    SideButtons::Update();
}

void MonthlyPass::Forget() {
    // Drops the run and lets GoOn look for another. The save is needed because GoOn writes only if
    // its choice changes something.
    state->monthlyPassInfo = nullptr;
    GoOn(*this);
    state.Save();
}

Rec<MontyLyConfig> MonthlyPass::Config() const { return s_passes.Find(state->activityid); }
// Before the first season activityid may be lower than 3001, and then the points of 3001 stand in,
// as "pass3001".
std::string MonthlyPass::PointsId() const { return "pass" + ToText(std::max(kFirstTurn, state->activityid)); }

// Levels

// What a table can't name: the costume is the pass's own, or a royal box for who has it already, and stamina is stamina.
static std::string Meant(const std::string& item, const MontyLyConfig& pass, bool hadCostume) {
    constexpr const char *kCostume = "9983", *kDailyStamina = "9984";
    // The id is built from an offset and the dress of the season, so one row of the table serves
    // all seasons.
    if (item == kCostume)
        return hadCostume ? ItemIds::royalBox : ToText(Wardrobe::kCostumes + pass.dressId);
    return item == kDailyStamina ? ItemIds::stamina : item;
}

static std::vector<Rec<PassLevel>> LevelsOf(const MontyLyConfig& pass, bool hadCostume) {
    constexpr const char* kStaminaADay = "30";
    std::vector<Rec<PassLevel>> levels;
    // Turns the table into the form of the shared track: the plain row as it stands, the golden
    // one with its placeholders resolved. The level with the daily stamina gets 30, whatever
    // number the table has.
    for (const auto& row : s_levels.Rows())
        levels.push_back(std::make_shared<PassLevel>(PassLevel{
            .id = row->level, .needJf = row->needscore, .rewardItem1 = row->normalrewards, .rewardNum1 = row->normalrewardnums,
            .rewardItem2 = Meant(row->payrewards, pass, hadCostume),
            .rewardNum2 = row->level == MonthlyPass::kStaminaLevel ? kStaminaADay : row->payrewardnumls}));
    return levels;
}

const std::vector<Rec<PassLevel>>& MonthlyPass::Levels() const {
    // Built once for each season and each answer about the costume. References into a map stay
    // valid when others are added, so callers may hold on to a list.
    static std::map<std::pair<int, bool>, std::vector<Rec<PassLevel>>> passes;
    bool hadCostume = state->monthlyPassInfo && state->monthlyPassInfo->hadCostume;
    auto& levels = passes[{state->activityid, hadCostume}];
    // An empty list is tried again next time, so asking before the season is known does no harm.
    if (Rec<MontyLyConfig> pass = Config(); pass && levels.empty())
        levels = LevelsOf(*pass, hadCostume);
    return levels;
}

int MonthlyPass::LevelWith(const std::string& golden) {
    // Compares with the raw text of the table, before Meant replaces it. The item has to be there,
    // as the result isn't checked.
    return s_levels.First([&](const MonthlyPassReward& row) { return row.payrewards == golden; })->level;
}

PassTrack::Fields MonthlyPass::State() const {
    // Needs a run; the track's own methods work on its fields through this.
    MonthlyPassInfo& run = *state->monthlyPassInfo;
    return {run.curscore, run.curlevel, run.normallevelRewardStates, &run.payviprewardStates, &run.isvip};
}

// One whose costume is won doesn't come again.
void MonthlyPass::SaveTrack() {
    const MonthlyPassInfo& run = *state->monthlyPassInfo;
    // A season is complete when the golden gift of the last level is taken, not when the level is
    // reached. Once set, the mark stays, also in later runs of other seasons.
    for (const auto& turn : state->monthlyOpenTimes)
        turn->iscomplete |= turn->id == run.actid && Holds(run.payviprewardStates, kLevels);
    state.Save();
    GiftTrack::changed();
}

void MonthlyPass::AddPoints(int points) {
    if (!Run() || points < 1)
        return;
    MonthlyPassInfo& run = *state->monthlyPassInfo;
    // The week's limit holds after the last level and is checked before the points are added: one
    // point below it, a gain of 50 still counts in full.
    if (run.curlevel >= kLevels && run.maxscoreuse >= kMostAWeek)
        return;
    run.curscore += points;
    if (run.curlevel >= kLevels)
        run.maxscoreuse += points;
    // Levels are settled first, so that SaveTrack stores and announces the final state.
    PassLevels();
    SaveTrack();
}

void MonthlyPass::PassLevels() {
    MonthlyPassInfo& run = *state->monthlyPassInfo;
    // curlevel is the index of the next level: at 0 the first row gives the cost. After the last
    // row every surprise costs the same.
    auto needed = [&] { return run.curlevel < kLevels ? Levels().at(size_t(run.curlevel))->needJf : kForSurprise; };
    // One gain may pass several levels: with 35 points and costs of 10 and then 20, two are passed
    // and 5 points remain.
    for (int cost = needed(); run.curscore >= cost; cost = needed()) {
        run.curscore -= cost;
        // curlevel keeps growing after the last level, by one for each surprise, so it mustn't be
        // used as an index without the check above.
        if (++run.curlevel <= kLevels)
            run.activitylevels.push_back(run.curlevel);
        else
            ++run.rewardtimes;
        // What remains on reaching the last level already works towards surprises, so it counts
        // for the week. AddPoints couldn't do that, because the level was lower when the points
        // came in.
        if (run.curlevel == kLevels)
            run.maxscoreuse += run.curscore;
    }
}

void MonthlyPass::AddIslandPoints(int points) {
    if (!Run())
        return;
    // Counted twice: for the goal of the island, which the dialog shows beside it, and below for
    // the pass like other points.
    state->monthlyPassInfo->activitylandscore += points;
    AddPoints(points);
}

void MonthlyPass::ForgetIsland() {
    if (!Run())
        return;
    state->monthlyPassInfo->activitylandscore = 0;
    state.Save();
}

bool MonthlyPass::HasReward() const { return Run() && (AnyReady() || Run()->rewardtimes > 0); }

std::pair<int, int> MonthlyPass::Goal() const {
    // Two zeros without a run, so who divides by the need must guard against 0.
    if (!Run())
        return {};
    return AllPassed() ? std::pair(Run()->curscore, kForSurprise) : NextLevel();
}

// Surprises

const std::vector<int>& MonthlyPass::Surprises() {
    static const std::vector<int> items{1990, 2040, 2080, 2092, 20001, 20002, ItemIds::kLuckyChest, 1710};
    return items;
}

// The last one is rare.
ItemReawrdInfo MonthlyPass::TakeSurprise() {
    constexpr int kOften = 91;
    // Without a surprise the result is empty, and ClickSurprise tells that by the number of items.
    if (!Run() || Run()->rewardtimes < 1)
        return {};
    // Lowered and saved before the item is chosen. Nothing is handed out here: that is up to the
    // caller, who must not drop the result.
    --state->monthlyPassInfo->rewardtimes;
    state.Save();
    GiftTrack::changed();
    bool often = Random::Range(0, 100) < kOften;
    return {often ? Surprises()[size_t(Random::Range(0, int(Surprises().size()) - 1))] : Surprises().back(), 1};
}

void MonthlyPass::PayRest() {
    // Needs a run. The gifts of the levels come first, then the surprises; each call of
    // TakeSurprise lowers the count, which ends the loop.
    PayAll();
    std::vector<ItemReawrdInfo> surprises;
    while (Run()->rewardtimes > 0)
        surprises.push_back(TakeSurprise());
    // TakeSurprise has given them up already, so they are granted together here, and then fly from
    // the middle of the view.
    Rewards::Grant(surprises);
    Rewards::Fly(surprises, View::ShownNow().Centre());
}

static const bool s_row = TestCtl::Add(11, {"itemIcon/pass3001", "+10", [](const std::string& typed) {
    // Typed amounts below 10 still bring 10.
    MonthlyPass::Instance().AddPoints(std::max(10, TestCtl::Amount(typed, 0)));
    return MonthlyPass::Instance().HasRun();
}});

// It may be one that was paid for, so testers are asked first.
static const bool s_ends = TestCtl::Add(18, {"itemIcon/pass3001", "161002", [](const std::string&) {
    constexpr int kRemove = 1411, kSure = 150664;
    if (!MonthlyPass::Instance().HasRun())
        return false;
    // A yes removes more than the run: ChangCurrBg also clears which seasons have come and which
    // are complete.
    QuestionDlg::Ask(kRemove, Texts::Of(kSure), Texts::no, Texts::yes, [] { MonthlyPass::Instance().ChangCurrBg(); });
    return true;
}});
