/*
 * Turns a recipe into finished samples and packs them into a file. The loop length picks the path:
 * an effect becomes mono at 44100 hertz with its tail trimmed, a tune becomes interleaved stereo
 * at 22050 hertz with its length kept, so that its end meets its beginning. Both lay the notes
 * into a stereo buffer, add echo and soften it in place, then scale it to a wanted loudness.
 * Loudness is measured after the echo, so the echo counts; trimming follows the scaling, because
 * its threshold is absolute.
 */
#include "Sound.h"
#include "Filter.h"
#include "Room.h"
#include "Voice.h"
#include <algorithm>
#include <array>
#include <cstdint>
#include <cmath>
#include <fstream>
#include <random>
#include <stdexcept>

constexpr float ceiling = 0.708f;               // -3 dB
constexpr float effectLoudness = 0.14f;         // -17 dB in the loudest fifth of a second
constexpr float tuneLoudness = 0.051f;          // -26 dB over the whole tune: it stays behind what happens
constexpr double softCut = 5200;                // hertz; nothing is ever shrill

using Stereo = std::array<std::vector<float>, 2>;

static float FromDecibels(float decibels) {
    return std::pow(10.0f, decibels / 20);
}

// Lays all notes over one another. What rings on after a tune's end is heard at its beginning.
static Stereo MixNotes(const Recipe& recipe, int rate) {
    Stereo mix;
    // A tune's buffer has its full length from the start; an effect's begins empty and grows with
    // its notes.
    if (recipe.loop > 0)
        mix.fill(std::vector<float>(static_cast<size_t>(std::lround(recipe.loop * rate))));

    // The fixed seed gives the same shifts on each run, so an unchanged recipe keeps its sound.
    std::minstd_rand random(1);
    std::uniform_real_distribution<float> human(0, 1);
    for (Note note : recipe.notes) {
        const Instrument& instrument = recipe.instruments[note.instrument];
        if (recipe.loop > 0) {      // players are never exact
            note.start += 0.012 * human(random);
            note.force *= 0.9f + 0.2f * human(random);
        }
        const std::vector<float> voice = PlayNote(instrument, note, rate);
        size_t at = static_cast<size_t>(note.start * rate);
        if (recipe.loop == 0 && at + voice.size() > mix[0].size())
            mix[0].resize(at + voice.size()), mix[1].resize(at + voice.size());
        // Equal power: the squares of both gains add up to 1, so the middle gives 0.707 to each
        // side. Pan must lie within -1 and 1, or one root is NaN.
        const float left = std::sqrt((1 - instrument.pan) / 2), right = std::sqrt((1 + instrument.pan) / 2);
        for (float value : voice) {
            // In a tune of 10 s at 22050 hertz, a voice that starts at 9.9 s reaches frame 220500
            // and goes on at 0. An effect's buffer was just made long enough, so it doesn't wrap.
            if (at >= mix[0].size())
                at %= mix[0].size();
            mix[0][at] += value * left;
            mix[1][at] += value * right;
            ++at;
        }
    }
    return mix;
}

// Adds the room and takes the edge off. A tune hears its own end first, so that it begins amid its own echo.
static void Finish(Stereo& mix, const Recipe& recipe, int rate) {
    Room room(recipe.roomSeconds, rate);
    std::array<std::array<Filter, 2>, 2> soft;
    for (auto& pair : soft) {
        pair[0].SetLow(softCut, 0.54f, rate);
        pair[1].SetLow(softCut, 1.31f, rate);
    }
    const size_t frames = mix[0].size();
    const size_t before = recipe.loop > 0 ? std::min<size_t>(frames, 3 * rate) : 0;
    // A 10 s tune has 220500 frames, so i starts at 154350: the first 66150 turns only fill the
    // room and the filters, and the second pass writes. The first must not write, or the second
    // would read frames that already hold echo. An effect has `before` = 0 and gets the writing
    // pass alone.
    for (size_t i = frames - before; i < 2 * frames; ++i) {
        const size_t at = i % frames;
        const auto [left, right] = room.Answer(recipe.room * (mix[0][at] + mix[1][at]));
        const float out[] = {soft[0][1].Pass(soft[0][0].Pass(mix[0][at] + left)),
                             soft[1][1].Pass(soft[1][0].Pass(mix[1][at] + right))};
        if (i >= frames)
            mix[0][at] = out[0], mix[1][at] = out[1];
    }
}

// The highest mean strength of any stretch of `window` samples. Lows count less, as they do for the ear.
static float Loudness(const std::vector<float>& samples, size_t window, int rate) {
    Filter lows;
    lows.SetLow(250, 0.5f, rate);
    std::vector<float> power(samples.size());
    double sum = 0, highest = 0;
    for (size_t i = 0; i < samples.size(); ++i) {
        const float heard = samples[i] - lows.Pass(samples[i]);
        power[i] = heard * heard;
        // A sliding sum: the newest power comes in, the one `window` samples old goes out. With
        // the whole tune as window nothing goes out, and the highest sum is the total. A sound
        // shorter than the window is still divided by the full window, so it counts as quieter.
        sum += power[i] - (i >= window ? power[i - window] : 0);
        highest = std::max(highest, sum);
    }
    return static_cast<float>(std::sqrt(highest / static_cast<double>(window)));
}

