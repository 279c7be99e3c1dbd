#pragma once

#include "engine/core/Component.h"
#include "engine/core/Math.h"

struct ItemInfo;

// What has to be saved, on the map. Its children are the places: each has "trouble" until it is mended, and "saved" from
// then on.
class MissionSite : public Component {
public:
    void OnFirstFrame() override;
    // A tool flies to the next place, and mends it there.
    void Mend(const ItemInfo& tool, Vec3 from);
    void ClickSite();
    // To the next place where help is needed
    void LeadTo();
    // One is on its way.
    static bool Busy();

    int event = 0;

private:
    void Show(int place, bool saved);

    int m_shown = 0;  // mended places, as far as one sees them
    int m_flying = 0;
};
