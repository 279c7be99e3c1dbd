// What a tap does with a rocket

#include "game/board/BaseItem.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/SetOff.h"
#include "game/events/fireworks/FireworksEvent.h"
#include "game/land/ItemCreateManager.h"

constexpr const char* kHelp = "FireworksShowDlg";

// The points are added before the flight starts. The flight begins where the rocket stands and
// shows the same number that was added.
static void Burst(const BaseItem& item) {
    constexpr int kPoints = 100;
    FireworksEvent::Instance().AddPoints(kPoints);
    Hooks::rewardFlies("fireworks", item.Owner().Position(), kPoints);
}

// The && registers the tap handler after Explain, and only if that returns true. The handler
// itself adds no points; they come through Burst.
static const bool s_taps = EventItems::Explain({FireworksEvent::kRockets}, kHelp) &&
                           ItemCreateManager::taps.OfIds({FireworksEvent::kBest}, [](BaseItem& item) {
    constexpr int kFireworks = 305, kLight = 306, kSurprise = 1;
    SetOff::Offer(item, {.title = kFireworks, .act = kLight, .surprises = FireworksEvent::kId, .burst = Burst,
                         .help = [] { EventItems::Help(kHelp, kSurprise); }});
    return true;
});
