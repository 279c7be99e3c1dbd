#pragma once

class Object;

// A pack of stamina for an island, for those who run out of it there: one of three, for half a day.
class LandTiliBag {
public:
    // The dialog that sells it, or none when there is none to be had just now.
    static Object* OfferNew();
};
