// How players compare: over everything, and in the small teams of the events that have them. Where few people play, the
// made-up neighbours of rivals.json keep them company.

#include <algorithm>

#include "server/Api.h"
#include "server/Calendar.h"
#include "server/Ranks.h"

// The whole ranking

namespace {
struct RankingAsked {
    int userid = 0, type = 0;
    RECORD(RankingAsked, userid, type);
};
struct Ranking {
    std::vector<RankRow> total_rank_list;
    int current_user_total_ranking = 0;
    RECORD(Ranking, total_rank_list, current_user_total_ranking);
};
}

constexpr size_t kShown = 150;

static std::vector<RankRow> BestPlayers(ApiCall& call, int type) {
    std::vector<RankRow> rows;
    Query best = call.Sql(
        "SELECT ranks, nickname FROM places JOIN users ON id = user WHERE type = ? AND value BETWEEN 1 AND ?"
        " ORDER BY value DESC, user LIMIT ?",
        type, kRankings[type].most, int(kShown));
    while (best.Next()) {
        if (Rec<RankRow> row = FromJson<RankRow>(best.Text(0))) {
            row->nickname = best.Text(1);
            rows.push_back(*row);
        }
    }
    return rows;
}

// How many players are ahead of this one. Of equals, whoever began earlier.
static int Ahead(ApiCall& call, int type, int64_t value) {
    Query higher = call.Sql("SELECT count(*) FROM places WHERE type = ? AND value > ? AND value <= ?", type, value,
                            kRankings[type].most);
    Query equal =
        call.Sql("SELECT count(*) FROM places WHERE type = ? AND value = ? AND user < ?", type, value, call.player.id);
    higher.Next();
    equal.Next();
    return int(higher.Number(0) + equal.Number(0));
}

static Ranking Compare(ApiCall& call, const RankingAsked& asked) {
    if (asked.type < 0 || asked.type >= int(std::size(kRankings)))
        throw Refusal{"no such ranking"};
    auto value = kRankings[asked.type].value;
    Ranking ranking;
    auto& rows = ranking.total_rank_list;
    rows = BestPlayers(call, asked.type);
    std::vector<RankRow> neighbours;
    if (rows.size() < kShown)
        neighbours = call.api.List<RankRow>("rivals.json");
    std::erase_if(neighbours, [&](const RankRow& row) { return row.*value <= 0; });

    Query own = call.Sql("SELECT value FROM places WHERE user = ? AND type = ?", call.player.id, asked.type);
    if (int64_t reached = own.Next() ? own.Number(0) : 0; reached > 0)
        ranking.current_user_total_ranking =
            1 + Ahead(call, asked.type, reached)
            + int(std::count_if(neighbours.begin(), neighbours.end(), [&](auto& row) { return row.*value > reached; }));

    rows.insert(rows.end(), neighbours.begin(), neighbours.end());
    std::stable_sort(rows.begin(), rows.end(), [&](const RankRow& a, const RankRow& b) { return a.*value > b.*value; });
    rows.resize(std::min(rows.size(), kShown));
    for (size_t i = 0; i < rows.size(); ++i)
        rows[i].ranking = int(i) + 1;
    return ranking;
}

// Teams of one run of an event

namespace {
struct TeamReport {
    int userid = 0, activity_id = 0, activity_number = 0, user_current_integral = 0, dan_grading = 0, flag = 0;
    RECORD(TeamReport, userid, activity_id, activity_number, user_current_integral, dan_grading, flag);
    void AfterLoad() { dan_grading = std::clamp(dan_grading, 0, 100); }
};
struct TeamId {
    int team_id = 0;
    RECORD(TeamId, team_id);
};
}

constexpr int kTeamSize = 20;

namespace {
struct EventRun {
    int64_t start = 0;
    bool over = false;
};
}

// The run of the event that began last.
static EventRun RunOf(ApiCall& call, int event) {
    constexpr double kDay = 86400;
    EventRun run;
    for (const PlannedEvent& planned : call.api.List<PlannedEvent>("events.json"))
        if (planned.activity_number == event)
            for (int64_t start : planned.Starts(call.api.FirstDay(planned.together, call.player), call.api.Now()))
                if (start <= call.api.Now())
                    run = {start, double(call.api.Now() - start) >= planned.days * kDay};
    if (run.start == 0)
        throw Refusal{"no such event"};
    return run;
}

static int OwnTeam(ApiCall& call, int64_t event, int64_t start) {
    Query own = call.Sql("SELECT id FROM teams JOIN members ON team = id WHERE event = ? AND start = ? AND user = ?",
                         event, start, call.player.id);
    return own.Next() ? int(own.Number(0)) : 0;
}

static int TeamOf(ApiCall& call, const TeamReport& report, int64_t run) {
    int64_t event = report.activity_id, grade = report.dan_grading;
    if (int own = OwnTeam(call, event, run))
        return own;
    Query newest = call.Sql(
        "SELECT id, (SELECT count(*) FROM members WHERE team = id) FROM teams"
        " WHERE event = ? AND start = ? AND grade = ? ORDER BY id DESC LIMIT 1",
        event, run, grade);
    if (newest.Next() && newest.Number(1) < kTeamSize)
        return int(newest.Number(0));
    Query made = call.Sql("INSERT INTO teams (event, start, grade) VALUES (?, ?, ?) RETURNING id", event, run, grade);
    made.Next();
    return int(made.Number(0));
}

// Nobody gathers points faster than this since the run began.
static bool CanBeTrue(int points, int64_t seconds) {
    constexpr int64_t kAtOnce = 1000, kInAMinute = 20;
    return points >= 0 && points <= kAtOnce + seconds / 60 * kInAMinute;
}

