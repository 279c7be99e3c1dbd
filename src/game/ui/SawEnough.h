#pragma once

// Whether the player has just come to the main map, and has seen as many screens as they may before they play (PopupQueue.h).
// What is theirs already waits, and lessons do.
bool SawEnough();
// The seconds since they have begun to play on this visit; 0 before they touch the map.
double PlayedFor();
