#pragma once

#include <functional>
#include <optional>
#include <unordered_map>
#include <vector>

#include "engine/world/Grid.h"

// The ground on which somebody walks, and the ways over it. It knows no screen. Each cell is a node that can be walked on
// or is blocked; where there is none, nobody can go. Of several ways that are equally short it always takes the same.
//     PathFinder paths(PathFinder::Crosswise);
//     for (Cell cell : painted) paths.Set(cell, true);
//     paths.Set(rock, false);                        // and true again when it has been cleared
//     auto path = paths.Find(from, to);
class PathFinder {
public:
    enum Steps { Straight, Crosswise };  // over the edges alone, or also past the corner of two free cells
    explicit PathFinder(Steps steps = Straight) : m_steps(steps) {}

    void Set(Cell cell, bool free) { m_nodes[cell] = free; }
    void Remove(Cell cell) { m_nodes.erase(cell); }
    bool IsFree(Cell cell) const;

    // The node that is nearest to a place, blocked or not; none on empty ground.
    std::optional<Cell> Nearest(Vec3 place) const;

    struct Path {
        std::vector<Cell> cells;  // from the start on; empty when there is none
        bool reached = false;     // else it ends where one comes nearest to the goal
    };
    // Looks at so many cells at most, then goes as far as it has got.
    Path Find(Cell from, Cell to, int most = 20000) const;
    // To the nearest of several
    Path FindAny(Cell from, const std::function<bool(Cell)>& isGoal, int most = 20000) const;

private:
    struct Search;
    bool CanStep(Cell from, Cell step) const;
    Path Walk(Cell from, const std::function<float(Cell)>& away, int most) const;

    std::unordered_map<Cell, bool> m_nodes;
    Steps m_steps;
};
