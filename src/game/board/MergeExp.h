#pragma once

// The experience that making something on the main map brings, with all that adds to it. A fifth more of one point is nothing: what
// doesn't make a whole one yet is kept for the next merge.
struct MergeExp {
    int points = 0;
    int rest = 0;  // in parts of a point

    static MergeExp Of(int addExp);
    void Keep() const;
};
