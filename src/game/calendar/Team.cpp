#include "game/calendar/Team.h"

#include <utility>

#include "game/net/NetManager.h"
#include "game/ui/SideButtons.h"

void Team::Report() {
    if (!Competes() || (Standing().team == 0 && !MayJoin()))
        return;
    if (std::exchange(m_reports, true)) {
        m_again = true;
        return;
    }
    JoinTeamInfo entry = Entry();
    entry.user_current_integral = Standing().points;
    entry.start = TeamRun();
    NetManager::SendoinToTeam(entry, [this, run = TeamRun(), points = Standing().points](int team) {
        m_reports = false;
        if (TeamRun() != run)
            team = 0;  // the answer came too late, and the next run may wait to report
        if (team)
            m_told = points;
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
    NetManager::SendGetRankList(asked, [this, run = TeamRun(), over = !Competes(), seen = std::move(seen)](const Rec<ArenaServerInfo>& ranking) {
        if (!ranking || TeamRun() != run)
            return;
        m_members = ranking->activity_team_user_list;
        if (std::exchange(Standing().place, ranking->current_user_act_ranking) != ranking->current_user_act_ranking)
            SaveStanding();
        if (over && std::exchange(m_settled, run) != run)
            SideButtons::Update();  // a prize may wait now
        if (seen)
            seen();
    });
}

void Team::AskForPlaces() {
    constexpr int kAgain = 10, kTellsAgain = 30;
    if (!TeamRun() || Competes())
        m_waited = 0;
    else if (!PlacesStand() && m_waited++ % kAgain == 0)
        Look();
    if (!TeamRun() || !Competes())
        m_told = -1;
    else if (m_told == Standing().points)
        m_untold = 0;
    else if (++m_untold % kTellsAgain == 0)
        Report();
}

bool Team::PlacesStand() const {
    constexpr int kPatience = 15, kGivesUp = 150;
    if (!TeamRun() || Competes())
        return false;
    const Fields own = Standing();
    return own.team == 0 || m_settled == TeamRun() || m_waited > (own.place ? kPatience : kGivesUp);
}
