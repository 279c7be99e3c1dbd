#pragma once

// The seconds since a finger was last on the screen.
double FingersRestFor();
