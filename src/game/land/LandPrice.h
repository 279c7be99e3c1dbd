#pragma once

// The energy that lifts the clouds from an area of the main map
class LandPrice {
public:
    // Who has opened all land, and holds that much, has no use for more: it isn't sold to them until they have spent some.
    static constexpr int kPlenty = 3000;
    static bool IsEnergyOfUse();
};
