#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/calendar/GiftTrack.h"

class Object;
struct ItemInfo;

// A family that players merge up to its last item while an event runs. What is merged brings points, and the run
// remembers what has been on the map; the template "chain" shows it in the event's dialog.
//     MergeChain life{*this, &LuckyInfo::made, {.first = {10521}, .paysFrom = 10523, .icon = "luckyIcon"}};
class MergeChain : public Living {
public:
    struct Rules {
        std::vector<int> first = {};  // its first item; also of several families that count together
        int paysFrom = 0;         // the first that brings points, which are its `eatExp`; 0 for all
        bool built = false;       // what has to be built counts when it is, and not when it is merged
        std::function<void(int points)> late = {};  // counts what workers had finished before the player saw that the run is over
        std::string icon = {};    // rises for them, and flies to whatever has this `tag` in the event's button
        std::function<bool()> pays = {};                            // false when points are of no more use
        std::function<void(const ItemInfo& info, Object& item)> made = {};  // what else it leads to
    };
    template <class Event, class Run>
    MergeChain(Event& event, std::vector<std::string> Run::*list, Rules rules)
        : m_event(event), m_rules(std::move(rules)), m_list([&event, list] { return event.run ? &((*event.run).*list) : nullptr; }),
          m_save([&event] { event.run.Save(); }), m_pay([&event](int points) { event.AddPoints(points); }) {
        Join();
    }
    MergeChain(const MergeChain&) = delete;

    const std::vector<std::string>& Items() const;
    bool Has(const ItemInfo& info) const;
    bool IsMade(const std::string& item) const;
    bool IsWhole() const;  // all of them have been made

private:
    void Join();
    void Note(const ItemInfo& info) const;
    void Made(const ItemInfo& info, Object& item) const;

    const TimedEvent& m_event;
    Rules m_rules;
    std::function<std::vector<std::string>*()> m_list;
    std::function<void()> m_save;
    std::function<void(int)> m_pay;
    mutable std::vector<std::string> m_items;
};
