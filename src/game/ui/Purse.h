#pragma once

#include <string>

class Object;

// Where an icon lands that flies to a counter: in the counter, or in a copy of it when the world of a dialog lies over the map. The
// copy stands in front for three seconds and tells how much the player has; where a world has a node "purses", it comes there.
Object* LandsIn(Object* counterIcon);

// An amount as counters show it: 14 250, but 1500, as prices and rewards have it
std::string Grouped(int number);
