#pragma once

#include <functional>
#include <string>

#include "game/calendar/TimedEvent.h"

// Work on the main map brings things of an event's own: they drop from trees and rocks at which friends work, and lie among
// what producers give. What is still there when the event is over is worth nothing. The event counts, for the stamina that
// the work has cost, how many there are:
//     WorkBrings(*this, kMug, [this](int stamina) { return Brew(stamina); });
void WorkBrings(const TimedEvent& event, const std::string& item, std::function<int(int stamina)> count);
