#pragma once

#include "engine/core/Clock.h"
#include "engine/input/Touch.h"

// A finger that rests for so long. Asked in OnHold, it says yes once a press.
class LongPress {
public:
    static constexpr double seconds = 0.6;

    bool operator()(const Touch& touch) {
        if (touch.strayed || m_told == touch.since || Clock::Time() - touch.since < seconds)
            return false;
        m_told = touch.since;
        return true;
    }

private:
    double m_told = -1;
};

// Two taps soon after one another. Asked in OnClick, it says yes at the second; a third begins anew.
class DoubleTap {
public:
    static constexpr double seconds = 0.5;

    bool operator()(const Touch&) {
        bool second = m_first >= 0 && Clock::Time() - m_first <= seconds;
        m_first = second ? -1 : Clock::Time();
        return second;
    }

private:
    double m_first = -1;
};
