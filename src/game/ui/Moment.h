#pragma once

class Object;

// Something great happens on the map: nothing comes by itself for so many seconds, and no talk covers it. The map can be
// touched all the while.
void LookOn(float seconds);
// Whether this part of the canvas stands for such a moment
bool IsMoment(const Object& part);
