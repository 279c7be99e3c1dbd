#pragma once

#include <functional>

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"


// A text that counts down to a moment by the device's clock, for as long as it is shown:
//     m_time->Until(event.openTime + kLength, [this] { CloseAction(); });
// The template "countdown" puts it on a plate of its own.
class Countdown : public Component {
public:
    void OnShow() override;

    // In Unix seconds. What happens at the end happens once, and no earlier than in the next frame; it may ask for
    // another moment.
    void Until(int64_t end, std::function<void()> then = {});
    int Left() const;
    // Only its largest unit, where there isn't room for more
    void SetBrief(bool brief);

    std::string (*format)(int seconds) = TimeUtil::FormaTimeToDlg;
    int lead = 0;                // a text before the time
    int over = Texts::finished;  // the text at the end; 0 goes on showing the time, at zero

private:
    Task Run();
    void Show() const;

    int64_t m_end = 0;
    bool m_brief = false;
    std::function<void()> m_then;
    TaskRef m_running;
};
