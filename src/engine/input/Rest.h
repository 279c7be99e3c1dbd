#pragma once

// The seconds since a finger was last on the screen, or struck a key.
double FingersRestFor();
