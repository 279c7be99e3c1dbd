#include <algorithm>

#include "game/events/Shores.h"
#include "game/events/coast/SeaboardEvent.h"
#include "game/land/ItemCreateManager.h"

static SeaboardEvent& Coast() { return SeaboardEvent::Instance(); }

// It appears at once, unless its stretch is just being rebuilt: then the player chooses it when they like.
static void Win(int shore, int part) {
    constexpr int kOnTheMainMap = 7991;
    Rec<SeaboardConfig> coast = SeaboardEvent::GetSeaboardConfig(shore);
    if (!coast)
        return;
    const int before = Coast().Built(shore), type = coast->type;
    Coast().state->AcquiredsSeaboard(shore, type, std::max(0, part - before));
    Coast().state.Save();
    if (Coast().HasRun() && SeaboardEvent::GetSeaboardConfig(Coast().Run().seaboardid)->type == type)
        return;
    Coast().Choose(type, shore);
    if (ItemCreateManager::Instance())
        SeaboardEvent::ShowCoast(type, shore);
    else
        Hooks::showTip(kOnTheMainMap);
}

static const bool s_shores = [] {
    Shores::canBeWon.Add(0, [](int shore) { return SeaboardEvent::GetSeaboardConfig(shore) != nullptr; });
    Shores::planWon.Add(0, Win);
    return true;
}();
