#include "game/calendar/Team.h"

#include <utility>

#include "game/net/NetManager.h"

void Team::Report() {
    if (!Competes() || (Standing().team == 0 && !MayJoin()))
        return;
    if (std::exchange(m_reports, true)) {
        m_again = true;
        return;
    }
    JoinTeamInfo entry = Entry();
    entry.user_current_integral = Standing().points;
    NetManager::SendoinToTeam(entry, [this, run = TeamRun()](int team) {
        m_reports = false;
        if (TeamRun() != run)
            return;  // the answer came too late
        if (team && std::exchange(Standing().team, team) != team)
            SaveStanding();
        if (std::exchange(m_again, false))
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
    NetManager::SendGetRankList(asked, [this, run = TeamRun(), seen = std::move(seen)](const Rec<ArenaServerInfo>& ranking) {
        if (!ranking || TeamRun() != run)
            return;
        m_members = ranking->activity_team_user_list;
        if (std::exchange(Standing().place, ranking->current_user_act_ranking) != ranking->current_user_act_ranking)
            SaveStanding();
        if (seen)
            seen();
    });
}
