/*
 * Reports a player's points to the server, which answers with a team, and fetches the ranking of
 * that team. Report leads to Look once a team is known, and AskForPlaces, called again and again,
 * repeats either while its answer is wanting. Each request carries the run and player it was made
 * for, and an answer for others changes no standing.
 */
#include "game/calendar/Team.h"

#include <utility>

#include "game/net/NetManager.h"
#include "game/ui/SideButtons.h"

Team::Team() {
    Hooks::playerChanged.Add(&m_self, [this] { m_known = {}; });
}

Team::Whose Team::Now() const { return {TeamRun(), NetManager::WhoIsHere()}; }

void Team::Report() {
    if (!Competes() || (Standing().team == 0 && !MayJoin()))
        return;
    if (std::exchange(m_known.reports, true)) {
        // One request at a time: points that come meanwhile are reported when the answer is in.
        m_known.again = true;
        return;
    }
    JoinTeamInfo entry = Entry();
    entry.user_current_integral = Standing().points;
    entry.start = TeamRun();
    NetManager::SendoinToTeam(entry, [this, whose = Now(), points = Standing().points](int team) {
        m_known.reports = false;
        if (Now() != whose)
            team = 0;  // the answer came too late, and the next run, or player, may wait to report
        if (team)
            m_known.told = {whose, points};
        if (team && std::exchange(Standing().team, team) != team)
            SaveStanding();
        if (std::exchange(m_known.again, false))
            Report();
        else if (team)
            Look();
    });
}

void Team::Look(std::function<void()> seen) {
    if (!TeamRun() || Standing().team == 0)
        return;
    GetRankInfo asked;
    asked.activity_id = Entry().activity_id;
    asked.team_id = Standing().team;
    NetManager::SendGetRankList(asked, [this, whose = Now(), over = !Competes(), seen = std::move(seen)](const Rec<ArenaServerInfo>& ranking) {
        if (!ranking || Now() != whose)
            return;
        m_known.members = ranking->activity_team_user_list;
        // The exchange gives the old place, so only a new one is saved.
        if (std::exchange(Standing().place, ranking->current_user_act_ranking) != ranking->current_user_act_ranking)
            SaveStanding();
        // `over` was taken when asking, so only a ranking asked for after the end settles the run.
        if (over && std::exchange(m_known.settled, TeamRun()) != TeamRun())
            SideButtons::Update();  // a prize may wait now
        if (seen)
            seen();
    });
}

void Team::AskForPlaces() {
    // Look goes out at calls 1, 11, 21 of the waiting, Report at 30, 60 and so on.
    constexpr int kAgain = 10, kTellsAgain = 30;
    if (!TeamRun() || Competes())
        m_known.waited = 0;
    else if (!PlacesStand() && m_known.waited++ % kAgain == 0)
        Look();
    if (!TeamRun() || !Competes() || m_known.told == std::pair(Now(), Standing().points))
        m_known.untold = 0;
    else if (++m_known.untold % kTellsAgain == 0)
        Report();
}

bool Team::PlacesStand() const {
    constexpr int kPatience = 15, kGivesUp = 150;
    if (!TeamRun() || Competes())
        return false;
    const Fields own = Standing();
    // Without a team there is nothing to wait for. A known place stands after more than 15 calls,
    // and an unknown one is given up after more than 150.
    return own.team == 0 || m_known.settled == TeamRun() || m_known.waited > (own.place ? kPatience : kGivesUp);
}
