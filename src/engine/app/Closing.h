#pragma once

#include <functional>

// The player closes the window.
class Closing {
public:
    // What answers true asks something first, and ends the game itself if the player means it.
    static void AskFirst(std::function<bool()> asks);
};
