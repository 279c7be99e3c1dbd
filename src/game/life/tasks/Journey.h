#pragma once

#include <functional>

// The way to something that lies on another map begins with the page that leads there.
class Journey {
public:
    // The page points at that card, and it leads on when players have been greeted there and have seen the place. Who closes the page or
    // goes to a third map has something else in mind.
    static void LeadAfter(int card, std::function<bool()> isThere, std::function<void()> lead);
};
