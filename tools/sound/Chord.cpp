/*
 * Reads chord symbols into tones counted in semitones from C, and lays those tones out from any
 * low pitch upwards. Parse takes the root with TakeTone, looks up the rest in a table of steps,
 * and keeps sums that may exceed 11; FromLow brings them into the wanted octave when they are
 * asked for.
 */
#include "Chord.h"
#include <algorithm>

namespace {
struct ChordKind {
    std::string_view suffix;
    std::vector<int> steps;     // semitones above the root; the third one is the fifth
};
}

static const ChordKind chordKinds[] = {
    {"", {0, 4, 7}},        {"m", {0, 3, 7}},         {"7", {0, 4, 7, 10}}, {"m7", {0, 3, 7, 10}},
    {"maj7", {0, 4, 7, 11}}, {"6", {0, 4, 7, 9}},      {"m6", {0, 3, 7, 9}}, {"sus4", {0, 5, 7}},
    {"7sus4", {0, 5, 7, 10}}, {"add9", {0, 4, 7, 2}},  {"dim", {0, 3, 6}},
};

static int FromLow(int tone, int low) {
    // The remainder of a negative number is negative in C++, hence the second round: tone 16 from
    // 48 gives -8, then 4, so 52.
    return low + ((tone - low) % 12 + 12) % 12;
}

std::optional<int> TakeTone(std::string_view& text) {
    // A letter's position is its semitone, as in D at 2 and F at 5. The blanks stand for the black
    // keys, so a blank in the text is refused beforehand.
    static const std::string_view letters = "C D EF G A B";
    const size_t tone = text.empty() || text[0] == ' ' ? std::string_view::npos : letters.find(text[0]);
    if (tone == std::string_view::npos)
        return std::nullopt;
    text.remove_prefix(1);
    const int shift = text.starts_with('#') ? 1 : text.starts_with('b') ? -1 : 0;
    text.remove_prefix(shift != 0);
    // The added 12 keeps "Cb" from going below zero: 0 + 12 - 1 gives 11.
    return static_cast<int>(tone + 12 + shift) % 12;
}

std::optional<Chord> Chord::Parse(std::string_view symbol) {
    const std::optional<int> root = TakeTone(symbol);
    const size_t slash = symbol.find('/');
    const auto kind = std::ranges::find(chordKinds, symbol.substr(0, slash), &ChordKind::suffix);
    if (!root || kind == std::end(chordKinds))
        return std::nullopt;

    Chord chord;
    chord.m_bass = *root;
    chord.m_fifth = *root + kind->steps[2];
    for (int step : kind->steps)
        chord.m_tones.push_back(*root + step);
    if (slash != std::string_view::npos) {
        symbol.remove_prefix(slash + 1);
        const std::optional<int> bass = TakeTone(symbol);
        if (!bass || !symbol.empty())
            return std::nullopt;
        // Replaces the lowest tone alone; the fifth and the steps stay those of the root.
        chord.m_bass = *bass;
    }
    return chord;
}

int Chord::Root(int low) const {
    return FromLow(m_bass, low);
}

int Chord::Fifth(int low) const {
    return FromLow(m_fifth, low);
}

int Chord::Step(int number, int low) const {
    std::vector<int> steps;
    for (int tone : m_tones)
        steps.push_back(FromLow(tone, low));
    std::ranges::sort(steps);
    const int count = static_cast<int>(steps.size());
    // Numbers beyond the chord go on an octave higher: C from 48 has 48, 52 and 55, so step 4 is
    // 60. Numbers start at 1.
    return steps[(number - 1) % count] + 12 * ((number - 1) / count);
}
