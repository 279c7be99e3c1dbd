#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/core/ItemReawrdInfo.h"
#include "game/life/tasks/Ways.h"

// Where an event's "Find" leads: first to what only waits for a tap or a builder, then to three that merge towards what is
// missing, and last to where it all comes from, which costs stamina and keeps a worker busy.
//     WhatHelps{.taken = {kTicket}, .missing = {kIsland}, .stand = kIdol}.Find();
struct WhatHelps {
    std::vector<std::string> taken = {};     // by a tap; they are wanted most
    std::vector<std::string> opened = {};    // a tap brings out what is in it, where there is room
    std::vector<ItemReawrdInfo> asked = {};  // by all errands of the event: so many of them aren't merged away
    std::vector<std::string> missing = {};   // in their order; by default what is asked for and doesn't lie there
    std::string stand = {};                  // of the event, where it all comes from
    std::function<void()> source = {};       // leads there otherwise
    bool isAsked = true;                     // who has only closed a page isn't told why nobody gets on there

    std::vector<Way> All() const;  // none away from the main map
    void Find() const;
};
