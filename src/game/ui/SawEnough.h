#pragma once

// Whether the player has just come to the main map, and has seen as many screens as they may before they play (PopupQueue.h).
// What is theirs already waits, and lessons do.
bool SawEnough();
