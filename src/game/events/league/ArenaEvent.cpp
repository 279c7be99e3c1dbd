/*
 * Runs a season in which one of four kinds of work earns points, and settles it afterwards. The
 * constructor hooks Earn to building, merging, chests and stamina; Earn lets through only the
 * league of the current run, and AddPoints caps, saves and reports the score. Prepare copies the
 * player's level into the run, so the prizes of a season don't change when MoveOn stores the next
 * level. At the end TakePrize has to come before MoveOn, since HasPrize depends on MovesOn, which
 * is false from then on.
 */
#include "game/events/league/ArenaEvent.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "game/board/BaseItem.h"
#include "game/calendar/EventItems.h"
#include "game/core/EventManager.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/rows/StarRows.h"
#include "game/core/rows/ZooRows.h"
#include "game/events/WorkStars.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemPrefaScript.h"
#include "game/life/producers/ProducerItem.h"
#include "game/ui/Rewards.h"
#include "game/ui/TestCtl.h"

constexpr const char* kLevelKey = "arenaLevel";

static const bool s_model = Models::Add<ArenaEvent>();

ArenaEvent& ArenaEvent::Instance() {
    static ArenaEvent event;
    return event;
}

ArenaEvent::ArenaEvent()
    : EventOf({.order = 111, .ids = {Build, Merge, Chest, Stamina}, .length = 3 * Clock::kDay, .window = 2 * Clock::kDay, .level = 8,
               .dialog = "OpenArenaDlg", .popup = 1000, .button = "arenaBtn", .place = 111, .begins = EventType::OPENARENAEVENT,
               .ends = EventType::CLOSEARENAEVENT},
              "arenaActivityInfo", {37, "arenaActivityInfo"}) {
    run.onRead.Add([this] { Mend(); });
    Hooks::eachSecond.Add(this, [this] { AskForPlaces(); });

    ItemCreateManager::arrived.Add(Build, Came::Built, [this](const ItemInfo& info, Object* site) {
        Earn(Build, WorkStars::OfSite(info, info.needTime), *site->Get<BaseItem>());
    });
    ProducerItem::built.Add(Build, [this](ProducerItem& item, int seconds) {
        Earn(Build, StarRows::GetBuildActStarByTime(seconds), item);
    });
    // One arrival is offered to two leagues. Earn drops the one that isn't running, so the hooks
    // needn't check the season themselves.
    ItemCreateManager::arrived.Add(Merge, {Came::Made, Came::Begun}, [this](const ItemInfo& info, Object* made) {
        Earn(Merge, StarRows::GetMergeActStarById(ToInt(info.itemId)), *made->Get<BaseItem>());
        Earn(Chest, WorkStars::OfChest(info), *made->Get<BaseItem>());
    });
    ItemPrefaScript::emptied.Add(Chest, [this](ItemPrefaScript& chest) {
        Earn(Chest, StarRows::GetBoxActStarById(ToInt(chest.Info()->itemId), 1), chest);
    });
    BaseItem::tiLiUsed.Add(Stamina, MapKind::Main, [this](BaseItem& item, int stamina) {
        Earn(Stamina, stamina, item);
    });
    BaseItem::marks.Add(Build, MapKind::Main, [this](const BaseItem& item, std::vector<std::string>& pictures) {
        if (Pays(item))
            pictures.push_back("itemIcon/arenastar");
    });
}

// It asks for the work that counts now.
bool ArenaEvent::Pays(const BaseItem& item) const {
    // A closed season gives 0 and so falls to the default, as does Merge, for which no item is
    // marked.
    switch (IsOpen() ? run->actiyityId : 0) {
        case Build: return WorkStars::IsToBuild(item);
        case Chest: return StarRows::GetBoxActStarById(ToInt(item.Info()->itemId), 1) > 0;
        case Stamina: return WorkStars::AsksForStamina(item);
        default: return false;
    }
}

