#pragma once

#include <string>

// Several maps may be reached within the same hour. Each shall have an evening of its own: a new one opens when the player has
// slept since it was reached, and since the latest one has opened. Asked by whoever opens it right after.
bool HasSleptOnIt(const std::string& map);
