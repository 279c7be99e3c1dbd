#pragma once

// Items that the code itself knows, as the item table has them.
struct ItemIds {
    // What the profile counts
    static constexpr const char* energy = "1955";
    static constexpr const char* coins = "2015";
    static constexpr const char* gems = "2075";
    static constexpr const char* experience = "2077";
    static constexpr const char* stamina = "2078";

    static constexpr const char* redWorker = "2115";
};
