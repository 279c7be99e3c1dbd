/*
 * Spreads out from the start, cheapest way first (Dijkstra's algorithm), until a cell is reached
 * for which `away` gives 0. Find and FindAny are the same Walk with a different `away`; it isn't
 * added to the cost, but says when to stop and which cell to fall back on. Search keeps the best
 * known way to each cell, and PathTo reads it backwards.
 */
#include "game/board/PathFinder.h"

#include <algorithm>
#include <queue>
#include <tuple>

static constexpr Cell kWays[] = {{-1, 0}, {1, 0}, {0, -1}, {0, 1}, {-1, -1}, {1, 1}, {-1, 1}, {1, -1}};
// 14 to 10 is close to the diagonal of a square, and whole numbers make equal ways compare as
// exactly equal.
static constexpr int kEdge = 10, kCorner = 14;  // what a step costs

bool PathFinder::IsFree(Cell cell) const {
    auto node = m_nodes.find(cell);
    return node != m_nodes.end() && node->second;
}

std::optional<Cell> PathFinder::Nearest(Vec3 place) const {
    std::optional<Cell> nearest;
    std::pair<float, Cell> least;
    // The cell is compared after the distance, so a tie doesn't depend on the order of the
    // unordered map.
    for (const auto& [cell, free] : m_nodes)
        if (std::pair away((Grid::Centre(cell) - place).Length(), cell); !nearest || away < least) {
            least = away;
            nearest = cell;
        }
    return nearest;
}

bool PathFinder::CanStep(Cell from, Cell step) const {
    bool corner = step.x != 0 && step.y != 0;
    // A step from (0,0) to (1,1) needs (1,0) and (0,1) free too. Whether the cell itself is free,
    // the caller asks.
    return !corner || (m_steps == Crosswise && IsFree(from + Cell{step.x, 0}) && IsFree(from + Cell{0, step.y}));
}

// All cells that can be reached, the nearest first.
struct PathFinder::Search {
    using Reached = std::tuple<int, int, Cell>;  // its way's cost, when it was found, and the cell

    struct Node {
        Cell before;
        int cost;
        bool done = false;
    };

    // The start is its own predecessor, which is where PathTo stops. It isn't asked whether it is
    // free, so one can walk off a blocked cell.
    explicit Search(Cell from) { Add(from, from, 0); }

    void Add(Cell cell, Cell before, int cost) {
        auto [node, isNew] = nodes.try_emplace(cell, Node{before, cost});
        // At equal cost the way found first stays, which keeps the choice repeatable.
        if (!isNew && cost >= node->second.cost)
            return;
        node->second = {before, cost};
        // The older, dearer entry stays in the queue; Walk skips it. The running number settles
        // ties by order of discovery.
        next.emplace(cost, ++found, cell);
    }

    std::vector<Cell> PathTo(Cell cell) const {
        std::vector<Cell> path{cell};
        while (nodes.at(path.back()).before != path.back())
            path.push_back(nodes.at(path.back()).before);
        std::ranges::reverse(path);
        return path;
    }

    std::unordered_map<Cell, Node> nodes;
    std::priority_queue<Reached, std::vector<Reached>, std::greater<>> next;
    int found = 0;
};

// Until something is no longer away from the goal, or all that can be reached has been looked at.
PathFinder::Path PathFinder::Walk(Cell from, const std::function<float(Cell)>& away, int most) const {
    Search search(from);
    std::pair nearest(away(from), from);
    // Skipped entries count towards `most` too. The goal ends the loop only once it has left the
    // queue, when its cost is final.
    while (!search.next.empty() && nearest.first > 0 && most-- > 0) {
        auto [cost, order, cell] = search.next.top();
        search.next.pop();
        if (std::exchange(search.nodes.at(cell).done, true))
            continue;
        // Of cells equally near to the goal, the one reached most cheaply stays, as it came first.
        if (float left = away(cell); left < nearest.first)
            nearest = {left, cell};
        for (Cell way : kWays)
            if (IsFree(cell + way) && CanStep(cell, way))
                search.Add(cell + way, cell, cost + (way.x != 0 && way.y != 0 ? kCorner : kEdge));
    }
    // Comparing with 0 exactly works, because Find subtracts a centre from itself and FindAny
    // returns a plain 0.
    return {search.PathTo(nearest.second), nearest.first == 0};
}

PathFinder::Path PathFinder::Find(Cell from, Cell to, int most) const {
    return Walk(from, [goal = Grid::Centre(to)](Cell cell) { return (Grid::Centre(cell) - goal).Length(); }, most);
}

PathFinder::Path PathFinder::FindAny(Cell from, const std::function<bool(Cell)>& isGoal, int most) const {
    Path path = Walk(from, [&](Cell cell) { return isGoal(cell) ? 0.f : 1.f; }, most);
    // Without a goal every cell is equally far away, so the path would be just the start.
    return path.reached ? path : Path();
}
