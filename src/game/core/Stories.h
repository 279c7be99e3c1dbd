#pragma once

#include <string>
#include <vector>

// What makes a story begin. Each asks the screen to play it, which drops what the player has seen.
class Stories {
public:
    static void LandOpened(int mapType);
    // False when none follows.
    static bool TaskDone(int taskId);
    static void ItemMade(const std::string& itemId);
    // It has come out of a tree, a rock or a chest.
    static void ItemFound(const std::string& itemId);
    // A tree or a rock is used up.
    static void Felled(const std::string& itemId);
    static void Play(int storyId);

    // Stories that the main map still owes the player: a restart before their turn loses none.
    static std::vector<int> Owed();
    static void Owe(int storyId);
    static void Begun(int storyId);
};
