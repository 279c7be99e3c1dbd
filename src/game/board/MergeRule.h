#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/board/GameMapInfoManager.h"
#include "game/core/rows/ItemInfo.h"

// What joining does, without a screen: which cells belong together, and what comes of them.
class MergeRule {
public:
    // Five become two, three of the rest become one, and what is over stays.
    static int MadeOf(int count) { return count / 5 * 2 + count % 5 / 3; }
    static int LeftOf(int count) { return count % 5 % 3; }
    // How many of a kind one is invited to merge, where so many are: five are worth it, three do; 0 when they are too few.
    static int BestOf(const ItemInfo& thing, int there);

    // Each friend wakes once, and in their order.
    static bool MayMake(const std::string& itemId);
    // Of friends and frogs there is one, however many are merged.
    static bool ComesAlone(const ItemInfo& made) { return made.IsFriend() || IsFrog(made); }
    static bool IsFrog(const ItemInfo& item) { return item.itemType == "32"; }
    // Whether the item in hand goes with the one on a cell.
    static bool Matches(const std::string& inHand, const std::string& onCell);
    // The open cells, joined edge to edge with the start, whose items go with the one in hand; the start comes first,
    // the cell that the hand has left doesn't count. `joins` leaves out what can't merge just now.
    static std::vector<std::string> Group(const GameMapInfoManager& board, const std::string& start, const std::string& inHand,
                                          const std::string& leftCell,
                                          const std::function<bool(const std::string& cell)>& joins = {});
};
