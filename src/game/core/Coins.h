#pragma once

// Coins that the player earns are theirs, and count for the tasks that ask for them, at once. What flies only shows them.
struct Coins {
    static void Earn(int count);
};
