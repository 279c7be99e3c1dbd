#pragma once

#include <vector>

#include "game/core/ItemReawrdInfo.h"

class Object;

// Whoever asks for something that lies on the player's land counts it here, and takes what was counted: nothing that is locked or
// still to be built. On other maps there is nothing.
namespace Trade {
int Held(int itemId);
bool CanGive(const std::vector<ItemReawrdInfo>& needs);
// What goes for it, as long as it can be given
std::vector<Object*> Given(const std::vector<ItemReawrdInfo>& needs);
void Take(const std::vector<ItemReawrdInfo>& needs);
}
