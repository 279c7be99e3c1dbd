#include "game/calendar/TrackDlg.h"

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/widgets/Slider.h"
#include "game/ui/Countdown.h"

COMPONENT(TrackDlg, BaseDialog, ClickGetReward);
SETTINGS(TrackDlg, event);

void TrackDlg::InitUI() {
    if (!Event() || !Event()->HasRun())
        return CloseAction();
    m_gifts->state = [this](int step, bool) { return Track().StateOf(Track().Gifts()[size_t(step)]); };
    m_gifts->take = [this](int step, bool) {
        auto gift = Track().Gifts()[size_t(step)];
        Track().Take(gift);
        for (size_t i = 1; i < gift.rewards.size(); ++i)  // the track hands over the first
            Give(gift.rewards[i], m_gifts->Owner().Position());
    };
    At<Countdown>("view/state/time").Until(Clock::Now() + Event()->LeftTime(), [this] { Refresh(); });
    GiftTrack::changed.Add(0, this, [this] { Refresh(); });
    Refresh();
}

void TrackDlg::Refresh() {
    if (!Event()->HasRun())
        return;
    std::vector<int> needed;
    std::vector<TrackStep> steps;
    for (const auto& gift : Track().Gifts()) {
        needed.push_back(gift.needed);
        steps.push_back({gift.rewards.at(0), {}, ToText(gift.needed)});
    }
    if (std::exchange(m_steps, steps.size()) != steps.size())  // a track may go on and on
        m_gifts->SetSteps(steps);
    TextAt("view/state/points/num")->SetText(ToText(Track().Points()) + "/" + ToText(Track().Next()));
    m_gifts->SetProgress(RewardTrack::Progress(Track().Points(), needed));
    m_gifts->Refresh();
    At<Button>("view/claimBtn").SetInteractive(Track().AnyReady());
}

// The way there

namespace {
// An event's button in the strip: the time that is left and, where it has a track, the way to the next gift.
class EventBtn : public Component {
public:
    void OnCreate() override {
        GiftTrack::changed.Add(0, this, [this] { UpdateView(); });
    }
    void UpdateView();
    void ClickEvent() {
        TimedEvent::Of(event)->Visit();
    }

    int event = 0;
};
}
COMPONENT(EventBtn, Component, UpdateView, ClickEvent);
SETTINGS(EventBtn, event);

void EventBtn::UpdateView() {
    TimedEvent* shown = TimedEvent::Of(event);
    if (!shown || !shown->HasRun())
        return;
    auto [points, needed] = shown->Goal();
    Owner().Find("redPoint")->SetActive(shown->HasReward());
    Owner().Find("bar")->SetActive(needed > 0);
    if (needed) {
        Owner().Find("bar")->Get<Slider>()->SetValue(std::min(1.f, float(points) / float(needed)));
        Owner().Find("bar/text")->Get<Text>()->SetText(ToText(points) + "/" + ToText(needed));
    }
    auto* time = Owner().Find("time")->Get<Countdown>();
    time->format = TimeUtil::FormaTimeToEntrance;
    time->Until(Clock::Now() + shown->LeftTime());
}
