#pragma once

#include <string>
#include <vector>

#include "engine/data/Record.h"

// Goods that the player has won or bought outside the map, on board of the plane that brings them. They are the
// player's: the record is kept until the last of them stands on the land.
struct FeiJiInfo {
    std::string pos;                    // where the plane stands on the map; empty before it has landed
    std::vector<std::string> itemList;  // an entry for each piece, in the order in which they come out
    RECORD(FeiJiInfo, pos, itemList);

    void Load(const std::string& itemId, int count);
    // Each kind once, with how many there are.
    std::vector<std::pair<std::string, int>> Kinds() const;
};
