#pragma once

#include <functional>
#include <string>

class BaseItem;

// Something of an event's that the player sets off: it hisses, bursts, counts, and leaves a surprise on its cell.
struct SetOff {
    int title = 0, act = 0;             // what the panel over it says
    int surprises = 0;                  // the type of those in `fireworksDropList` of which it leaves one
    std::function<void(BaseItem& item)> burst = {};  // what it counts for
    std::function<void()> help = {};    // behind a question mark

    // The panel over it; the player may as well keep it.
    static void Offer(BaseItem& item, SetOff what);
    // "" for none
    static std::string DrawSurprise(int type);
};
