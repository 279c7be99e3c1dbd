#pragma once
#include "Recipe.h"

// A finished sound. Tunes have two channels in turn.
struct Sound {
    int rate = 44100;
    int channels = 1;
    std::vector<float> samples;     // -1 to 1
};

Sound PlayRecipe(const Recipe& recipe);
// Effects are WAV files, which play at once; tunes are Ogg files, a tenth as large.
void WriteWav(const Sound& sound, const std::filesystem::path& file);
void WriteOgg(const Sound& sound, const std::filesystem::path& file);
// Written beside and then renamed, so that a stopped run leaves no half file behind.
void WriteWhole(const std::string& bytes, const std::filesystem::path& file);
