#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/core/Math.h"

class Object;

// Ways between places that walkers may stand on. Answers come in a later frame, so that asking never costs the frame
// in which something is tapped. Among equal ways the same is always taken.
class PathFinder {
public:
    // Returns the node's number.
    int AddNode(Vec3 place);
    void Connect(int a, int b);  // both ways
    void SetFree(int node, bool free);
    bool Free(int node) const { return m_nodes.at(size_t(node)).free; }
    Vec3 Place(int node) const { return m_nodes.at(size_t(node)).place; }
    int Count() const { return int(m_nodes.size()); }
    void Clear() { m_nodes.clear(); }

    // The nearest node that can be stood on, or the nearest of all; -1 when there is none.
    int Nearest(Vec3 place, bool onlyFree = true) const;
    // The places from the first node to the last, or none: no way, or more than `steps` nodes looked at.
    std::optional<std::vector<Vec3>> Find(int from, int to, int steps = 20000) const;
    // From and to the free nodes nearest to these places, answered in the next frame; empty when there is no way. The
    // answer is dropped when its owner has gone.
    void Ask(Object& owner, Vec3 from, Vec3 to, std::function<void(std::vector<Vec3>)> answer) const;

private:
    struct Node {
        Vec3 place;
        std::vector<int> next;
        bool free = true;
    };
    std::vector<Node> m_nodes;
};
