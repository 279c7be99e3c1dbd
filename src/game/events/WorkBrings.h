#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/calendar/TimedEvent.h"

// Work on the main map brings things of an event's own: they drop from trees and rocks at which friends work, and lie among
// what producers give. What is still there when the event is over is worth nothing. The event counts, for the stamina that
// the work has cost, how many there are; where they come in several looks, each is as likely as the others:
//     WorkBrings(*this, {kMug}, [this](int stamina) { return Brew(stamina); });
void WorkBrings(const TimedEvent& event, const std::vector<std::string>& items, std::function<int(int stamina)> count);
