#pragma once

class LandSellPacks {
public:
    // Puts the pack of a star level on sale, and lets it show itself. Not while another one stands, or when the level has none.
    static bool LevelReached(int level);
};
