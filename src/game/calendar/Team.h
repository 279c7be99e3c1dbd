#pragma once

#include <algorithm>
#include <functional>
#include <utility>
#include <vector>

#include "engine/core/Ref.h"
#include "engine/data/Record.h"
#include "game/net/ServiceRecords.h"

// Players of an event compare themselves in small teams. The server puts them together, keeps their points and says who is
// where; when the run has ended, the places stand. An event that has teams derives from it, reports whenever its points have
// changed, and looks before it shows the list.
class Team {
public:
    Team();
    virtual ~Team() = default;

    // Joins when the player may, and tells the server how many points there are. What changes while it is on its way goes next.
    void Report();
    // Asks for the list.
    void Look(std::function<void()> seen = {});
    // As it came last, the best first
    const std::vector<Rec<ArenaServerRankInfo>>& Members() const { return m_known.members; }
    // The run is over, and the places won't change any more.
    bool PlacesStand() const;

    // The prize of a place from a list whose last row is for all that come after it; none without a place.
    template <class Row>
    static Rec<Row> PrizeOf(const std::vector<Rec<Row>>& rows, int place) {
        return place < 1 || rows.empty() ? nullptr : rows[std::min(size_t(place), rows.size()) - 1];
    }

protected:
    struct Fields {
        int &team, &place;  // 0 for none
        int points;
    };
    virtual Fields Standing() const = 0;
    virtual void SaveStanding() = 0;
    // The run that the standing belongs to, by its start; 0 for none
    virtual int64_t TeamRun() const = 0;
    // It is still on.
    virtual bool Competes() const = 0;
    virtual bool MayJoin() const { return true; }
    // What the server needs to know besides the points
    virtual JoinTeamInfo Entry() const = 0;
    // Once a second: when time is up, the server knows the last places. Without a connection those that came before count after
    // a while. Until then, points that didn't reach the server go there again.
    void AskForPlaces();

private:
    // The run and the player that an answer is for
    using Whose = std::pair<int64_t, std::pair<int, int>>;
    Whose Now() const;

    // Ends with the progress that is played.
    struct Known {
        bool reports = false, again = false;
        int64_t settled = 0;         // the run whose last places have come
        int waited = 0;              // for these, in seconds
        std::pair<Whose, int> told;  // points that the server knows
        int untold = 0;              // seconds since there are others
        std::vector<Rec<ArenaServerRankInfo>> members;
    };
    Known m_known;
    Living m_self;
};
