/*
 * Renders a note by adding up its instrument's sources in one mono buffer and then, if asked,
 * filtering the sum. An Envelope tells how long a source lasts and how strong it is at a given
 * time. PlayNote sizes the buffer by the longest one, and each Add function builds the same
 * Envelope again, so its frames fit. ForEachBlock cuts the time into short blocks and hands the
 * pitch and a strength ramp to the source's own loop. The start time only seeds the noise here;
 * placing the note is left to the caller.
 */
#include "Voice.h"
#include "Filter.h"
#include <algorithm>
#include <cmath>
#include <complex>
#include <numbers>
#include <random>

constexpr int blockSize = 32;               // pitch and strength are worked out once a block
constexpr double highestTone = 6000;        // what lies above only sounds sharp
constexpr double heldDamp = 0.15;

static double Frequency(double pitch) {
    return 440 * std::exp2((pitch - 69) / 12);
}

// Short strings and bars die away sooner than long ones.
static double RingSeconds(const Instrument::Source& source, const Note& note) {
    if (source.kind == Instrument::Source::Noise)
        return source.seconds;
    // Pitch 72, about 523 hertz, rings for just source.seconds. An octave higher gives 0.71 of
    // that, two octaves 0.5, where the clamp holds it.
    return source.seconds * std::clamp(std::sqrt(523 / Frequency(note.pitch)), 0.5, 2.0);
}

static double PitchAt(const Instrument& instrument, const Note& note, double time) {
    double pitch = note.pitch;
    if (time < instrument.slideSeconds) {
        const double left = 1 - time / instrument.slideSeconds;
        // The slide slows down as it nears the note: from 12 semitones over 0.1 s, 3 are left at
        // 0.05 s. With slideSeconds 0 the branch is skipped, and so is the division.
        pitch += instrument.slideFrom * left * left;
    }
    if (instrument.vibratoDepth != 0)
        pitch += instrument.vibratoDepth * std::min(1.0, time / 0.3)
                 * std::sin(2 * std::numbers::pi * instrument.vibratoSpeed * time);
    return pitch;
}

namespace {
// The course of one source's strength: it sets in, dies away, and is damped when the note ends.
class Envelope {
public:
    // A source that rings by itself ignores the note's end unless the instrument damps it. One
    // without a ring time would never stop, so it gets heldDamp; thus ring or damp is above 0 and
    // End is finite. The least attack of 1 ms avoids a division by zero and a click.
    Envelope(const Instrument& instrument, const Instrument::Source& source, const Note& note)
        : m_attack(std::max(instrument.attack, 0.001f)), m_ring(RingSeconds(source, note)), m_length(note.length),
          m_damp(instrument.damp > 0 ? instrument.damp : source.seconds > 0 ? 0 : heldDamp) {
        // Tones above the base pitch gain more from force: at force 0.25 they keep 0.125 of their
        // strength, the others 0.25. A harder stroke thus sounds brighter.
        m_strength = source.strength * instrument.volume * std::pow(note.force, source.colour > 1 ? 1.5f : 1.0f);
    }

    double End() const {
        // Whichever fall is complete first ends the source: ring 1 s, length 0.2 s and damp 0.15 s
        // give 0.35 s.
        const double damped = m_damp > 0 ? m_length + m_damp : m_ring;
        return m_ring > 0 ? std::min(m_ring, damped) : damped;
    }

    float At(double time) const {
        // Both falls are straight lines in decibels and add up. With ring 1 s, length 0.2 s and
        // damp 0.1 s, the level at 0.25 s is -15 - 30 = -45 dB.
        double decibels = m_ring > 0 ? -60 * time / m_ring : 0;
        if (m_damp > 0 && time > m_length)
            decibels -= 60 * (time - m_length) / m_damp;
        return static_cast<float>(m_strength * std::min(1.0, time / m_attack) * std::pow(10, decibels / 20));
    }

private:
    double m_attack, m_ring, m_length, m_damp, m_strength;
};
}

// Calls `play(frame, frames, pitch, strength, step)` for each block; the strength moves on by `step` a frame.
template <class Play>
static void ForEachBlock(const Instrument& instrument, const Note& note, const Envelope& envelope, int rate, Play play) {
    const int frames = static_cast<int>(envelope.End() * rate);
    float strength = 0;
    for (int frame = 0; frame < frames; frame += blockSize) {
        const double time = static_cast<double>(frame) / rate;
        // Strength is taken at the block's end and becomes the next block's start, so the ramps
        // join without steps. The first begins at 0.
        const float next = envelope.At(time + static_cast<double>(blockSize) / rate);
        play(frame, std::min(blockSize, frames - frame), PitchAt(instrument, note, time), strength,
             (next - strength) / blockSize);
        strength = next;
    }
}

