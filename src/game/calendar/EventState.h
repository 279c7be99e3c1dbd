#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "game/core/ItemReawrdInfo.h"
#include "game/ui/RewardCell.h"

// A gift on the way of an event
struct NextGift {
    std::vector<ItemReawrdInfo> rewards;
    RewardCell::State state = RewardCell::Waiting;
};

// An event that has neither a `GiftTrack` nor a `PassTrack`, but gifts all the same
class HasGifts {
public:
    virtual ~HasGifts() = default;
    virtual std::vector<NextGift> AllGifts() const = 0;
    // What its counter says above the points
    virtual std::string Lead() const { return {}; }
};

// How an event stands, wherever a dialog shows it: the time that is left and the way to the next gift, also with a "bar",
// and with the gift itself, "next", where the layout has them. A tap on a gift that is ready is the dialog's
// `ClickGetReward`, which claims all that are, or only this one where the player chooses each. Where the
// counter has a "lead" above its points, that says so, and the counter answers as the gift does.
class EventState : public Component {
public:
    void OnFirstFrame() override;
    void ClickNext();
    // The way to the next gift, on a counter that `leads` with some words where it has a "lead". While a gift waits, it
    // speaks of that one alone.
    static void ShowWay(Object& counter, int points, int needed, RewardCell::State gift, const std::string& leads);

    int event = 0;  // by one of its numbers in the calendar
    bool asButton = false;  // the counter shows what the event's button does, not what leads to the gift

private:
    void Refresh();

    std::string m_leads;  // what the counter says before a gift is ready
};
