#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "game/calendar/TimedEvent.h"

class KanFaItem;

// An hour in which trees and rocks take no time where friends work at them, and carry a mark that tells so. The event's run
// keeps when it began, as `buffStartTime`:
//     FellingHour music{*this, "StreetBuff"};
class FellingHour {
public:
    // |help|: the layout behind the question mark on their panels
    template <class Event>
    explicit FellingHour(Event& event, const std::string& help = "")
        : m_event(event), m_began([&event] { return event.run ? &event.run->buffStartTime : nullptr; }),
          m_save([&event] { event.run.Save(); }) {
        Join(help);
    }
    FellingHour(const FellingHour&) = delete;

    void Begin();
    // Seconds that are left of it; it ends with its event.
    int64_t Left() const;

private:
    void Join(const std::string& help);
    bool Helps(const KanFaItem& item) const;

    const TimedEvent& m_event;
    std::function<int64_t*()> m_began;
    std::function<void()> m_save;
};
