#pragma once

#include "game/calendar/EventFigure.h"

// Who tells of a trail, on the map, with the tickets that its next step takes
class TrailNpc : public EventFigure {
protected:
    void Refresh() override;
};
