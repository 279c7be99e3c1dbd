#pragma once

#include <string>
#include <vector>

// Brings a group of assets into memory before a scene needs them, a little each frame. Groups are labels: which
// pictures belong to one stands in content/labels.txt, "label: beginning of a name …".
class Preload {
public:
    static void Start(const std::string& label);
    static void Start(std::vector<std::string> pictures);
    // Goes on for at most so many seconds; the display that waits calls it once a frame.
    static void Step(float seconds);
    // 0 to 1; 1 when nothing is under way.
    static float Progress();
    static bool Done() { return Progress() >= 1; }
};
