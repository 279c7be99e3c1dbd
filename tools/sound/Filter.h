/*
 * Filters one sample at a time; the state between samples is m_low and m_band, which the setters
 * leave alone, so the frequency can change between calls of Pass without a restart.
 */
#pragma once
#include <algorithm>
#include <cmath>
#include <numbers>

// A two-pole filter that stays stable while its frequency moves: lets through the lows, or a band.
class Filter {
public:
    void SetLow(double frequency, float peak, int rate) { Set(frequency, peak, rate), m_isBand = false; }
    void SetBand(double frequency, float narrowness, int rate) { Set(frequency, narrowness, rate), m_isBand = true; }

    float Pass(float in) {
        const float high = (in - m_low - (m_bend + m_damp) * m_band) * m_scale;
        const float band = m_bend * high + m_band;
        const float low = m_bend * band + m_low;
        m_band = m_bend * high + band;
        m_low = m_bend * band + low;
        return m_isBand ? m_damp * band : low;
    }

private:
    void Set(double frequency, float peak, int rate) {
        // The tangent grows without bound towards half the rate, so the frequency stops at 0.45 of
        // it: 19845 hertz at 44100.
        m_bend = static_cast<float>(std::tan(std::numbers::pi * std::min(frequency / rate, 0.45)));
        m_damp = 1 / peak;
        m_scale = 1 / (1 + m_bend * (m_bend + m_damp));
    }

    bool m_isBand = false;
    float m_bend = 0, m_damp = 1, m_scale = 1;
    float m_low = 0, m_band = 0;
};
