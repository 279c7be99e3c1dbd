#pragma once

#include <SDL.h>

// The textures behind the numbers that pictures carry. For the drawing's own source files.
class Textures {
public:
    static int Make(int width, int height);
    static SDL_Texture* Get(int texture);
    static void Clear();
    static int Count();
};
