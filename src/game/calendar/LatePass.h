#pragma once

class PassTrack;
class TimedEvent;

// A pass is sold for all that its run brings. When there is hardly any time for more, it is sold for what was reached, and not at
// all for nothing. Whoever buys it then still gets what they reach later.
struct LatePass {
    // What its buyer is told then; 0 as long as there is time
    static int Words(const TimedEvent& run);
    // How many levels it opens for who buys it now. None for who has it, or without a run
    static int Levels(const PassTrack& track);
};
