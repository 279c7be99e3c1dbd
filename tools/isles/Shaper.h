#pragma once

#include <map>
#include <random>
#include <span>
#include <string_view>

#include "Plan.h"
#include "engine/world/Grid.h"

// Draws an island: parts around some middles, a coast with bays or one that shows something from above, a path up to the
// landmark, and in each part what lies in the same part of the first island. Its number is the seed, so that it stays the same.
// What it places are the sights of the theme: "^" the landmark, "!" the harbour, ">" what is the island's own, "`" houses and
// "|" lamps by the path, ";" trees, "%" and "*" at the coast, and the rest in the sea.
class Shaper {
public:
    Shaper(const std::string& content, const Plan& plan);
    std::string Draw();

private:
    struct Middle {
        char part;
        float x, y, size;
    };

    void LayLand();
    void LayShape(std::vector<Middle> middles);
    void PutSights();
    Cell Harbour() const;
    void LayPath();
    void PutScenery();
    void PutBridge();
    void PutThings();
    void PutOne(char part, char thing);
    bool PutScene(char part, const std::vector<std::string>& scene);
    void GrowThickets();
    void ShowPeople();
    void ShowChests();
    bool IsFree(Cell cell) const;
    bool HasSea(Cell cell) const;
    bool HasBefore(Cell cell, std::span<const Cell> places, std::string_view things) const;
    bool IsHidden(Cell cell) const;
    bool IsOpen(Cell cell) const;
    bool IsBySomebody(Cell cell) const;
    int CrowdAt(Cell cell) const;
    int CoveredFrom(Cell cell) const;
    float Chance(float from, float to) { return from + (to - from) * float(m_random() % 4096) / 4096; }
    Cell AnyOf(const std::vector<Cell>& cells) { return cells[m_random() % cells.size()]; }
    template <class Fits>
    std::vector<Cell> Where(Fits fits) const;

    const Plan& m_plan;
    int m_parts, m_width, m_height;
    Cell m_landmark;
    std::mt19937 m_random;
    std::map<char, std::string> m_things;  // by part, a letter for each
    std::map<Cell, std::string> m_signs;   // what is no sea
};
