/*
 * Checks the reader and the player of sound recipes. Short texts go through Read as if they stood
 * in a file x.txt, and are judged by the message they fail with or by the notes they give. Then
 * the recipes in the RECIPES folder are played and their samples measured for loudness, silence at
 * the start and clicks. Both ways share the instruments that Orchestra loads once.
 */
#include "Sound.h"
#include <algorithm>
#include <cmath>
#include <gtest/gtest.h>
#include <sstream>

namespace fs = std::filesystem;

static const std::vector<Instrument>& Orchestra() {
    static const std::vector<Instrument> instruments = ReadInstruments(fs::path(RECIPES) / "instruments.txt");
    return instruments;
}

static Recipe Read(const std::string& text) {
    std::istringstream stream(text);
    return ReadRecipe(stream, "x.txt", Orchestra());
}

static std::string Mistake(const std::string& text) {
    try {
        Read(text);
    } catch (const std::exception& error) {
        return error.what();
    }
    // A text that is read without complaint gives this, so a case that stops failing shows up as a
    // mismatch.
    return "none";
}

TEST(SoundRecipe, TellsWhereAMistakeIs) {
    const std::pair<const char*, const char*> cases[] = {
        {"level 1\nbell: C5 H5\n", "x.txt:2: unknown note \"H5\""},
        {"bell: C5\n\ntuba: C5\n", "x.txt:3: unknown instrument \"tuba\""},
        {"volum 1\nbell: C5\n", "x.txt:1: unknown word \"volum\""},
        {"attack 1\nbell: C5\n", "x.txt:1: \"attack\" belongs below an instrument"},
        {"instrument a like bell\n  slide 3\na: C5\n", "x.txt:2: \"slide\" takes 2 numbers"},
        {"instrument a like bell\n  volume loud\na: C5\n", "x.txt:2: \"loud\" is no number"},
        {"instrument a like bell\n  pan 5\na: C5\n", "x.txt:2: \"5\" isn't between -1 and 1"},
        {"tempo nan\nbell: C5\n", "x.txt:1: \"nan\" isn't between 20 and 400"},
        {"bell at 0.1 every 0: C5\n", "x.txt:1: \"0\" isn't between 0.005 and 10"},
        {"instrument a\na: C5\n", "x.txt:2: nothing sounds in \"a\""},
        {"bell: 1\n", "x.txt:1: unknown note \"1\""},
        {"# only a remark\n", "x.txt: plays nothing"},
        {"song A\nbell: C5\n", "x.txt:1: the song needs a section \"A\" with chords"},
        {"song A\nsection A\nchords: C | Hm\nbell: C5\n", "x.txt:3: unknown chord \"Hm\""},
        {"song A\nsection A\nchords: C | G | F\nbell: C5 | D5\n", "x.txt:4: 2 bars don't fill the section's 3"},
    };
    for (const auto& [text, mistake] : cases)
        EXPECT_EQ(Mistake(text), mistake) << text;
}

TEST(SoundRecipe, PlaysWhatIsWritten) {
    const Recipe recipe = Read("tempo 120\nbeats 4\nsong A A\n"
                               "section A\n"
                               "chords: Am/E  | C G7  # two in a bar\n"
                               "harp:   1 - 4 . | 2 C#5+Bb3!\n"
                               "bass:   root\n");
    std::ostringstream notes;
    for (const Note& note : recipe.notes)
        notes << note.start << ' ' << note.length << ' ' << note.pitch << '\n';
    // At tempo 120 a beat takes half a second and a bar of 4 two seconds. "1 -" lasts two beats,
    // "." is silent, and the second bar has two entries of a second each. The notes of a chord
    // marked "!" start 0.03 apart, and the bass of Am/E is the E, 40. Notes come part by part, not
    // by time, so the bass begins at 0 again.
    const std::string once = "0 1 60\n1 0.5 72\n2 1 64\n3 1 73\n3.03 1 58\n0 2 40\n2 2 48\n";
    EXPECT_EQ(notes.str().substr(0, once.size()), once);
    // The section gives 7 notes in two bars of 2 seconds, and the song plays it twice.
    EXPECT_EQ(recipe.notes.size(), 14u);
    EXPECT_EQ(recipe.loop, 8);
}

