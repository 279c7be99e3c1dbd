/*
 * Sends each sample through four delay lines and mixes their dulled outputs back into all four, so
 * that one input leaves a dense, fading tail.
 */
#include "Room.h"
#include <cmath>

Room::Room(float seconds, int rate) {
    static const float ways[] = {0.0197f, 0.0263f, 0.0311f, 0.0373f};    // seconds, with no common measure
    for (size_t i = 0; i < m_walls.size(); ++i) {
        m_walls[i].way.resize(static_cast<size_t>(ways[i] * static_cast<float>(rate)));
        // The gain of one pass: `seconds` / ways[i] passes multiply to 10^-3, so each delay loses
        // 60 dB in `seconds`, whatever its length.
        m_walls[i].keep = std::pow(10.0f, -3 * ways[i] / seconds);
    }
}

std::pair<float, float> Room::Answer(float in) {
    std::array<float, 4> heard;
    float sum = 0;
    for (size_t i = 0; i < 4; ++i) {
        Wall& wall = m_walls[i];
        wall.dull += 0.55f * (wall.way[wall.at] - wall.dull);
        heard[i] = wall.dull * wall.keep;
        sum += heard[i];
    }
    for (size_t i = 0; i < 4; ++i) {
        Wall& wall = m_walls[i];
        wall.way[wall.at] = in + heard[i] - sum / 2;    // the mirror matrix keeps the energy
        wall.at = wall.at + 1 == wall.way.size() ? 0 : wall.at + 1;
    }
    return {heard[0] + heard[2], heard[1] + heard[3]};
}
