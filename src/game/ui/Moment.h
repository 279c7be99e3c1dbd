#pragma once

class Object;

// Something great happens on the map: nothing comes by itself for so many seconds, and no talk covers it. The map can be
// touched all the while.
void LookOn(float seconds);
bool LooksOn();  // as long as such a moment lasts
// Whether this part of the canvas stands for such a moment
bool IsMoment(const Object& part);
// Whether something else stands in front of a thing, or of the dialog in which it lies
bool IsOutOfSight(const Object& thing);
