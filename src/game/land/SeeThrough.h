#pragma once

#include <set>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/world/Grid.h"

// For what stands among the items to be looked at: where something to merge lies behind it, one sees through it; through a
// landmark only where a gift does, what has just come, or what the line at the bottom speaks of.
class SeeThrough : public Component {
public:
    void Begin(Cell own, bool isLandmark);

    // The cells behind any of them
    static std::set<std::string> AllHidden();

private:
    void FindHidden(Cell own);
    bool HasNews(const std::string& cell) const;
    void LetThrough();

    std::vector<std::string> m_hidden;  // the cells behind it
    bool m_isLandmark = false, m_isSeenThrough = false;
    double m_cameAt = 0;
};
