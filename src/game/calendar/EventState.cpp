#include "game/calendar/EventState.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/widgets/Slider.h"
#include "game/calendar/GiftTrack.h"
#include "game/calendar/PassTrack.h"
#include "game/core/Texts.h"
#include "game/ui/Countdown.h"

COMPONENT(EventState, Component);
SETTINGS(EventState, event);

void EventState::OnFirstFrame() {
    TimedEvent* shown = TimedEvent::Of(event);
    if (!shown || !shown->HasRun())
        return;
    Owner().Find("time")->Get<Countdown>()->Until(Clock::Now() + shown->LeftTime(), [] { GiftTrack::changed(); });
    GiftTrack::changed.Add(0, this, [this] { Refresh(); });
    Refresh();
}

// The first that isn't taken, or the last.
static std::pair<std::vector<ItemReawrdInfo>, RewardCell::State> Next(const TimedEvent& event) {
    std::pair<std::vector<ItemReawrdInfo>, RewardCell::State> next;
    if (auto* track = dynamic_cast<const GiftTrack*>(&event))
        for (const GiftTrack::Gift& gift : track->Gifts())
            if (next = {gift.rewards, track->StateOf(gift)}; next.second != RewardCell::Taken)
                return next;
    if (auto* pass = dynamic_cast<const PassTrack*>(&event))
        for (int level = 0; level < int(pass->Levels().size()); ++level)
            if (next = {pass->GiftOf(level, false), pass->StateOf(level, false)}; next.second != RewardCell::Taken)
                return next;
    return next;
}

void EventState::Refresh() {
    constexpr int kComplete = 4015;
    TimedEvent* shown = TimedEvent::Of(event);
    if (!shown->HasRun())
        return;
    auto* levels = dynamic_cast<PassTrack*>(shown);  // its button may show something else than its points
    auto [points, needed] = levels ? levels->NextLevel() : shown->Goal();
    Owner().Find("points/num")->Get<Text>()->SetText(needed ? ToText(points) + "/" + ToText(needed)
                                                            : Texts::Of(kComplete));
    if (Object* bar = Owner().Find("points/bar"))
        bar->Get<Slider>()->SetValue(needed ? std::min(1.f, float(points) / float(needed)) : 1);
    if (Object* gift = Owner().Find("next")) {
        auto [rewards, state] = Next(*shown);
        auto* cell = gift->Get<RewardCell>();
        cell->take = [this] { Owner().SendNearest("ClickGetReward"); };
        gift->SetActive(!rewards.empty());
        cell->ShowGift(rewards, state);
    }
}
