#pragma once

#include <string>

// What makes a story begin. Each asks the screen to play it, which drops what the player has seen.
class Stories {
public:
    static void LandOpened(int mapType);
    // False when none follows.
    static bool TaskDone(int taskId);
    static void ItemMade(const std::string& itemId);
};
