/*
 * Fills in how an event stands: the time left, the points on the way to the next gift, and that
 * gift. OnFirstFrame starts the countdown and listens to GiftTrack::changed; Refresh then draws
 * everything anew at each such signal, also at the one that the countdown sends when it runs out.
 * Next chooses the gift, and its state decides what ShowWay writes on the counter. An event that
 * is unknown or hasn't run leaves the layout as it was.
 */
#include "game/calendar/EventState.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/widgets/Slider.h"
#include "game/calendar/GiftTrack.h"
#include "game/calendar/PassTrack.h"
#include "game/core/Texts.h"
#include "game/ui/Countdown.h"

COMPONENT(EventState, Component, ClickNext);
SETTINGS(EventState, event, asButton);

void EventState::OnFirstFrame() {
    TimedEvent* shown = TimedEvent::Of(event);
    if (!shown || !shown->HasRun())
        return;
    // Has to be read before the first Refresh, which may write other words over it.
    if (auto lead = Owner().Find("points/lead"))
        m_leads = lead->Get<Label>()->GetText();
    At<Countdown>("time").Until(Clock::Now() + (shown->IsOver() ? 0 : shown->LeftTime()), [] { GiftTrack::changed(); });
    GiftTrack::changed.Add(this, [this] { Refresh(); });
    Refresh();
}

// One that can be taken comes first; then the one to which the points lead, or the last.
static NextGift Next(const TimedEvent& event) {
    // The three kinds don't exclude each other; what an event has of each is added in this order.
    std::vector<NextGift> gifts;
    if (auto* own = dynamic_cast<const HasGifts*>(&event))
        gifts = own->AllGifts();
    if (auto* track = dynamic_cast<const GiftTrack*>(&event))
        for (const GiftTrack::Gift& gift : track->Gifts())
            gifts.push_back({gift.rewards, track->StateOf(gift)});
    // A golden gift is listed only when it is ready, so one that can't be taken yet never stands
    // as the next goal; the free one of the level always is.
    if (auto* pass = dynamic_cast<const PassTrack*>(&event))
        for (int level = 0; level < int(pass->Levels().size()); ++level)
            for (bool golden : {false, true})
                if (auto state = pass->StateOf(level, golden); !golden || state == RewardCell::Ready)
                    gifts.push_back({pass->GiftOf(level, golden), state});
    // A ready gift wins over a waiting one before it: of taken, waiting and ready, the third is
    // shown. When all are taken it is the last, and without any an empty one, for which Refresh
    // hides the cell.
    for (RewardCell::State wanted : {RewardCell::Ready, RewardCell::Waiting}) {
        auto found = std::ranges::find(gifts, wanted, &NextGift::state);
        if (found != gifts.end())
            return *found;
    }
    return gifts.empty() ? NextGift() : gifts.back();
}

void EventState::ClickNext() { At<RewardCell>("next").ClickCell(); }

void EventState::ShowWay(Object& counter, int points, int needed, RewardCell::State gift, const std::string& leads) {
    constexpr int kTakeIt = 97316;
    // Nothing needed counts as done, which also keeps the division below from a zero.
    const bool ready = gift == RewardCell::Ready, done = !needed || gift == RewardCell::Taken;
    auto lead = counter.Find("lead"), bar = counter.Find("bar");
    if (lead)
        lead->Get<Label>()->SetText(ready ? Texts::Of(kTakeIt) : leads);
    // With 30 of 40 points the bar stands at 0.75. With 50 it is full and the number reads 40/40,
    // even while the gift still waits.
    if (bar)
        bar->Get<Slider>()->SetValue(ready || done ? 1 : std::min(1.f, float(points) / float(needed)));
    // A lead already says that the gift can be taken, so the number stays empty beside it.
    counter.At<Label>("num").SetText(ready  ? lead ? "" : Texts::Of(kTakeIt)
                                     : done ? Texts::Of(Texts::complete)
                                            : ToText(std::min(points, needed)) + "/" + ToText(needed));
}

void EventState::Refresh() {
    // Not checked for null: Refresh is only reached once OnFirstFrame has found the event.
    TimedEvent* shown = TimedEvent::Of(event);
    if (!shown->HasRun())
        return;
    const auto* levels = dynamic_cast<const PassTrack*>(shown);
    const auto* track = dynamic_cast<const GiftTrack*>(shown);
    auto [points, needed] = asButton ? shown->Goal()
                            : levels ? levels->NextLevel()
                            : track  ? std::pair(track->Points(), track->Next())
                                     : shown->Goal();
    const NextGift next = Next(*shown);
    const auto* own = dynamic_cast<const HasGifts*>(shown);
    Object& counter = *Owner().Find("points");
    ShowWay(counter, points, needed, next.state, own && !own->Lead().empty() ? own->Lead() : m_leads);
    if (auto gift = Owner().Find("next")) {
        auto cell = gift->Get<RewardCell>();
        cell->take = [this] { Owner().SendNearest("ClickGetReward"); };
        // The gift goes with its counter: where that is hidden, the gift is too.
        gift->SetActive(counter.Active() && !next.rewards.empty());
        cell->ShowGift(next.rewards, next.state);
    }
}
