#pragma once

#include <functional>
#include <string>

#include "engine/core/Component.h"
#include "game/calendar/TimedEvent.h"

// Things that an event calls onto the main map for half an hour, such as a pumpkin patch or a free shelf. They wait for room,
// and one by one or not. The map alone tells who is there: whoever is worked off, dug up or out of time makes room for the
// next, whatever clock and record say.
//     const Guests patches{*this, {.family = "211", .next = [this] { return Ripe(); }, .comes = [this] { PayForPatch(); }}};
class Guests {
public:
    struct Rules {
        const char* family;  // of all of them
        int stay = 1800;     // seconds
        bool together = false;  // the next waits neither until the last has gone nor until one has seen it
        std::function<std::string()> next;  // whose turn it is; empty for nobody's
        std::function<void()> comes;        // they are paid for and remembered, before they are seen
        std::function<Vec3()> from = {};    // they drop out of something, and not out of the event's button
    };
    Guests(const TimedEvent& event, Rules rules);
    Guests(const Guests&) = delete;

    // Lets in whoever can come now. It is asked every second while the event is open.
    void Call() const;

private:
    bool IsAnyHere() const;

    const TimedEvent& m_event;
    Rules m_rules;
};
