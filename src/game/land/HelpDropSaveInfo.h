#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/data/Record.h"

// A group of items that players may want to have together.
struct HelpDropInfo {
    int id = 0;
    std::vector<std::string> items;
    int iconId = 0;  // the item that stands for all
    RECORD(HelpDropInfo, id, items, iconId);
};

// Where the player wants things to land: up to three groups for each island that can be bought. A group has one place
// at most; 0 is a free one.
class HelpDropSaveInfo {
public:
    static constexpr int kIslands = 3, kPlaces = 3, kFirstIsland = 25;

    static const std::vector<Rec<HelpDropInfo>>& Groups();
    static HelpDropSaveInfo Load();
    void Save() const;

    // The group at a place, counted over all islands.
    int& At(int place);
    bool isSelectIn(int id) const;
    // The island for an item, or 0.
    int ItemInMapType(const std::string& itemId) const;

    std::vector<int> typeList1, typeList2, typeList3;
    RECORD(HelpDropSaveInfo, typeList1, typeList2, typeList3);

private:
    int IslandOf(int id) const;
};