// Brings a run that was just read back into range: level 9 becomes 7, a score below 0 becomes 0,
// and an unknown league becomes 0, for which OpenTime gives 0 as well. FollowTables comes last
// because it works with the mended score.
void ArenaEvent::Mend() {
    if (!run)
        return;
    if (run->actiyityId < Build || run->actiyityId > Stamina)
        run->actiyityId = 0;
    run->level = std::clamp(run->level, 1, kLevels);
    run->curScores = std::clamp(run->curScores, 0, kMostPoints);
    run->curRank = std::max(run->curRank, 0);
    FollowTables();
}

// Leagues

int ArenaEvent::Level() { return std::clamp(Store::Int(kLevelKey), 1, kLevels); }

Rec<ArenaRewardInfo> ArenaEvent::LeagueOf(int level) {
    return First(ZooRows::GetArenaRewardList(), [=](const auto& row) { return row->level == level; });
}

// The table counts leagues from 1, so Chest, 113, looks for type 3. The level is the run's and not
// the stored one, and there has to be a run.
Rec<ArenaRankInfo> ArenaEvent::Rules() const {
    return First(ZooRows::GetArenaRankList(),
                 [this](const auto& row) { return row->type == run->actiyityId - Build + 1 && row->level == run->level; });
}

// A season

void ArenaEvent::Prepare(const ActivityServerInfo& entry) {
    // The last three digits choose the league: 1112 becomes 112, which is Merge.
    run->actiyityId = entry.activity_number % 1000;  // testers have seasons of their own, from 1111 on
    run->activity_id = entry.id ? entry.id : entry.activity_number;
    run->level = Level();
    KeepQuiet();
}

void ArenaEvent::Earn(int league, int stars, BaseItem& item) {
    if (stars < 1 || !HasRun() || run->actiyityId != league)
        return;
    if (IsOpen()) {
        AddPoints(stars);
        EventItems::ShowPoints(item, "arenastar", stars);
    } else if (league == Build) {  // workers have finished it while the player was away: it brings gifts, but no better place
        // Added here and not through AddPoints, which refuses points once the season is closed.
        // The score is saved but not reported.
        run->curScores = std::min(run->curScores + stars, kMostPoints);
        SaveTrack();
    }
}

void ArenaEvent::AddPoints(int points) {
    if (points < 1 || !IsOpen())
        return;
    run->curScores = std::min(run->curScores + points, kMostPoints);
    SaveTrack();
    Report();
}

std::vector<GiftTrack::Gift> ArenaEvent::OwnGifts() const {
    std::vector<Gift> gifts;
    if (!HasRun())
        return gifts;
    // The first number of a row is the gift's threshold, the other two its reward: "50,1740,2"
    // gives a gift at 50 with the pair 1740 and 2. A row with fewer than three parts makes at()
    // throw.
    for (const std::string& row : Rules()->scoreRewardList) {
        auto parts = Split(row, ',');
        gifts.push_back({ToInt(parts.at(0)), {{ToInt(parts.at(1)), ToInt(parts.at(2))}}});
    }
    return gifts;
}

void ArenaEvent::SaveTrack() {
    run.Save();
    changed();
}

// The team

bool ArenaEvent::MayJoin() const { return IsOpen() && LeftTime() >= Clock::kDay && run->curScores >= Rules()->scores; }

// Joining stops a day before the end: with 30 hours left it gives 6 hours, and with 20 it gives 0
// instead of a negative time.
int64_t ArenaEvent::TimeToJoin() const { return InTeam() ? 0 : std::max<int64_t>(0, LeftTime() - Clock::kDay); }

std::pair<int, int> ArenaEvent::Goal() const {
    if (!HasRun())
        return {};
    return {Points(), TimeToJoin() > 0 ? Rules()->scores : Next()};
}

