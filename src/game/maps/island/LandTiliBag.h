#pragma once

// A pack of stamina for an island, for those who run out of it there: one of three, for half a day.
class LandTiliBag {
public:
    // False when there is none to be had just now.
    static bool OfferNew();
};
