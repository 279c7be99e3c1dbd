#pragma once

#include <map>
#include <vector>

#include "engine/core/Math.h"
#include "engine/core/Random.h"
#include "engine/data/Record.h"
#include "game/core/EventType.h"
#include "game/core/ItemReawrdInfo.h"
#include "game/core/rows/Goal.h"
#include "game/life/tasks/Ways.h"

// A list of small tasks beside the story: those of the day, of the week, of the first days. Each counts one kind of
// action and pays a little when the player claims it.
class Goals {
public:
    using List = std::vector<Rec<Goal>>;

    // What can be claimed comes first, then what is under way.
    List InOrder() const;
    // Done, whether claimed or not
    int GetCompleteNum() const;
    int GetTotalTaskNum() const { return int(Tasks().size()); }
    int ClaimedNum() const { return CountOf(Goal::Claimed); }
    // One for this kind of action is under way.
    bool AskFor(int action) const;
    // How many rewards wait.
    virtual int GetRewardNum() const { return CountOf(Goal::Done); }
    // One of them is for what this text tells.
    bool HasRewardFor(int text) const;

    // The player has done something that tasks of this kind count.
    void Count(int action, int num);
    // Pays once, however often it is asked; the icons fly from there. False when there is nothing to pay.
    bool Claim(Goal& goal, Vec3 from);
    static ItemReawrdInfo RewardOf(const Goal& goal);

    virtual int TextOf(const Goal& goal) const = 0;
    // Shows the player where this goes on. Some have to be waited for.
    bool Lead(const Goal& goal) const;
    bool IsWaitedFor(const Goal& goal) const { return !Places().contains(ActionOf(goal)); }

protected:
    explicit Goals(EventType news) : m_news(news) {}
    virtual ~Goals() = default;

    virtual List Tasks() const = 0;
    virtual int ActionOf(const Goal& goal) const = 0;
    virtual const std::map<int, Ways>& Places() const = 0;
    virtual bool Open() const { return true; }
    virtual void Save() = 0;
    // Something has been counted or claimed.
    virtual void Changed() {}
    virtual void Claimed(const Goal&) {}

    int CountOf(Goal::State state) const;
    void Announce();
    // What is done and hasn't been claimed, before others take their place: it has been earned.
    std::vector<ItemReawrdInfo> TakeRest();
    bool CanBeDone(const Goal& goal) const;
    // How much of what a new one asks for has to be there already
    virtual int NeededAtOnce(const Goal& goal) const { return goal.needNum; }
    // One of each group at random, of those that the player can do by now.
    template <class Row>
    std::vector<Rec<Row>> Draw(const std::vector<Rec<Row>>& table, int level) const;

private:
    EventType m_news;
};

template <class Row>
std::vector<Rec<Row>> Goals::Draw(const std::vector<Rec<Row>>& table, int level) const {
    std::map<int, std::vector<Rec<Row>>> groups;
    for (const auto& row : table)
        if (row->level <= level && row->taskType > 0 && CanBeDone(*row))
            groups[row->taskType].push_back(row);
    std::vector<Rec<Row>> drawn;
    for (const auto& [group, rows] : groups) {
        drawn.push_back(Clone(rows[size_t(Random::Range(0, int(rows.size())))]));
        drawn.back()->isReward = Goal::Running;
    }
    return drawn;
}
