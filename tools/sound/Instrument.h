#pragma once
#include <string>
#include <vector>

// How an instrument sounds: what vibrates in it, and how its notes begin, move and end.
struct Instrument {
    // One vibrating thing. Times are the seconds until it has died away; 0 sounds as long as the note is held.
    struct Source {
        enum Kind { Tone, Noise, String };
        Kind kind = Tone;
        float colour = 1;       // tone: times the note's pitch; noise: narrowness; string: brightness from 0 to 1
        float strength = 1;
        float seconds = 1;
    };

    std::string name;
    std::vector<Source> sources;
    float attack = 0.002f;      // seconds to full strength
    float damp = 0;             // seconds to silence after the note's end; 0 rings on
    float slideFrom = 0;        // semitones beside the note where its pitch begins
    float slideSeconds = 0.1f;
    float vibratoSpeed = 0;     // swings a second
    float vibratoDepth = 0;     // semitones
    float lowpass = 0;          // hertz; 0 lets everything through
    float volume = 1;
    float pan = 0;              // -1 left to 1 right, heard in tunes
    float strum = 0;            // seconds between the notes of a chord
    float pitch = 60;           // what "x" plays
    float low = 48;             // where the chord steps 1, 2, 3 begin
};
