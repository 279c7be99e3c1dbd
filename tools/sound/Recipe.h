#pragma once
#include "Instrument.h"
#include <filesystem>
#include <istream>
#include <string>
#include <vector>

// One stroke of an instrument. Pitch counts semitones; 69 is the A of 440 hertz.
struct Note {
    size_t instrument = 0;      // place in Recipe::instruments
    float pitch = 60;
    float force = 1;
    double start = 0;           // seconds
    double length = 0;
};

// What a recipe file says, ready to be played: a short effect, or a tune that begins anew after `loop` seconds.
struct Recipe {
    std::vector<Instrument> instruments;
    std::vector<Note> notes;
    double loop = 0;
    float level = 0;            // decibels louder or softer than its kind
    float room = 0;             // share of echo
    float roomSeconds = 0.5f;
};

// Reads a recipe that may use `shared` instruments beside its own. content/sounds/README.md tells the language.
// A mistake throws std::runtime_error with "file:line: what is wrong".
Recipe ReadRecipe(std::istream& text, const std::string& file, const std::vector<Instrument>& shared);
Recipe ReadRecipe(const std::filesystem::path& file, const std::vector<Instrument>& shared);

// Reads a file that holds instruments alone.
std::vector<Instrument> ReadInstruments(const std::filesystem::path& file);
