#pragma once

#include <string>
#include <vector>

#include "game/core/ItemReawrdInfo.h"

struct WhackMoleTaskInfo {
    int id = 0;
    int level = 0;
    int sahkenNum = 0;         // burrows: 3, 4 or 5
    std::string itemList, itemNum;  // what lies in them, and how much of it: "2015;12421", "20;1"
    int liziLevel = 0;         // of the levels with the same number one hides a chestnut; 0 for none
    std::string levelReward;   // "12401,1;2015,50"
    RECORD(WhackMoleTaskInfo, id, level, sahkenNum, itemList, itemNum, liziLevel, levelReward);
};

// A row of burrows, and who lives in which, without a screen. Whoever knocks finds nobody, a thing, a chestnut, or the mole,
// with whom the level ends; the mole comes out more and more likely, and never before the chestnut.
class Burrows {
public:
    enum State { Closed = -1, Nobody, Thing, Chestnut, Mole };
    // Where the run keeps them
    struct Fields {
        int& level;
        std::vector<int>& chestnutLevels;
        WhackMoleTaskInfo& row;
        std::vector<std::string>& pool;  // who hasn't been found
        std::vector<int>& doors;
    };
    struct Found {
        State who = Closed;
        ItemReawrdInfo thing = {};
    };
    explicit Burrows(Fields run) : m_run(run) {}

    // One of each group of levels has a chestnut.
    void HideChestnuts();
    void NextLevel();
    Found Knock(int door);
    bool IsMoleFound() const;
    // The mole has been found, or can be.
    bool IsWhole() const;
    std::vector<ItemReawrdInfo> Prize() const;

private:
    std::string Draw() const;

    Fields m_run;
};
