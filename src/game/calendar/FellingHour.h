#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "game/calendar/TimedEvent.h"

class KanFaItem;

// An hour in which trees and rocks take no time where friends work at them, and carry a mark that tells so. The event's run
// keeps when it began, as `buffStartTime`:
//     FellingHour music{*this, "StreetBuff", "streetBuffBtn"};
// A dialog with the script `FellingHourDlg` tells of it; the hour begins when the player has read that.
class FellingHour {
public:
    static constexpr int64_t kHour = 3600;

    // |help|: the layout behind the question mark on their panels. |button|: one with the script `FellingHourBtn`, which stands
    // beside the map and tells how long it lasts
    template <class Event>
    explicit FellingHour(Event& event, const std::string& help = "", const std::string& button = "")
        : m_event(event), m_began([&event] { return event.run ? &event.run->buffStartTime : nullptr; }),
          m_save([&event] { event.run.Save(); }) {
        Join(help, button);
    }
    FellingHour(const FellingHour&) = delete;

    // An event's own, or none
    static FellingHour* Of(int event);

    void Begin();
    // Seconds that are left of it; it ends with its event.
    int64_t Left() const;

private:
    void Join(const std::string& help, const std::string& button);
    bool Helps(const KanFaItem& item) const;

    const TimedEvent& m_event;
    std::function<int64_t*()> m_began;
    std::function<void()> m_save;
};
