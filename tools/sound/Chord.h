#pragma once
#include <optional>
#include <string_view>
#include <vector>

// A chord as written over a tune ("Am7", "C/E"): which of the twelve tones it holds, and where to find them.
class Chord {
public:
    static std::optional<Chord> Parse(std::string_view symbol);

    int Root(int low) const;                // the bass tone, at `low` or less than an octave above
    int Fifth(int low) const;
    int Step(int number, int low) const;    // counts the chord's tones upwards from `low`; the lowest is 1

private:
    int m_bass = 0;
    int m_fifth = 0;
    std::vector<int> m_tones;
};

// Reads a tone name such as "C", "F#" or "Bb" from the front of `text` and takes it off; 0 is C.
std::optional<int> TakeTone(std::string_view& text);
