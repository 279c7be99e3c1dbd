#pragma once

#include <string>

#include "engine/core/Clock.h"
#include "engine/core/Component.h"

// On what has come by itself, with its land or out of something. Until it is moved from the cell to which it came, its player may not
// know that it lies there.
class JustCome : public Component {
public:
    std::string cell;
    const double at = Clock::Time();
};
