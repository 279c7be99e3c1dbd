#pragma once

#include "engine/core/Object.h"

// A coast, part by part from the left: what is finished, with its planks, what the workers are at, and ruins. The same stands
// on the map and in the dialog.
class SeaboardView : public Component {
public:
    // So many parts stand. As long as it is being built one sees what is still missing.
    void Show(int built, bool building);
    // The part that is nearest to a place, from left to right
    int PartAt(Vec3 world) const;
    // The last one of them comes down from the sky.
    Sought<Object> LowerLast();

private:
    int m_built = 0;
};
