#pragma once

#include <vector>

#include "game/board/BaseItem.h"

struct Touch;

// Equal things on a board, as the magnet sees them
class Likes {
public:
    // All that have one another somewhere else, and could become something, stand out from the rest.
    static std::vector<Ref<BaseItem>> Lift(ItemCreateFactory& board);
    static void Lower(const std::vector<Ref<BaseItem>>& lifted);
    // Asks over a thing that could become something whether the others shall come, unless they lie with it already. Its
    // operation "GatherLikes" is called.
    static void Ask(BaseItem& item);
    // What stands around it changes places with them.
    static void Gather(BaseItem& item);
    // Whoever taps on where they were asked that doesn't mean what lies there, for as long as they go on. Each press on the board
    // is told; then this one knows.
    static void Pressed(const Touch& touch);
    static bool TapsOn(const Touch& touch);
};
