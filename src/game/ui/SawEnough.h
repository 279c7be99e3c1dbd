#pragma once

// Whether the player has just come to the main map, and has seen as many screens as they may before they play (PopupQueue.h).
// What is theirs already waits, and lessons do.
bool SawEnough();
// Whether something that has ended has shown itself, and what it leaves is being taken.
bool SettlesWhatEnded();
// The seconds since they have begun to play on this visit; 0 before they touch the map.
double PlayedFor();
