#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "game/calendar/TimedEvent.h"

class KanFaItem;

// An event's present to the land: for an hour trees and rocks take no time. They say so, and a button beside the map tells how
// long it lasts.
//     AtOnce music{*this, &StreetData::buffStartTime, {.help = "StreetBuff", .button = "streetBuffBtn"}};
// The player is told by a dialog with the script `AtOnceDlg`, and the hour begins when they have read it.
class AtOnce {
public:
    static constexpr int64_t kHour = 3600;
    struct Rules {
        std::string help;    // a layout that tells what it is good for
        std::string button;  // one with the script `AtOnceBtn`
    };
    template <class Event, class Run>
    AtOnce(Event& event, int64_t Run::*began, Rules rules)
        : m_event(event), m_rules(std::move(rules)), m_began([&event, began] { return event.run ? &((*event.run).*began) : nullptr; }),
          m_save([&event] { event.run.Save(); }) {
        Join();
    }
    AtOnce(const AtOnce&) = delete;
    // An event's own, or none
    static const AtOnce* Of(int event);

    // Seconds
    int64_t Left() const;
    void Begin() const;

private:
    void Join();
    bool Helps(const KanFaItem& item) const;

    const TimedEvent& m_event;
    Rules m_rules;
    std::function<int64_t*()> m_began;
    std::function<void()> m_save;
};
