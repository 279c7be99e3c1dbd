#pragma once

#include <string>
#include <vector>

#include "engine/data/Table.h"

// A row of content/islands/islands.csv.
struct Plan {
    int island = 0;
    int like = 0;  // whose rows it takes over, with items of its own
    std::string theme;  // content/islands/themes
    std::string shape;  // what one sees from above (Shaper.cpp); none for a coast with bays
    std::string sight;  // a landmark of its own beside that of its theme, a picture of land/
    std::string first, second, third;  // items of the game after which its three chains are called and drawn: "2315;2487"
    std::string rewardTypeA, rewardTypeB, rewardTypeC;
    RECORD(Plan, island, like, theme, shape, sight, first, second, third, rewardTypeA, rewardTypeB, rewardTypeC);
};

inline std::vector<Plan> ReadPlans(const std::string& file, RowPlaces* places) {
    std::vector<Plan> plans;
    for (const auto& row : ReadTable<Plan>(file, places))
        plans.push_back(*row);
    return plans;
}

inline std::string LandFile(const std::string& folder, int island) {
    return folder + "/islands/" + std::to_string(island) + ".txt";
}