// How sharply the wave bends at a frame; the frame after the last is the first again. A click bends it hard.
static float Bend(const Sound& sound, size_t frame) {
    const std::vector<float>& wave = sound.samples;
    // Looks at the first channel only. Adding size keeps at - step from falling below zero at
    // frame 0; the remainder takes it out again.
    const size_t size = wave.size(), step = sound.channels, at = frame * step + size;
    return std::abs(wave[(at - step) % size] - 2 * wave[at % size] + wave[(at + step) % size]);
}

// The hardest bend in the last twentieth of a second is the yardstick, and the seam may exceed it
// by half. The last frame is left out of the yardstick because its bend already reaches across the
// seam. Needs at least rate / 20 frames, as the subtraction is unsigned.
static void ExpectSmoothLoop(const Sound& sound) {
    const size_t frames = sound.samples.size() / sound.channels;
    float usual = 0;
    for (size_t frame = frames - sound.rate / 20; frame < frames - 1; ++frame)
        usual = std::max(usual, Bend(sound, frame));
    EXPECT_LE(std::max(Bend(sound, frames - 1), Bend(sound, 0)), 1.5f * usual);
}

// In decibels, the loudest fifth of a second.
static double Loudest(const Sound& sound) {
    const size_t window = sound.rate * sound.channels / 5;
    double sum = 0, highest = 0;
    for (size_t i = 0; i < sound.samples.size(); ++i) {
        // A sliding sum of squares: the newest sample comes in, the one that leaves the window
        // goes out. A steady 0.1 averages 0.01, which is -20 decibels. A sound shorter than the
        // window is still divided by all of it and so counts as quieter.
        sum += std::pow(sound.samples[i], 2) - (i < window ? 0 : std::pow(sound.samples[i - window], 2));
        highest = std::max(highest, sum);
    }
    return 10 * std::log10(highest / static_cast<double>(window));
}

static double SilentSeconds(const Sound& sound, float peak) {
    // Heard means above a fiftieth of the peak, 0.01 for a peak of 0.5. If no sample is, the whole
    // length counts as silent.
    const auto heard = std::ranges::find_if(sound.samples, [=](float sample) { return std::abs(sample) > peak / 50; });
    return static_cast<double>(heard - sound.samples.begin()) / (sound.rate * sound.channels);
}

// Every recipe of the game: it is heard at once, as loud as its like, and it ends or begins anew without a click.
TEST(SoundRecipe, AllSoundsAreFitToPlay) {
    int sounds = 0;
    for (const fs::directory_entry& entry : fs::directory_iterator(RECIPES)) {
        if (entry.path().extension() != ".txt" || entry.path().stem() == "instruments")
            continue;
        SCOPED_TRACE(entry.path().stem());
        const Recipe recipe = ReadRecipe(entry.path(), Orchestra());
        const Sound sound = PlayRecipe(recipe);
        const std::vector<float>& samples = sound.samples;
        // Also guards front() and back() below. A failed ASSERT ends the whole test, not just this
        // recipe.
        ASSERT_GT(samples.size(), sound.rate / 20u);
        ++sounds;

        float peak = 0;
        for (float sample : samples) {
            ASSERT_TRUE(std::isfinite(sample));
            peak = std::max(peak, std::abs(sample));
        }
        EXPECT_LE(peak, 0.71f);
        EXPECT_LT(SilentSeconds(sound, peak), 0.06);

        if (recipe.loop > 0) {
            ExpectSmoothLoop(sound);
            EXPECT_GE(recipe.loop, 60);
            EXPECT_NEAR(Loudest(sound), -20, 4);    // behind the effects
        } else {
            EXPECT_NEAR(Loudest(sound), -19, 7);
            EXPECT_LT(samples.size(), 2.6 * sound.rate);
            // What doesn't loop starts from silence and falls back into it, so a first or last
            // sample away from zero would click.
            EXPECT_LT(std::abs(samples.front()), 0.01f);
            EXPECT_LT(std::abs(samples.back()), 0.001f);
        }
    }
    // Keeps the test from passing when the folder holds few recipes or none.
    EXPECT_GT(sounds, 70);
}
