/*
 * Keeps a graph of places and searches it for the shortest way by A*. Nodes are known by their
 * index, so numbers stay valid until Clear. Ask joins the parts: Nearest picks both ends, Find
 * searches between them, and the answer is handed over later.
 */
#include "engine/world/PathFinder.h"

#include <queue>
#include <tuple>

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"

int PathFinder::AddNode(Vec3 place) {
    m_nodes.push_back({place, {}, true});
    return Count() - 1;
}

void PathFinder::Connect(int a, int b) {
    m_nodes.at(size_t(a)).next.push_back(b);
    m_nodes.at(size_t(b)).next.push_back(a);
}

void PathFinder::SetFree(int node, bool free) { m_nodes.at(size_t(node)).free = free; }

int PathFinder::Nearest(Vec3 place, bool onlyFree) const {
    int nearest = -1;
    float least = INFINITY;
    for (int i = 0; i < Count(); ++i) {
        float distance = (m_nodes[size_t(i)].place - place).XY().Length();
        if ((m_nodes[size_t(i)].free || !onlyFree) && distance < least) {
            least = distance;
            nearest = i;
        }
    }
    return nearest;
}

std::optional<std::vector<Vec3>> PathFinder::Find(int from, int to, int steps) const {
    if (from < 0 || to < 0 || from >= Count() || to >= Count())
        return {};
    // Serves both as the cost of a link and as the guess of what remains. A straight line is never
    // longer than a way made of such links, so the guess never exceeds the truth.
    auto distance = [&](int a, int b) { return (Place(a) - Place(b)).XY().Length(); };
    // Least guess first; among equals the lower number.
    using Candidate = std::tuple<float, int>;
    std::priority_queue<Candidate, std::vector<Candidate>, std::greater<>> open;
    std::vector<float> way(m_nodes.size(), INFINITY);
    std::vector<int> before(m_nodes.size(), -1);
    std::vector<bool> done(m_nodes.size());
    way[size_t(from)] = 0;
    open.emplace(distance(from, to), from);
    // Entries that turn out to be stale use up a step as well.
    for (; !open.empty() && steps > 0; --steps) {
        int node = std::get<1>(open.top());
        open.pop();
        if (node == to) {
            std::vector<Vec3> places;
            for (int at = to; at >= 0; at = before[size_t(at)])
                places.insert(places.begin(), Place(at));
            return places;
        }
        // A node is queued again whenever a shorter way to it turns up, so older entries may still
        // come out later.
        if (done[size_t(node)])
            continue;
        done[size_t(node)] = true;
        for (int next : m_nodes[size_t(node)].next) {
            float length = way[size_t(node)] + distance(node, next);
            // The first node isn't tested: a walker may start from one that isn't free, but can't
            // pass or reach another such node.
            if (!Free(next) || length >= way[size_t(next)])
                continue;
            way[size_t(next)] = length;
            before[size_t(next)] = node;
            open.emplace(length + distance(next, to), next);
        }
    }
    return {};
}

void PathFinder::Ask(Object& owner, Vec3 from, Vec3 to, std::function<void(std::vector<Vec3>)> answer) const {
    // Nearest gives -1 when no node is free, and Find answers that with no way.
    auto found = Find(Nearest(from), Nearest(to));
    After(&owner, 0, [found, answer] { answer(found.value_or(std::vector<Vec3>())); });
}
