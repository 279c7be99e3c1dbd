/*
 * Writes the time left until m_end into its label every second, then calls m_then once. Both Until
 * and OnShow start Run, so a moment set too early to run begins to count when the text is shown.
 */
#include "game/ui/Countdown.h"

#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/draw/Label.h"
#include "game/core/Texts.h"

COMPONENT(Countdown, Component);
SETTINGS(Countdown, lead, over);

void Countdown::OnShow() {
    if (m_end)
        m_running = Start(Run());
}

void Countdown::Until(int64_t end, std::function<void()> then) {
    m_end = end;
    m_then = std::move(then);
    m_running.Stop();
    if (Running())
        m_running = Start(Run());
}

int Countdown::Left() const { return int(std::max<int64_t>(0, m_end - Clock::Now())); }

void Countdown::SetBrief(bool brief) {
    if (std::exchange(m_brief, brief) != brief && m_end)
        Show();
}

void Countdown::Show() const {
    std::string time = (lead ? Texts::Of(lead) : "") + (m_brief ? TimeUtil::FormaTimeToZhenShu : format)(Left());
    Owner().GetDown<Label>(true)->SetText(Left() == 0 && over ? Texts::Of(over) : time);
}

Task Countdown::Run() {
    for (Show(); Left() > 0; Show())
        co_await Seconds(Clock::ToNextSecond());
    co_await NextFrame();
    // Emptied before the call, so that the callback may set a new moment and callback through
    // Until.
    if (auto then = std::exchange(m_then, {}))
        then();
}
