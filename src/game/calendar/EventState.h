#pragma once

#include "engine/core/Component.h"

// How an event stands, wherever a dialog shows it: the time that is left and the way to the next gift, also with a "bar",
// and with the gift itself, "next", where the layout has them. A tap on a gift that is ready claims all that are.
class EventState : public Component {
public:
    void OnFirstFrame() override;

    int event = 0;  // by one of its numbers in the calendar

private:
    void Refresh();
};
