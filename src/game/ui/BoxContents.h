#pragma once

#include <string>
#include <vector>

struct BoxInfo;

// What a chest holds besides its own lists, as "item,weight": things for the next friend, or for the monument that the
// player works towards.
std::vector<std::string> ForThisPlayer(const BoxInfo& box);
