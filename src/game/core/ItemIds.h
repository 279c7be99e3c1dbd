#pragma once

// Items that the code itself knows, as the item table has them.
struct ItemIds {
    // What the profile counts, as rewards and prices have it: {ItemIds::kGems, 50}
    static constexpr int kEnergy = 1955, kCoins = 2015, kGems = 2075, kExperience = 2077, kStamina = 2078;
    // The same as tables and boards have it
    static constexpr const char* energy = "1955";
    static constexpr const char* coins = "2015";
    static constexpr const char* gems = "2075";
    static constexpr const char* experience = "2077";
    static constexpr const char* stamina = "2078";

    static constexpr int kRedWorker = 2115;
    static constexpr const char* redWorker = "2115";
};
