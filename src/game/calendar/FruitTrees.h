#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/core/Saved.h"

// Trees that an event's players merge. A tap shakes the fruit onto free cells; what finds no room stays on the tree, wherever it
// is moved. A fruit's number follows its tree's.
//     FruitTrees cherries{{"12105"}, "magicdropinfo", {98, "magicDropList"}, [](const std::string& fruit) { return List(8, fruit); }};
class FruitTrees {
public:
    struct Shaken {
        std::string itemId;
        std::string localPos;
        std::string nextId;  // its fruit
        std::vector<std::string> dropList;
        RECORD(Shaken, itemId, localPos, nextId, dropList);
    };
    using Grow = std::function<std::vector<std::string>(const std::string& fruit)>;
    FruitTrees(std::vector<std::string> trees, const std::string& key, DocumentMember::Place place, Grow grow);
    FruitTrees(const FruitTrees&) = delete;

    static FruitTrees& Of(const std::string& tree);
    static std::string FruitOf(const std::string& tree);
    // What one has on it that nobody has shaken yet
    Rec<Shaken> Full(const std::string& tree, const std::string& place) const;

    // Those that have given a part of their fruit
    Saved<std::vector<Rec<Shaken>>> shaken;

private:
    std::vector<std::string> m_trees;
    Grow m_grow;
};
