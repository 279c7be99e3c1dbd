#pragma once

// The seconds since a finger was last on the screen, or struck a key. One that rests (Fingers.h) isn't there.
double FingersRestFor();
