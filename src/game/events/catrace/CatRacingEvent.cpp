/*
 * Runs a chain of stamina races against drawn rivals. Prepare draws the rivals for the whole chain
 * and starts a race; BeginRace fixes in advance when the rivals move and how far, so StaminaOf can
 * tell their progress from the clock alone. The player advances through Run as stamina is spent.
 * Standings() is more than a query: it enters finishers in getReward, from which Place() and the
 * prize follow. TakePrize then starts the next race or marks the chain as over.
 */
#include "game/events/catrace/CatRacingEvent.h"

#include <algorithm>
#include <array>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/GiftTrack.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/core/rows/ZooRows.h"
#include "game/player/avatars/HeadModel.h"
#include "game/ui/DialogManager.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/Rewards.h"
#include "game/ui/SideButtons.h"

static Table<CatRacingLevelInfo> s_races("catRacingLevelList", "acitivtyExcel");

static const bool s_model = Models::Add<CatRacingEvent>();

CatRacingEvent& CatRacingEvent::Instance() {
    static CatRacingEvent event;
    return event;
}

int CatRacingEvent::Races() { return int(s_races.Rows().size()); }

static const CatRacingLevelInfo& RowOf(int race) {
    return *s_races.Rows().at(size_t(std::clamp(race, 1, CatRacingEvent::Races())) - 1);
}

static std::vector<int>& Timetable(CatRacingData& run, int rival) {
    // Rivals count from 1, so rival 1 is at index 0. The reference matters, because BeginRace
    // writes the new table through it.
    return *std::array{&run.playero, &run.playert, &run.playerf, &run.players}.at(size_t(rival) - 1);
}

CatRacingEvent::CatRacingEvent()
    : EventOf({.order = 63, .ids = {kId}, .length = Clock::kDay, .window = 84600, .dialog = "OpenCatRacingDlg", .popup = 75,
               .button = "catRacingBtn", .place = 63},
              "catracingdata", {108, "catRacingData"}) {
    run.onRead.Add([this] {
        if (!run)
            return;
        run->level = std::clamp(run->level, 1, Races());
        run->useTili = std::max(run->useTili, 0);
        // A goal stored higher than the table's is lowered to it; a lower one is kept.
        run->needTili = std::min(run->needTili, RowOf(run->level).needTili);
        run->lastTili.resize(kRivals + 1);
        std::erase(run->playerList, nullptr);
        std::erase_if(run->getReward, [](int id) { return id < 1 || id > kPlayer; });
        // Standings() picks rivals from this list by race and number and would throw if it were
        // too short, so a short list is drawn anew as a whole.
        if (int(run->playerList.size()) < kRivals * Races())
            DrawRivals();
    });
    constexpr Some<MapKind> kMaps{MapKind::Main, MapKind::Island};
    Hooks::tiLiSpent.Add(kMaps, [this](int stamina) { Run(stamina); });
    EventItems::StaminaFlies(kId, "catRacingicon", kMaps, [this] { return IsOpen() && !Place(); });
    SideButtons::Add({"landbtn", 63, "catRacingBtn", [this] { return IsOpen(); }});
}

// The run that was won to its end stays until its day is over.
bool CatRacingEvent::HasPlayed(int64_t start) const {
    return run && (run->openTime == start || Clock::Since(run->openTime) < Clock::kDay);
}

void CatRacingEvent::Prepare(const ActivityServerInfo&) {
    DrawRivals();
    BeginRace();
}

// Nobody runs twice, as long as there are enough of them.
void CatRacingEvent::DrawRivals() {
    std::vector<Rec<RandomPlayerInfo>> all = ZooRows::randomPlayerList();
    run->playerList.clear();
    for (size_t i = 0; i < size_t(kRivals * Races()); ++i) {
        // Past the end it starts over: with 3 names, i = 3 comes back to slot 0. Slots before next
        // are used up in this round, so drawing from next onward repeats nobody until the names
        // run out.
        size_t next = i % all.size();
        std::swap(all[next], all[size_t(Random::Range(int(next), int(all.size())))]);
        run->playerList.push_back(all[next]);
    }
}

