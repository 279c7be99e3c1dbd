#pragma once

#include <string>

#include "engine/core/Object.h"

// Things that fly into a button of the map's display. They only show where something has gone: it is the player's before.
class ButtonFlights {
public:
    // What was taken up from the land flies to the button whose `tag` it is, else to the orders, or to the zoo if it belongs
    // there. The first of several makes the button bounce.
    static void FlyItemToBag(const std::string& itemId, Vec3 pos, float delayTime = 0, bool isFirst = true);
    // The one that leads to other maps, or none
    static Object* Travel();
    // What goes to another map flies there.
    static void FlyAway(const std::string& itemId, Vec3 pos);
    // What was found for the first time flies into the picture book: the button with the tag "tujian", or the main map's.
    static void FlyActivityItem(const std::string& itemId, Vec3 pos, float delayTime = 0, bool isFirst = true);
    // Into one that the caller knows
    static void FlyInto(Object* button, const std::string& itemId, Vec3 pos);
};
