// How players compare: over everything, and in the small teams of the events that have them. Where few people play, the
// made-up neighbours of rivals.json keep them company.

#include <algorithm>

#include "engine/core/Utf8.h"
#include "server/Api.h"
#include "server/Calendar.h"
#include "server/Ranks.h"

// The whole ranking

constexpr size_t kShown = 150;

static std::vector<Rec<RankRow>> BestPlayers(ApiCall& call, int type) {
    std::vector<Rec<RankRow>> rows;
    Query best = call.Sql(
        "SELECT ranks, nickname FROM places JOIN users ON id = user WHERE type = ? AND value BETWEEN 1 AND ?"
        " ORDER BY value DESC, user LIMIT ?",
        type, kRankings[type].most, int(kShown));
    while (best.Next()) {
        if (Rec<RankRow> row = FromJson<RankRow>(best.Text(0))) {
            row->nickname = Mended(best.Text(1));
            rows.push_back(std::move(row));
        }
    }
    return rows;
}

// How many players are ahead of this one. Of equals, whoever began earlier. The game shows no place beyond 9999, so nobody
// counts on from there.
static int Ahead(ApiCall& call, int type, int64_t value) {
    constexpr int kMost = 10000;
    Query ahead = call.Sql(
        "SELECT count(*) FROM (SELECT 1 FROM places WHERE type = ?1 AND value > ?2 AND value <= ?3"
        " UNION ALL SELECT 1 FROM places WHERE type = ?1 AND value = ?2 AND user < ?4 LIMIT ?5)",
        type, value, kRankings[type].most, call.player.id, kMost);
    ahead.Next();
    return int(ahead.Number(0));
}

static RankingListServerInfo Compare(ApiCall& call, const GetRankingInfo& asked) {
    if (asked.type < 0 || asked.type >= int(std::size(kRankings)))
        throw Refusal{"no such ranking"};
    auto value = kRankings[asked.type].value;
    RankingListServerInfo ranking;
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

    for (const RankRow& neighbour : neighbours)
        rows.push_back(std::make_shared<RankRow>(neighbour));
    std::stable_sort(rows.begin(), rows.end(), [&](auto& a, auto& b) { return (*a).*value > (*b).*value; });
    rows.resize(std::min(rows.size(), kShown));
    for (size_t i = 0; i < rows.size(); ++i)
        rows[i]->ranking = int(i) + 1;
    return ranking;
}

// Teams of one run of an event

constexpr int kTeamSize = 20;

// As the calendar has it now. One that has left it was like most.
static PlannedEvent PlanOf(ApiCall& call, int64_t event) {
    for (PlannedEvent& planned : call.api.List<PlannedEvent>("events.json"))
        if (planned.activity_number == event)
            return planned;
    return {.days = 3};
}

static bool IsOn(ApiCall& call, const PlannedEvent& event, int64_t start) {
    constexpr double kDay = 86400;
    return start <= call.api.Now() && double(call.api.Now() - start) < event.days * kDay;
}

// A player has few teams, and an event has thousands from each of its runs. A CROSS JOIN begins with what stands first.

// Gives the start of the run to which points belong. The calendar may have changed since it began: it goes on for whoever has a
// team in it, or has gathered points.
static int64_t RunOf(ApiCall& call, const JoinTeamInfo& report, const PlannedEvent& event) {
    Query found = call.Sql("SELECT max(start) FROM members CROSS JOIN teams ON id = team WHERE user = ? AND event = ?", call.player.id,
                           report.activity_id);
    const int64_t own = found.Next() ? found.Number(0) : 0;
    int64_t begun = 0, planned = 0;
    if (event.activity_number != 0) {
        begun = report.start;
        for (int64_t start : event.Starts(call.api.FirstDay(event.together, call.player), call.api.Now()))
            planned = start <= call.api.Now() ? start : planned;
    }
    for (int64_t start : {own, begun, planned})
        if (IsOn(call, event, start))
            return start;
    if (std::max(own, planned) == 0)
        throw Refusal{"no such event"};
    return std::max(own, planned);
}

static int OwnTeam(ApiCall& call, int64_t event, int64_t start) {
    Query own = call.Sql("SELECT id FROM members CROSS JOIN teams ON id = team WHERE user = ? AND event = ? AND start = ?",
                         call.player.id, event, start);
    return own.Next() ? int(own.Number(0)) : 0;
}

