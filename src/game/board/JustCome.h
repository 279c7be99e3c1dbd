#pragma once

#include <string>

#include "engine/core/Component.h"

// On what has come by itself while the player was there, with its land or out of something. Until it is moved from the cell to which it
// came they may not know that it lies there.
class JustCome : public Component {
public:
    std::string cell;
};