static void AddTone(std::vector<float>& out, const Instrument& instrument, const Instrument::Source& source,
                    const Note& note, int rate) {
    // A point on the unit circle, turned a little each frame; its imaginary part is the sine. It
    // lives outside the blocks, so the phase runs on when the pitch changes.
    std::complex<float> swing(1, 0);
    const auto play = [&](int frame, int frames, double pitch, float strength, float step) {
        const double frequency = Frequency(pitch) * source.colour;
        // Skips this block only: a tone that slides down is heard once it drops below the limit.
        if (frequency > highestTone)
            return;
        const auto turn = std::polar(1.0f, static_cast<float>(2 * std::numbers::pi * frequency / rate));
        for (int i = frame; i < frame + frames; ++i, strength += step) {
            out[i] += strength * swing.imag();
            swing = {swing.real() * turn.real() - swing.imag() * turn.imag(),
                     swing.real() * turn.imag() + swing.imag() * turn.real()};
        }
        // Rounding slowly changes the length of `swing`; bringing it back to 1 keeps the loudness
        // from drifting.
        swing /= std::abs(swing);
    };
    ForEachBlock(instrument, note, Envelope(instrument, source, note), rate, play);
}

static void AddNoise(std::vector<float>& out, const Instrument& instrument, const Instrument::Source& source,
                     const Note& note, int rate) {
    std::minstd_rand random(static_cast<unsigned>(note.start * 1000) + 1);
    std::uniform_real_distribution<float> hiss(-1, 1);
    Filter band;
    const auto play = [&](int frame, int frames, double pitch, float strength, float step) {
        // Noise above the limit is moved down to it, where a tone would be left out.
        const double frequency = std::min(Frequency(pitch), highestTone);
        band.SetBand(frequency, source.colour, rate);
        // A narrow band lets little noise through; this keeps its loudness.
        const float gain = static_cast<float>(std::sqrt(source.colour * static_cast<float>(rate) / (4 * frequency)));
        for (int i = frame; i < frame + frames; ++i, strength += step)
            out[i] += strength * gain * band.Pass(hiss(random));
    };
    ForEachBlock(instrument, note, Envelope(instrument, source, note), rate, play);
}

// A burst of noise goes round a loop as long as one swing of the string, and loses its highs on the way.
static void AddString(std::vector<float>& out, const Instrument& instrument, const Instrument::Source& source,
                      const Note& note, int rate) {
    if (Frequency(note.pitch) > highestTone)
        return;
    const float blur = 0.5f - 0.35f * source.colour;    // how much of the highs a round takes
    const double period = rate / Frequency(note.pitch);
    // The blur delays a round by about `blur` frames, so the loop and the all-pass filter share
    // what remains. Pitch 69 at 44100 hertz has a period of 100.227; colour 1 gives blur 0.15,
    // length 100, rest 0.077 and tune 0.857. Whole frames alone would put high strings out of
    // tune.
    const int length = static_cast<int>(period - blur);
    const float rest = static_cast<float>(period - blur - length);
    const float tune = (1 - rest) / (1 + rest);     // an all-pass filter for the part of a frame that is left
    const double ring = RingSeconds(source, note) * rate;
    // The loss of one round, so that ring / period rounds take 60 dB. With a ring of 1 s at 440
    // hertz it is about 0.984.
    const float keep = ring > 0 ? static_cast<float>(std::pow(10, -3 * period / ring)) : 1;

    std::minstd_rand random(static_cast<unsigned>(note.pitch * 8) + 1);
    std::uniform_real_distribution<float> pluck(-1, 1);
    std::vector<float> loop(length);
    float smooth = 0, mean = 0;
    for (float& value : loop)
        mean += value = smooth += source.colour * (pluck(random) - smooth);
    float loudness = 0.0001f;
    for (float& value : loop) {
        // The blur doesn't weaken a constant offset, so one left in the burst would go round with
        // the string.
        value -= mean / static_cast<float>(length);
        loudness += value * value;
    }
    for (float& value : loop)
        value *= 0.7f / std::sqrt(loudness / static_cast<float>(length));

    int at = 0;
    float last = 0, tuned = 0, tunedFrom = 0;
    const auto play = [&](int frame, int frames, double, float strength, float step) {
        for (int i = frame; i < frame + frames; ++i, strength += step) {
            // The old value is heard; its blurred, weakened and slightly delayed form takes its
            // place for the next round. Pitch changes within the note are ignored, since the
            // loop's length is fixed.
            const float now = loop[at];
            const float soft = keep * (now + blur * (last - now));
            last = now;
            tuned = tune * (soft - tuned) + tunedFrom;
            tunedFrom = soft;
            loop[at] = tuned;
            at = at + 1 == length ? 0 : at + 1;
            out[i] += strength * now;
        }
    };
    ForEachBlock(instrument, note, Envelope(instrument, source, note), rate, play);
}

std::vector<float> PlayNote(const Instrument& instrument, const Note& note, int rate) {
    double end = 0;
    for (const Instrument::Source& source : instrument.sources)
        end = std::max(end, Envelope(instrument, source, note).End());

    // The extra frame keeps the buffer from being empty, even for an instrument without sources.
    std::vector<float> out(static_cast<size_t>(end * rate) + 1);
    for (const Instrument::Source& source : instrument.sources) {
        const auto add = source.kind == Instrument::Source::Tone ? AddTone
                         : source.kind == Instrument::Source::Noise ? AddNoise : AddString;
        add(out, instrument, source, note, rate);
    }
    if (instrument.lowpass > 0) {
        Filter filter;
        filter.SetLow(instrument.lowpass, 0.7f, rate);
        for (float& value : out)
            value = filter.Pass(value);
    }
    return out;
}
