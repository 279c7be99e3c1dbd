#include "Shaper.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <sstream>

#include "engine/data/Files.h"

static constexpr int kWide = 29, kMiddling = 25;

Shaper::Shaper(const std::string& content, const Plan& plan) : m_plan(plan), m_random(unsigned(plan.island)) {
    bool isSmall = plan.island < 500, isWide = plan.island >= 700;
    m_width = isWide ? kWide : isSmall ? 21 : kMiddling;
    m_height = m_width - 1;
    std::string text;
    ReadFile(LandFile(content, plan.like), text);
    std::istringstream signs(text.substr(text.find("\nmap\n") + 5));
    for (std::string sign; signs >> sign;)
        if (std::isdigit(static_cast<unsigned char>(sign[0])) && std::isalpha(static_cast<unsigned char>(sign[1])))
            m_things[sign[0]] += sign[1];
    if (isWide)
        return;
    for (auto& [part, things] : m_things)
        std::erase_if(things, [](char thing) { return std::string("vdi").find(thing) != std::string::npos; });  // what is mended, and who asks
    m_things['1'] += isSmall ? "1" : "23";  // the statue, or two who trade
}

std::string Shaper::Draw() {
    LayLand();
    PutSights();
    PutThings();
    std::string text = "theme " + m_plan.theme + "\nmap\n";
    for (int y = 0; y < m_height; ++y) {
        for (int x = 0; x < m_width; ++x) {
            auto sign = m_signs.find({x, y});
            text += (x ? " " : "") + (sign == m_signs.end() ? ".." : sign->second);
        }
        text += "\n";
    }
    return text;
}

template <class Fits>
std::vector<Cell> Shaper::Where(Fits fits) const {
    std::vector<Cell> cells;
    for (int y = 0; y < m_height; ++y)
        for (int x = 0; x < m_width; ++x)
            if (Cell cell{x, y}; fits(cell))
                cells.push_back(cell);
    return cells;
}

bool Shaper::IsFree(Cell cell) const {
    auto sign = m_signs.find(cell);
    return sign != m_signs.end() && sign->second[1] == '.' && sign->second[0] != '0';
}

static const Cell kSides[] = {{1, 0}, {-1, 0}, {0, 1}, {0, -1}};

bool Shaper::HasSea(Cell cell) const {
    return std::ranges::any_of(kSides, [&](Cell side) { return !m_signs.contains(cell + side); });
}

// Players arrive at the near end of the screen, which is the lower left here, and work their way up.
void Shaper::LayLand() {
    std::vector<Middle> middles{{'1', 0.30f, 0.73f, 0.25f}, {'2', 0.18f, 0.44f, 0.21f}, {'3', 0.62f, 0.74f, 0.21f},
                                {'4', 0.48f, 0.46f, 0.2f},  {'5', 0.27f, 0.17f, 0.19f}, {'6', 0.78f, 0.47f, 0.2f},
                                {'7', 0.66f, 0.18f, 0.22f}, {'8', 0.89f, 0.9f, 0.1f}};
    middles.resize(m_width == kWide ? 8 : m_width == kMiddling ? 6 : 5);
    float more = m_width == kWide ? 0.9f : 1;
    bool hasLake = m_random() % 2;
    for (Middle& middle : middles)
        if (middle.part != '8')
            middle = {middle.part, 0.5f + (middle.x - 0.5f) * 0.86f + Chance(-0.04f, 0.04f),
                      0.5f + (middle.y - 0.5f) * 0.86f + Chance(-0.04f, 0.04f), middle.size * more * Chance(0.9f, 1.06f)};
    float turns[] = {Chance(0, 6), Chance(0, 6), Chance(0, 6)};
    const Middle& heart = middles[3];
    for (int y = 1; y < m_height - 1; ++y)
        for (int x = 1; x < m_width - 1; ++x) {
            float u = (float(x) + 0.5f) / float(m_width), v = (float(y) + 0.5f) / float(m_height);
            float coast = 0.018f * (std::sin(u * 19 + turns[0]) + std::sin(v * 23 + turns[1]) + std::sin((u + v) * 31 + turns[2]));
            auto away = [=](const Middle& middle) { return std::hypot(u - middle.x, v - middle.y) / middle.size; };
            auto nearest = std::ranges::min_element(middles, {}, away);
            bool isLake = hasLake && std::hypot(u - heart.x, v - heart.y) < 0.07f;
            if (away(*nearest) + coast / nearest->size < 1 && !isLake)
                m_signs[{x, y}] = {nearest->part, '.'};
        }
}

// The island's landmark stands far up, its harbour near the beach where players arrive; smaller sights stand on the coast.
void Shaper::PutSights() {
    auto nearest = [&](float u, float v) {
        auto cells = Where([&](Cell cell) { return m_signs.contains(cell) && m_signs.contains(cell + Cell{1, 1}); });
        return *std::ranges::min_element(cells, {}, [&](Cell cell) {
            return std::hypot(float(cell.x) - u * float(m_width), float(cell.y) - v * float(m_height));
        });
    };
    auto clear = [&](Cell at, int size, char sight) {
        for (int y = 0; y < size; ++y)
            for (int x = 0; x < size; ++x)
                if (m_signs.contains(at + Cell{x, y}))
                    m_signs[at + Cell{x, y}] = "0.";
        m_signs[at + Cell{0, size - 1}] = {'0', sight};
    };
    clear(nearest(0.48f, m_width == kWide ? 0.2f : 0.32f), 3, '^');
    clear(nearest(0.47f, 0.86f), 2, '!');
    for (int i = 0; i < 7; ++i) {
        auto coast = Where([&](Cell cell) { return IsFree(cell) && HasSea(cell); });
        m_signs[AnyOf(coast)] = std::string("0") + "%*"[i % 2];
    }
    for (char swims : std::string("@~&=+?$~+=")) {
        auto sea = Where([&](Cell cell) {
            return !m_signs.contains(cell) && std::ranges::none_of(kSides, [&](Cell side) { return m_signs.contains(cell + side); });
        });
        if (!sea.empty())
            m_signs[AnyOf(sea)] = {'.', swims};
    }
}

// Of one kind up to three lie together, so that there is something to merge at first sight.
void Shaper::PutThings() {
    for (auto& [part, things] : m_things) {
        auto free = [&, part = part](Cell cell) { return IsFree(cell) && m_signs[cell][0] == part; };
        std::ranges::sort(things);
        char last = 0;
        int together = 0;
        Cell at;
        for (char thing : things) {
            std::vector<Cell> beside;
            if (thing == last && together % 3)
                beside = Where([&](Cell cell) {
                    return free(cell) && std::ranges::any_of(kSides, [&](Cell side) {
                        auto sign = m_signs.find(cell + side);
                        return sign != m_signs.end() && sign->second == std::string{part, thing};
                    });
                });
            if (beside.empty())
                beside = Where([&](Cell cell) {
                    return free(cell) && std::ranges::all_of(kSides, [&](Cell side) { return IsFree(cell + side) || !m_signs.contains(cell + side); });
                });
            if (beside.empty())
                beside = Where(free);
            if (beside.empty())
                break;
            m_signs[AnyOf(beside)][1] = thing;
            together = thing == last ? together + 1 : 1;
            last = thing;
        }
    }
}
