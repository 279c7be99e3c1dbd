#pragma once

#include <string>
#include <vector>

#include "game/core/ItemReawrdInfo.h"

struct FoodActTaskInfo {
    int id = 0;
    int level = 0;
    int panziNum = 0;         // plates: 3, 4, 5, 7 or 9
    std::string itemList;     // which dishes lie under the lids, and how many: "1,1;3,2"
    std::string levelReward;  // what the kitchen sends when the table is cleared: "12603,3;2015,50"
    RECORD(FoodActTaskInfo, id, level, panziNum, itemList, levelReward);
};

// A table laid with covered plates, without a screen. Under one lid is the supper that everybody waits for, and with it the
// table is cleared; it turns up more and more likely, and at the latest under the last lid.
class Plates {
public:
    enum State { Covered = -1, Empty, Pancakes, Pie, Cheese, Supper };
    // Where the run keeps them
    struct Fields {
        int& level;
        FoodActTaskInfo& row;
        std::vector<std::string>& pool;  // what hasn't been found; the supper comes first
        std::vector<int>& plates;
        int& lids;  // their colour, 1 to 3
    };
    explicit Plates(Fields run) : m_run(run) {}

    void LayNext();
    State Lift(int plate);
    bool IsSupperFound() const;
    // What a saved run says of its table fits together.
    bool IsLaid() const;
    std::vector<ItemReawrdInfo> Box() const;

    static bool HasBox(int level);
    // The next level after this one whose box isn't empty
    static int NextBox(int level);

private:
    std::string Draw() const;

    Fields m_run;
};