// When a run is over its places stand.
static TeamId Join(ApiCall& call, const TeamReport& report) {
    EventRun run = RunOf(call, report.activity_id);
    if (run.over)
        return {OwnTeam(call, report.activity_id, run.start)};
    int team = TeamOf(call, report, run.start), points = report.user_current_integral;
    if (CanBeTrue(points, call.api.Now() - run.start))
        call.Sql("REPLACE INTO members (team, user, points) VALUES (?, ?, ?)", team, call.player.id, points).Run();
    else
        call.Sql("INSERT OR IGNORE INTO members (team, user, points) VALUES (?, ?, 0)", team, call.player.id).Run();
    return {team};
}

namespace {
struct TeamMember {
    int userid = 0;
    std::string nickname, avatar;
    int status = 1, integral = 0, dan_grading = 0, ranking = 0;
    std::string used_id, used_hk_id;
    RECORD(TeamMember, userid, nickname, avatar, status, integral, dan_grading, ranking, used_id, used_hk_id);
};
struct TeamAsked {
    int userid = 0, activity_id = 0, team_id = 0;
    RECORD(TeamAsked, userid, activity_id, team_id);
};
struct TeamRanking {
    std::vector<TeamMember> activity_team_user_list;
    int current_user_act_ranking = 0, current_user_act_intergral = 0;
    RECORD(TeamRanking, activity_team_user_list, current_user_act_ranking, current_user_act_intergral);
};
}

// What part of their points a neighbour has after each sixth of a run. Nobody overtakes in the last moment, and one is on holiday.
static double PartBy(int neighbour, double run) {
    constexpr int kSixths = 6;
    static constexpr double kEarly[] = {0, .45, .65, .75, .82, .9, 1}, kSteady[] = {0, .17, .33, .5, .67, .83, 1},
                            kSleeper[] = {0, 0, .05, .15, .4, .7, 1}, kLate[] = {0, .05, .12, .2, .3, .45, 1},
                            kEvening[] = {0, .05, .33, .38, .66, .71, 1}, kAway[] = {0, .3, .3, .3, .3, .3, .3};
    static constexpr const double* kWays[] = {kSteady, kEarly, kEvening, kSteady, kSleeper, kEarly, kSteady, kLate, kEvening, kAway};
    const double* way = kWays[size_t(std::abs(neighbour)) % std::size(kWays)];
    double at = std::clamp(run, 0.0, 1.0) * kSixths;
    int sixth = std::min(int(at), kSixths - 1);
    return way[sixth] + (way[sixth + 1] - way[sixth]) * (at - sixth);
}

// Each gathers as many in all as their level allows, and more with the grade.
static int PointsOf(const RankRow& neighbour, int grade, const PlannedEvent& event, double days) {
    constexpr int kPerDay = 6;
    double all = neighbour.player_level * kPerDay * (1 + grade / 2.0) * event.days * event.pace;
    return int(all * PartBy(neighbour.userid, days / event.days));
}

static void AddNeighbours(ApiCall& call, int team, std::vector<TeamMember>& members) {
    Query run = call.Sql("SELECT event, start, grade FROM teams WHERE id = ?", team);
    run.Next();
    double days = double(call.api.Now() - run.Number(1)) / 86400;
    PlannedEvent played{.days = 1};
    for (const PlannedEvent& event : call.api.List<PlannedEvent>("events.json"))
        if (event.activity_number == run.Number(0))
            played = event;
    std::vector<RankRow> neighbours = call.api.List<RankRow>("rivals.json");
    int grade = int(run.Number(2));
    for (size_t i = 0; i < neighbours.size() && members.size() < kTeamSize; ++i) {
        const RankRow& one = neighbours[(size_t(team) * 7 + i) % neighbours.size()];
        members.push_back(
            {one.userid, one.nickname, "", 1, PointsOf(one, grade, played, days), grade, 0, one.used_id, one.used_hk_id});
    }
}

static TeamRanking CompareTeam(ApiCall& call, const TeamAsked& asked) {
    TeamRanking ranking;
    auto& members = ranking.activity_team_user_list;
    Query row = call.Sql(
        "SELECT users.id, nickname, ranks, points, grade FROM members JOIN users ON users.id = user"
        " JOIN teams ON teams.id = team WHERE team = ?",
        asked.team_id);
    while (row.Next()) {
        Rec<RankRow> ranks = FromJson<RankRow>(row.Text(2));
        members.push_back({int(row.Number(0)), row.Text(1), ranks ? ranks->avatar : "", 1, int(row.Number(3)), int(row.Number(4)), 0,
                           ranks ? ranks->used_id : "", ranks ? ranks->used_hk_id : ""});
    }
    if (std::none_of(members.begin(), members.end(), [&](auto& member) { return member.userid == call.player.id; }))
        throw Refusal{"not your team"};
    AddNeighbours(call, asked.team_id, members);
    std::stable_sort(members.begin(), members.end(), [](auto& a, auto& b) { return a.integral > b.integral; });
    for (size_t i = 0; i < members.size(); ++i) {
        members[i].ranking = int(i) + 1;
        if (members[i].userid == call.player.id) {
            ranking.current_user_act_ranking = members[i].ranking;
            ranking.current_user_act_intergral = members[i].integral;
        }
    }
    return ranking;
}

static const ApiPaths s_paths{
    Post("v1/ActivityTeam/getTotalRankingList", kGame | kPlayer | kLooks, Compare),
    Post("v1/ActivityTeam/joinTeamToRefreshIntegral", kGame | kPlayer, Join),
    Post("v1/ActivityTeam/getRankingListData", kGame | kPlayer | kLooks, CompareTeam),
};
