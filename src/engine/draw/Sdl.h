#pragma once

// For the drawing's own source files.
#include <SDL.h>

SDL_Renderer* WindowRenderer();
