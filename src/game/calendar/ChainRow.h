#pragma once

#include "engine/core/Component.h"
#include "game/calendar/MergeChain.h"

// The items of an event's family side by side, those that have been made with a tick, in the template "chain". A tap
// tells about one.
class ChainRow : public Component {
public:
    void Show(const MergeChain& chain) { Show(chain, chain.Items()); }
    // Some of them
    void Show(const MergeChain& chain, const std::vector<std::string>& items);
};
