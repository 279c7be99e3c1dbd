#pragma once

#include <functional>

// Stamina that goes on from one island to the next: what was bought, and all of it for whoever has found everything there.
class LandEnergy {
public:
    // Hands over what was left.
    static void ShowExtendEnergy(std::function<void()> closed);
};
