#pragma once

// What a map's counters say of the player's money. Some of it may be spent while it still flies to them: then they say nothing
// is left, and never less.
struct ShownMoney {
    static int Coins();
    static int Gems();
};
