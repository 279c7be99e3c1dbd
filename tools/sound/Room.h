#pragma once
#include <array>
#include <cstddef>
#include <utility>
#include <vector>

// The echo of a small room: four delays that feed one another and lose their highs.
class Room {
public:
    Room(float seconds, int rate);
    std::pair<float, float> Answer(float in);   // left and right

private:
    struct Wall {
        std::vector<float> way;
        size_t at = 0;
        float keep = 0;
        float dull = 0;
    };
    std::array<Wall, 4> m_walls;
};