// One number out of each stretch between two cuts, "0,30,60"
static std::vector<int> DrawBetween(const std::string& cuts, int above) {
    std::vector<int> drawn;
    auto at = Split(cuts, ',');
    // Cuts "0,30,60" with above 1 give one number from 1 to 30 and one from 31 to 60; with above
    // 0, one from 0 to 30 and one from 30 to 60. Three cuts make two numbers, a single cut none.
    for (size_t i = 1; i < at.size(); ++i)
        drawn.push_back(Random::Range(ToInt(at[i - 1]) + above, ToInt(at[i]) + 1));
    return drawn;
}

void CatRacingEvent::BeginRace() {
    // The level goes up before the row is read. Callers must be done with the old race, as its
    // stamina, finishers and timetables are overwritten below.
    const CatRacingLevelInfo& row = RowOf(++run->level);
    run->useTili = 0;
    run->needTili = row.needTili;
    run->startTime = Clock::Now();
    run->playNameAni = true;
    run->getReward.clear();
    run->lastTili.assign(kRivals + 1, 0);
    run->randomTime = DrawBetween(row.refreshTime, 1);
    int rival = 0;
    for (const std::string* cuts : {&row.playerOne, &row.playerTwo, &row.playerThree, &row.playerFour})
        Timetable(*run, ++rival) = DrawBetween(*cuts, 0);
}

int CatRacingEvent::StaminaOf(int rival) const {
    constexpr int64_t kMinute = 60;
    const int64_t ran = Clock::Since(run->startTime);
    const std::vector<int>& table = Timetable(*run, rival);
    size_t stage = 0;
    // Finds the last moment that has passed. With moments at minutes 20 and 45, minute 30 gives
    // stage 0 and minute 50 stage 1. A table with fewer entries than moments stays at its last
    // one.
    for (size_t i = 0; i < run->randomTime.size(); ++i)
        if (ran >= run->randomTime[i] * kMinute)
            stage = i;
    return table.empty() ? 0 : table[std::min(stage, table.size() - 1)];
}

// A name of the player's own, from now on
static const std::string& NameOfPlayer() {
    constexpr int kLetters = 6;
    PlayInfo& profile = *GameData::Instance().playInfo;
    if (!profile.playerName.empty())
        return profile.playerName;
    if (CommondInfo::loginInfo)
        profile.playerName = CommondInfo::loginInfo->nickname;
    if (profile.playerName.empty()) {
        std::string letters = "0123456789abcdefghijklmnopqrstuvwxyzABCDEFGHIJKLMNOPQRSTUVWXYZ";
        // Six swaps are enough for six letters: a letter is drawn from those not yet placed, so
        // none comes twice.
        for (int i = 0; i < kLetters; ++i)
            std::swap(letters[size_t(i)], letters[size_t(Random::Range(i, int(letters.size())))]);
        profile.playerName = "Player_" + letters.substr(0, kLetters);
    }
    GameData::Instance().playInfo.Save();
    return profile.playerName;
}

static CatRacingEvent::Runner Player() {
    const HeadModel& heads = HeadModel::Instance();
    Rec<HeadKuangInfo> frame = heads.GetHeadKuangInfoById(heads.stateInfo->usedHKId);
    return {CatRacingEvent::kPlayer, NameOfPlayer(), heads.GetCurrentIcon(), frame ? frame->pic : "touxiangkuang_0"};
}

