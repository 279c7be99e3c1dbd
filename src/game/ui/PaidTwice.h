#pragma once

#include <string>

// Somebody has paid once more for what a player has only once, after a store that was silent. They get the gems that the gem
// shop gives for this price.
void GiveGemsFor(const std::string& priceKey);