// Anybody can make new accounts and tell of many points. Those of new players are honest, too, but they compare themselves with
// each other.
static int NewTeam(ApiCall& call, const JoinTeamInfo& report, int64_t run) {
    constexpr int kBest = 100;
    const int64_t event = report.activity_id, grade = std::clamp(report.dan_grading, 0, kBest), young = call.player.since > run;
    Query newest = call.Sql(
        "SELECT id, (SELECT count(*) FROM members WHERE team = id) FROM teams"
        " WHERE event = ? AND start = ? AND grade = ? AND young = ? ORDER BY id DESC LIMIT 1",
        event, run, grade, young);
    if (newest.Next() && newest.Number(1) < kTeamSize)
        return int(newest.Number(0));
    Query made = call.Sql("INSERT INTO teams (event, start, grade, young) VALUES (?, ?, ?, ?) RETURNING id", event, run, grade, young);
    made.Next();
    return int(made.Number(0));
}

// When a run is over its places stand. Whoever tells of more points than it can give finds no team.
static TeamIdInfo Join(ApiCall& call, const JoinTeamInfo& report) {
    const PlannedEvent event = PlanOf(call, report.activity_id);
    const int64_t run = RunOf(call, report, event);
    const int points = report.user_current_integral;
    int team = OwnTeam(call, report.activity_id, run);
    if (!IsOn(call, event, run) || points < 0 || points > event.most)
        return {team};
    if (team == 0) {
        call.MustWrite();
        team = NewTeam(call, report, run);
        call.Sql("INSERT INTO members (team, user, points) VALUES (?, ?, ?)", team, call.player.id, points).Run();
    }
    call.api.points.Report(team, call.player.id, points);
    return {team};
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

static Rec<ArenaServerRankInfo> Member(const RankRow& who, int points, int grade) {
    return std::make_shared<ArenaServerRankInfo>(ArenaServerRankInfo{
        who.userid, who.nickname, who.avatar, 1, points, grade, 0, who.used_id, who.used_hk_id});
}

static void AddNeighbours(ApiCall& call, int team, std::vector<Rec<ArenaServerRankInfo>>& members) {
    Query run = call.Sql("SELECT event, start, grade FROM teams WHERE id = ?", team);
    run.Next();
    double days = double(call.api.Now() - run.Number(1)) / 86400;
    const PlannedEvent played = PlanOf(call, run.Number(0));
    std::vector<RankRow> neighbours = call.api.List<RankRow>("rivals.json");
    int grade = int(run.Number(2));
    for (size_t i = 0; i < neighbours.size() && members.size() < kTeamSize; ++i) {
        const RankRow& one = neighbours[(size_t(team) * 7 + i) % neighbours.size()];
        members.push_back(Member(one, PointsOf(one, grade, played, days), grade));
    }
}

static ArenaServerInfo CompareTeam(ApiCall& call, const GetRankInfo& asked) {
    ArenaServerInfo ranking;
    auto& members = ranking.activity_team_user_list;
    const std::map<int, int> latest = call.api.points.Of(asked.team_id);
    Query row = call.Sql(
        "SELECT users.id, nickname, ranks, points, grade FROM members JOIN users ON users.id = user"
        " JOIN teams ON teams.id = team WHERE team = ?",
        asked.team_id);
    while (row.Next()) {
        Rec<RankRow> known = FromJson<RankRow>(row.Text(2));
        RankRow who = known ? *known : RankRow();
        who.userid = int(row.Number(0));
        who.nickname = Mended(row.Text(1));
        auto points = latest.find(who.userid);
        members.push_back(Member(who, points == latest.end() ? int(row.Number(3)) : points->second, int(row.Number(4))));
    }
    if (!std::ranges::count(members, call.player.id, &ArenaServerRankInfo::userid))
        throw Refusal{"not your team"};
    AddNeighbours(call, asked.team_id, members);
    std::ranges::stable_sort(members, std::greater(), &ArenaServerRankInfo::integral);
    for (size_t i = 0; i < members.size(); ++i) {
        members[i]->ranking = int(i) + 1;
        if (members[i]->userid == call.player.id) {
            ranking.current_user_act_ranking = members[i]->ranking;
            ranking.current_user_act_intergral = members[i]->integral;
        }
    }
    return ranking;
}

static const ApiPaths s_paths{
    Post("v1/ActivityTeam/getTotalRankingList", kGame | kPlayer | kLooks, Compare),
    Post("v1/ActivityTeam/joinTeamToRefreshIntegral", kGame | kPlayer | kLooks, Join),
    Post("v1/ActivityTeam/getRankingListData", kGame | kPlayer | kLooks, CompareTeam),
};
