#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/CodePlace.h"
#include "game/core/Hook.h"

// What makes a story begin. Each asks the screen to play it, which drops what the player has seen.
class Stories {
public:
    static constexpr int popup = 1;  // tells one

    static void LandOpened(int mapType);
    // False when none follows.
    static bool TaskDone(int taskId);
    // The player has been told the one that follows a task: it was done some time ago.
    static bool WentOnAfter(const std::string& taskId);
    static void ItemMade(const std::string& itemId);
    // It has come out of a tree, a rock or a chest.
    static void ItemFound(const std::string& itemId);
    // What one of these stories tells of
    static std::vector<std::string> ThingsOf(int storyId);
    // A tree or a rock is used up.
    static void Felled(const std::string& itemId);
    static void Play(int storyId);
    // Some are asked for before anybody has written them.
    static bool IsWritten(int storyId);
    // Events tell theirs anew with every run; the others are told once.
    static bool IsOfEvent(int storyId);
    // What happens on the map when the player has read one to its end:
    //     static const bool s_sequel = Stories::AddSequel(3620, [] { PlaceFishFrame(); });
    static bool AddSequel(int storyId, std::function<void()> sequel, CodePlace code = CodePlace::Here());
    static void Ended(int storyId);

    // Under this name the one that is being told is remembered, for whoever closes the game meanwhile. What an island, the
    // valley, the zoo or the fairy town tells goes on there only.
    static std::string BeingTold(const std::string& map);
    static std::string BeingTold();
    // Those that the map still has to tell, in the order in which they came. They stay until they are told, also when the
    // game is closed meanwhile.
    static std::vector<int> Due();
    // Whether a land's own is among them
    static bool IsLandDue(int mapType);
    static void Await(int storyId);
    // The player has read it to its end, or it has lost its sense. What it hands out is saved in the same frame.
    static void Told(int storyId);
    static void Drop(int storyId);
    // What it speaks of is over: whoever closed the game before it was told doesn't hear it any more.
    static inline Hook<bool(int storyId)> isPast;
    // Those whose moment came just before the game was closed.
    static void TellMissed();
};
