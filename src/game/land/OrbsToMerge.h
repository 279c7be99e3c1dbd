#pragma once

// The smallest magic orbs of which three lie on the player's land. Merged first, they bring more.
struct OrbsToMerge {
    static bool Exist();
    static void Show();
};
