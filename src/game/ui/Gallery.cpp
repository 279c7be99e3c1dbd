/*
 * Feeds a countdown and two reward tracks with made-up values on the first frame, so they can be
 * seen without a player's data. Both tracks come from one function.
 */
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "game/core/ItemIds.h"
#include "game/ui/Countdown.h"
#include "game/ui/RewardTrack.h"

namespace {
// Fills the scene "gallery" as a dialog fills what it is made of.
class Gallery : public Component {
public:
    void OnFirstFrame() override {
        m_time->Until(Clock::Now() + 101528);
        ShowTrack(*m_track, 12, 2.4f, false);
        ShowTrack(*m_gifts, 4, 1.7f, true);
    }

private:
    static void ShowTrack(RewardTrack& track, int steps, float done, bool points) {
        constexpr int kItems[] = {ItemIds::kCoins, ItemIds::kStamina, ItemIds::kGems, 60, 1720, 70};
        std::vector<TrackStep> rows;
        // Items repeat after six steps, the second reward two places ahead: step 5 pairs 12 of
        // item 70 with 30 stamina.
        for (int i = 0; i < steps; ++i)
            rows.push_back({{{kItems[i % 6], 2 * i + 2}}, {{kItems[(i + 2) % 6], 5 * i + 5}}, points ? ToText(20 * i + 20) : ""});
        // Keeps its own copy of done. At 2.4, step 0 is taken, step 1 ready and later ones
        // waiting; at 1.7 none is ready.
        track.state = [done](int step, bool paid) {
            if (paid)
                return RewardCell::Locked;
            return step == 0 ? RewardCell::Taken : step < int(done) ? RewardCell::Ready : RewardCell::Waiting;
        };
        track.SetSteps(std::move(rows));
        track.SetProgress(done);
    }

    Ref<Countdown> m_time = Child("panel/time");
    Ref<RewardTrack> m_track = Child("panel/track"), m_gifts = Child("panel/gifts");
};
}
COMPONENT(Gallery, Component);