// Testers compare themselves with each other. Their seasons have the numbers 1111 to 1114, which some servers tell only by where
// they stand in the calendar.
int ArenaEvent::TeamNumber() const {
    constexpr int kFirstPlace = 1038, kFirstTest = 1000 + Build, kLeagues = 4;
    // Places 1038 to 1041 stand for 1111 to 1114, so 1040 gives 1113. A number already in the test
    // range is kept, and any other falls back to the league of the run.
    const int id = run->activity_id;
    if (id >= kFirstPlace && id < kFirstPlace + kLeagues)
        return kFirstTest + id - kFirstPlace;
    return id >= kFirstTest && id < kFirstTest + kLeagues ? id : run->actiyityId;
}

JoinTeamInfo ArenaEvent::Entry() const {
    JoinTeamInfo entry;
    entry.activity_id = run->activity_id;
    entry.activity_number = TeamNumber();
    entry.dan_grading = run->level;
    return entry;
}

std::vector<ItemReawrdInfo> ArenaEvent::PrizeOf(int place) const {
    Rec<ArenaRewardInfo> league = LeagueOf(run->level);
    auto of = [](std::vector<std::string> prize, const std::vector<std::string>& season) {
        prize.push_back(ForSeason(season));
        return Rewards::Read(Join(prize, ";"));
    };
    switch (place) {
        case 1: return of(league->firstNormalList, league->firstSeasonList);
        case 2: return of(league->secondNormalList, league->secondSeasonList);
        case 3: return of(league->thirdNormalList, league->thirdSeasonList);
        default: return Rewards::Read(Join(league->othersList, ";"));
    }
}

// The end

bool ArenaEvent::MovesOn() const { return IsOver() && InTeam() && !run->isLevelChange; }

// A prize that wasn't taken before MoveOn can't be taken after it. Place 0 and places from 11 on
// have none, though PrizeOf would list othersList for them.
bool ArenaEvent::HasPrize() const { return MovesOn() && !run->isGetRewards && run->curRank > 0 && run->curRank <= kPrizes; }

std::vector<ItemReawrdInfo> ArenaEvent::TakePrize() {
    if (!HasPrize())
        return {};
    // Marked and saved before the caller gets the items, so a second call returns an empty list.
    run->isGetRewards = true;
    run.Save();
    return PrizeOf(run->curRank);
}

// Whoever has no place stays.
int ArenaEvent::MoveOn() {
    if (!MovesOn())
        return 0;
    Rec<ArenaRankInfo> rules = Rules();
    // Both limits belong to the better group: with upRank 5 and keepRank 15, place 5 rises, 15
    // stays and 16 sinks.
    int place = run->curRank, way = place < 1 ? 0 : place <= rules->upRank ? 1 : place > rules->keepRank ? -1 : 0;
    // Worked out from the run's level and not from the stored one, so storing it again wouldn't
    // move the player twice. Clamping keeps league 1 from sinking and league 7 from rising, and
    // the returned change is then 0.
    int level = std::clamp(run->level + way, 1, kLevels);
    Store::SetInt(kLevelKey, level);
    run->isLevelChange = true;
    run.Save();
    EventManager::dispatchEvent(EventType::CHANGEARENALEVELEVENT);
    return level - run->level;
}

// Settles what the player left open. TakePrize and MoveOn do nothing if their part is already
// done, so it doesn't matter how far the player got.
void ArenaEvent::PayRest() {
    PayAll();
    Rewards::Give(TakePrize());
    MoveOn();
}

// A season that is on goes on in the higher league, or its end would take that back.
static const bool s_row = TestCtl::Add(13, {"league/button", "+1", [](const std::string&) {
    int level = ArenaEvent::Level() + 1;
    if (level > ArenaEvent::kLevels)
        return false;
    Store::SetInt(kLevelKey, level);
    if (auto& run = ArenaEvent::Instance().run; run && !run->isLevelChange) {
        run->level = level;
        run.Save();
    }
    EventManager::dispatchEvent(EventType::CHANGEARENALEVELEVENT);
    return true;
}});
