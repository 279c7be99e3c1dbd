#pragma once
#include "Recipe.h"

// A finished sound, ready for a WAV file. Tunes have two channels in turn.
struct Sound {
    int rate = 44100;
    int channels = 1;
    std::vector<float> samples;     // -1 to 1
};

Sound PlayRecipe(const Recipe& recipe);
void WriteWav(const Sound& sound, const std::filesystem::path& file);
