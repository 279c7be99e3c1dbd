/*
 * Connects an event's gifts to the RewardTrack in its dialog. InitUI gives the track its state and
 * take callbacks and subscribes to GiftTrack::changed; Refresh then rebuilds thresholds and steps
 * from the gifts, so both must keep the same order.
 */
#include "game/calendar/TrackDlg.h"

#include "engine/core/Strings.h"

COMPONENT(TrackDlg, BaseDialog, ClickGetReward);
SETTINGS(TrackDlg, event);

void TrackDlg::InitUI() {
    if (!Event() || !Event()->HasRun())
        return CloseAction();
    m_gifts->state = [this](int step, bool) {  // the dialog may outlive the run
        return Event()->HasRun() ? Track().StateOf(Track().Gifts()[size_t(step)]) : RewardCell::Taken;
    };
    m_gifts->take = [this](int step, bool) { Track().Take(Track().Gifts()[size_t(step)]); };
    GiftTrack::changed.Add(this, [this] { Refresh(); });
    Refresh();
}

void TrackDlg::Refresh() {
    if (!Event()->HasRun())
        return;
    std::vector<int> needed;
    std::vector<TrackStep> steps;
    for (const auto& gift : Track().Gifts()) {
        needed.push_back(gift.needed);
        steps.push_back({gift.rewards, {}, ToText(gift.needed)});
    }
    // The exchange stores the new count and yields the old one: going from 5 gifts to 6 sets the
    // steps again, while 6 to 6 only updates progress and states.
    if (std::exchange(m_steps, steps.size()) != steps.size())  // a track may go on and on
        m_gifts->SetSteps(steps);
    m_gifts->SetProgress(RewardTrack::Progress(Track().Points(), needed));
    m_gifts->Refresh();
    if (auto claim = Owner().Find("view/claimBtn"))
        claim->Get<Button>()->SetInteractive(Track().AnyReady());
}