std::vector<CatRacingEvent::Runner> CatRacingEvent::Standings() {
    std::vector<Runner> runners{Player()};
    runners.front().useTili = run->useTili;
    for (int rival = 1; rival <= kRivals; ++rival) {
        // Rivals are stored race by race: with four to a race, rival 3 of race 2 is at index 4 * 1
        // + 3 - 1 = 6.
        const RandomPlayerInfo& who = *run->playerList.at(size_t(kRivals * (run->level - 1) + rival - 1));
        runners.push_back({rival, who.name, who.headImg, who.headKImg, StaminaOf(rival)});
    }
    const size_t home = run->getReward.size();
    // The player stands first in this loop, so if a rival is found at the goal in the same call,
    // the player gets the better place. Places follow the order of entry and do not shift later.
    for (Runner& runner : runners) {
        if (runner.useTili >= run->needTili && !Holds(run->getReward, runner.id))
            run->getReward.push_back(runner.id);
        auto place = std::ranges::find(run->getReward, runner.id);
        runner.ranking = place == run->getReward.end() ? 0 : int(place - run->getReward.begin()) + 1;
    }
    if (run->getReward.size() != home)
        run.Save();
    // Finishers come first, by place, and the others follow by stamina. A ranking of 0 means still
    // running, so comparing 2 with 0 puts the finisher ahead.
    std::ranges::stable_sort(runners, [](const Runner& one, const Runner& other) {
        if (one.ranking && other.ranking)
            return one.ranking < other.ranking;
        return one.ranking || other.ranking ? one.ranking > other.ranking : one.useTili > other.useTili;
    });
    return runners;
}

int CatRacingEvent::Seen(const Runner& runner) {
    // The player's id leaves remainder 0 and uses slot 0. If 30 was stored and the runner is at
    // 50, this call returns 30 and the next one 50.
    int& last = run->lastTili.at(size_t(runner.id % kPlayer));
    if (last == runner.useTili)
        return last;
    int before = std::exchange(last, runner.useTili);
    run.Save();
    return before;
}

std::pair<int, int> CatRacingEvent::Goal() const { return HasRun() ? std::pair(run->useTili, run->needTili) : std::pair(0, 0); }

void CatRacingEvent::Run(int stamina) {
    if (!IsOpen() || stamina < 1)
        return;
    run->useTili = std::min(run->useTili + stamina, run->needTili);
    // Called for its effect, not its result: it enters the player in getReward, on which Place()
    // below depends.
    Standings();
    run.Save();
    GiftTrack::changed();
    if (Place())
        ShowNow();
}

// Prizes

int CatRacingEvent::Place() const {
    if (!HasRun())
        return 0;
    auto place = std::ranges::find(run->getReward, kPlayer);
    return place == run->getReward.end() ? 0 : int(place - run->getReward.begin()) + 1;
}

int CatRacingEvent::Counted() {
    // Runners still on their way count too: the player may be third here while Place() is 0.
    auto runners = Standings();
    return int(std::ranges::find(runners, kPlayer, &Runner::id) - runners.begin()) + 1;
}

std::vector<ItemReawrdInfo> CatRacingEvent::PrizeOf(int place) const {
    constexpr int kLast = 3;  // all who come later get the same
    const CatRacingLevelInfo& row = RowOf(run->level);
    place = std::min(place, kLast);
    auto [own, season] = std::array{std::pair(row.rankOne, row.seasonOne), std::pair(row.rankTwo, row.seasonTwo),
                                    std::pair(row.rankThree, row.seasonThree)}.at(size_t(place) - 1);
    auto prize = Replaced::Or(Rewards::Read(own), place, run->level);
    if (!season.empty())
        std::ranges::copy(Rewards::Read(GiftTrack::ForSeason(Split(season, ';'))), std::back_inserter(prize));
    return prize;
}

std::vector<ItemReawrdInfo> CatRacingEvent::TakePrize() {
    if (!Place())
        return {};
    // Worked out before BeginRace, which raises the level and empties getReward; afterwards the
    // place and the row would be gone.
    auto prize = PrizeOf(Place());
    if (run->level < Races())
        BeginRace();
    else
        run->gameOver = true;
    run.Save();
    SideButtons::Update();
    GiftTrack::changed();
    return prize;
}

// Whoever left before they had taken it gets it now, and is called to the next race.
void CatRacingEvent::BoardStands() {
    // Place() is asked again when the queue gets to it, as the prize may have been taken in the
    // meantime.
    if (Place())
        PopupQueue::OpenDiaogByName("racePrize", 0, [this] { return Place() ? DialogManager::Open("CatRacingReward") : nullptr; });
}

void CatRacingEvent::PayRest() { Rewards::Give(TakePrize()); }
