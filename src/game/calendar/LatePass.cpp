/*
 * Settles by the time left what a pass bought now opens: the whole track at first, only the
 * reached levels once the run ends soon or is over.
 */
#include "game/calendar/LatePass.h"

#include "game/calendar/PassTrack.h"
#include "game/calendar/TimedEvent.h"

int LatePass::Words(const TimedEvent& run) {
    constexpr int kAtOnce = 4013, kIsOver = 4028;
    return !run.IsOpen() ? kIsOver : run.EndsSoon() ? kAtOnce : 0;
}

int LatePass::Levels(const PassTrack& track) {
    const auto& run = dynamic_cast<const TimedEvent&>(track);
    if (!run.HasRun() || !track.SellsPass() || track.HasPass())
        return 0;
    return Words(run) ? track.LevelsReached() : int(track.Levels().size());
}
