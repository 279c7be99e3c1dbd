#pragma once

#include <cstdint>
#include <map>

// How much of each thing Rewards has granted and not shown yet. Below zero something flew that nobody was given: a test can
// insist on none.
std::map<int, int64_t>& Granted();
