#pragma once

#include "engine/core/Component.h"

// Lets what a mask holds fade out towards its edges, so that one sees that there is more: how wide each edge fades, in
// units. Belongs beside the Mask.
class SoftEdges : public Component {
public:
    float left = 0, right = 0, top = 0, bottom = 0;
};