static void SetLevel(std::vector<float>& samples, float loudness, float wanted) {
    float peak = 0;
    for (float value : samples)
        peak = std::max(peak, std::abs(value));
    // The smaller gain wins. Loudness 0.07 with 0.14 wanted asks for 2, but a peak of 0.5 allows
    // only 0.708 / 0.5 = 1.416. The floors of 1e-6 keep silence from dividing by zero.
    const float gain = std::min(wanted / std::max(loudness, 1e-6f), ceiling / std::max(peak, 1e-6f));
    for (float& value : samples)
        value *= gain;
}

// Cuts off what can't be heard any more, and lets the rest end in silence.
static void TrimEnd(std::vector<float>& samples, int rate) {
    while (!samples.empty() && std::abs(samples.back()) < 0.005f)
        samples.pop_back();
    // At 44100 hertz the last 2940 samples fade, the very last to exactly 0. If all was trimmed
    // away, `fade` is 0 and the loop doesn't run.
    const size_t fade = std::min<size_t>(samples.size(), rate / 15);
    for (size_t i = 0; i < fade; ++i)
        samples[samples.size() - 1 - i] *= static_cast<float>(i) / static_cast<float>(fade);
}

static Sound PlayEffect(const Recipe& recipe) {
    Sound sound;
    Stereo mix = MixNotes(recipe, sound.rate);
    // Finish keeps the buffer's length, so the echo needs this silence added beforehand to ring
    // out in; otherwise it would break off with the last note.
    if (recipe.room > 0)
        for (std::vector<float>& side : mix)
            side.resize(side.size() + static_cast<size_t>(recipe.roomSeconds * static_cast<float>(sound.rate)));
    Finish(mix, recipe, sound.rate);
    sound.samples = std::move(mix[0]);
    const float loudness = Loudness(sound.samples, sound.rate / 5, sound.rate);
    SetLevel(sound.samples, loudness, effectLoudness * FromDecibels(recipe.level));
    TrimEnd(sound.samples, sound.rate);
    return sound;
}

static Sound PlayTune(const Recipe& recipe) {
    Sound sound;
    sound.rate = 22050;
    sound.channels = 2;
    Stereo mix = MixNotes(recipe, sound.rate);
    Finish(mix, recipe, sound.rate);
    const size_t frames = mix[0].size();
    const float loudness = (Loudness(mix[0], frames, sound.rate) + Loudness(mix[1], frames, sound.rate)) / 2;
    sound.samples.reserve(2 * frames);
    for (size_t i = 0; i < frames; ++i)
        sound.samples.insert(sound.samples.end(), {mix[0][i], mix[1][i]});
    SetLevel(sound.samples, loudness, tuneLoudness * FromDecibels(recipe.level));
    return sound;
}

Sound PlayRecipe(const Recipe& recipe) {
    return recipe.loop > 0 ? PlayTune(recipe) : PlayEffect(recipe);
}

static void Append(std::string& bytes, uint32_t value, int count) {
    // Lowest byte first, as WAV wants: 300 in two bytes gives 44, then 1. A negative sample turned
    // into uint32_t keeps its two's complement in the low 16 bits.
    for (int i = 0; i < count; ++i)
        bytes += static_cast<char>(value >> (8 * i));
}

void WriteWav(const Sound& sound, const std::filesystem::path& file) {
    const uint32_t size = static_cast<uint32_t>(sound.samples.size() * 2);
    std::string bytes = "RIFF";
    bytes.reserve(size + 44);
    // The RIFF size leaves out its own first 8 bytes: 44 of header less 8, plus the samples.
    Append(bytes, size + 36, 4);
    bytes += "WAVEfmt ";
    Append(bytes, 16, 4);
    Append(bytes, 1, 2);
    Append(bytes, sound.channels, 2);
    Append(bytes, sound.rate, 4);
    Append(bytes, sound.rate * sound.channels * 2, 4);
    Append(bytes, sound.channels * 2, 2);
    Append(bytes, 16, 2);
    bytes += "data";
    Append(bytes, size, 4);
    // Clamped before scaling, since a value beyond 16 bits would wrap round to the other sign.
    for (float value : sound.samples)
        Append(bytes, static_cast<uint32_t>(std::lround(std::clamp(value, -1.0f, 1.0f) * 32767)), 2);
    WriteWhole(bytes, file);
}

void WriteWhole(const std::string& bytes, const std::filesystem::path& file) {
    const std::filesystem::path draft = file.string() + ".part";
    std::ofstream out(draft, std::ios::binary);
    // Closing flushes the last bytes, so a full disk shows up here, before the rename replaces the
    // earlier file. A draft that couldn't be opened fails at the write.
    if (!out.write(bytes.data(), static_cast<std::streamsize>(bytes.size())) || (out.close(), !out))
        throw std::runtime_error(draft.string() + ": can't be written");
    std::filesystem::rename(draft, file);
}
