#pragma once

// How one gets to land that is still under clouds: the camera shows its sign, with room for a price and an arrow. Land that has no
// sign yet comes later, and the way leads to what comes first.
class UnderClouds {
public:
    static void LeadTo(int mapType);
    static void LeadToNext();
};
