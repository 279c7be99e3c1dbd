#pragma once

#include <string>

#include "game/maps/zoo/BasePanel.h"

// The captain of the airships explains something.
class ZooInformationPanel : public BasePanel {
public:
    static void Open(int title, const std::string& text);
};

// Leaves, blueberries or sunflowers are missing: how many there are, and how many it takes.
class ZooLackGoodPanel : public BasePanel {
public:
    static void Open(int itemId, int owned, int needed);
};
