#pragma once

#include <string>
#include <vector>

#include "engine/data/Record.h"
#include "game/core/ItemReawrdInfo.h"

struct TrailStep {
    enum Type { Fixed = 1, Balls = 2, FriendBalls = 3 };

    std::string id;
    int chapter = 0;
    int type = 0;
    std::string reward1, reward2, reward3;  // "1720,1;2078,30", or what the three balls hide, the best first
    std::string needItem;                   // a ticket, and how many: "10515,1"
    // Where ways part: the steps that must be taken first, "3,4", and the place on the map
    std::string needPreIds;
    int x = 0, y = 0;
    RECORD(TrailStep, id, chapter, type, reward1, reward2, reward3, needItem, needPreIds, x, y);
};

// Steps that an event's finest items pay for, one after another. Some give what they show, others let the player pick one
// of three balls.
class Trail {
public:
    virtual ~Trail() = default;

    // Those of the way that is walked now
    virtual std::vector<Rec<TrailStep>> Steps() const = 0;
    // The item that pays for them
    virtual std::string Ticket() const = 0;
    // How it speaks of its gifts, and what hides them: pictures from "trail/ball1" to 3
    struct Words {
        int gift = 984, yours = 991, balls = 985, best = 986, pick = 987;
        const char* ball = "trail/ball";
        const char* firstPick = nullptr;  // remembers that the player has picked once in their life; the first is the best
    };
    virtual Words Speaks() const { return {}; }
    // Leads to more tickets.
    virtual void Find() = 0;
    virtual bool IsWalkable() const = 0;

    int Tickets() const { return Walk().tickets; }
    void AddTickets(int num);
    bool IsTaken(const TrailStep& step) const;
    // All steps before it are taken.
    bool IsReachable(const TrailStep& step) const;
    // Of several that can be reached, the one that the player has chosen, or the first.
    size_t NextStep() const;
    void Choose(const TrailStep& step) { m_chosen = step.id; }
    bool IsTrailDone() const { return NextStep() == Steps().size(); }
    bool CanStep() const;
    // Pays for the next step. What it gives is for the caller to hand over, and what the end of the way gives besides.
    std::vector<ItemReawrdInfo> Step();

    static int PriceOf(const TrailStep& step);
    static std::vector<ItemReawrdInfo> RewardsOf(const TrailStep& step);

protected:
    struct Fields {
        int& tickets;
        std::vector<std::string>& taken;
    };
    virtual Fields Walk() const = 0;
    virtual void SaveTrail() = 0;
    virtual std::vector<ItemReawrdInfo> Arrive() = 0;

private:
    std::string m_chosen;
};
