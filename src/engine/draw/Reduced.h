#pragma once

#include "engine/core/Object.h"

// Shows all below it smaller. Texts make up for that where they have room, so that one can still read them.
class Reduced : public Component {
public:
    float shown = 1;
};
