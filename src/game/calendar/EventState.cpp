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
SETTINGS(EventState, event);

void EventState::OnFirstFrame() {
    TimedEvent* shown = TimedEvent::Of(event);
    if (!shown || !shown->HasRun())
        return;
    if (Object* lead = Owner().Find("points/lead")) {
        m_lead = lead->Get<Text>();
        m_leads = m_lead->GetText();
    }
    Owner().Find("time")->Get<Countdown>()->Until(Clock::Now() + (shown->IsOver() ? 0 : shown->LeftTime()), [] { GiftTrack::changed(); });
    GiftTrack::changed.Add(this, [this] { Refresh(); });
    Refresh();
}

// One that can be taken comes first; then the one to which the points lead, or the last.
static NextGift Next(const TimedEvent& event) {
    std::vector<NextGift> gifts;
    if (auto* own = dynamic_cast<const HasGifts*>(&event))
        gifts = own->AllGifts();
    if (auto* track = dynamic_cast<const GiftTrack*>(&event))
        for (const GiftTrack::Gift& gift : track->Gifts())
            gifts.push_back({gift.rewards, track->StateOf(gift)});
    if (auto* pass = dynamic_cast<const PassTrack*>(&event))
        for (int level = 0; level < int(pass->Levels().size()); ++level)
            for (bool golden : {false, true})
                if (auto state = pass->StateOf(level, golden); !golden || state == RewardCell::Ready)
                    gifts.push_back({pass->GiftOf(level, golden), state});
    for (RewardCell::State wanted : {RewardCell::Ready, RewardCell::Waiting}) {
        auto found = std::ranges::find(gifts, wanted, &NextGift::state);
        if (found != gifts.end())
            return *found;
    }
    return gifts.empty() ? NextGift() : gifts.back();
}

void EventState::ClickNext() { Owner().Find("next")->Get<RewardCell>()->ClickCell(); }

void EventState::Refresh() {
    constexpr int kComplete = 4015, kTakeIt = 97316;
    TimedEvent* shown = TimedEvent::Of(event);
    if (!shown->HasRun())
        return;
    auto* levels = dynamic_cast<PassTrack*>(shown);  // its button may show something else than its points
    auto [points, needed] = levels ? levels->NextLevel() : shown->Goal();
    const NextGift next = Next(*shown);
    const bool ready = next.state == RewardCell::Ready, done = !needed || next.state == RewardCell::Taken;
    const auto* own = dynamic_cast<const HasGifts*>(shown);
    if (const std::string lead = own ? own->Lead() : ""; m_lead)
        m_lead->SetText(!lead.empty() ? lead : ready ? Texts::Of(kTakeIt) : m_leads);
    const bool full = ready && !m_lead;
    Owner().Find("points/num")->Get<Text>()->SetText(
        full ? Texts::Of(kTakeIt) : done ? Texts::Of(kComplete) : ToText(std::min(points, needed)) + "/" + ToText(needed));
    if (Object* bar = Owner().Find("points/bar"))
        bar->Get<Slider>()->SetValue(full || done ? 1 : std::min(1.f, float(points) / float(needed)));
    if (Object* gift = Owner().Find("next")) {
        auto cell = gift->Get<RewardCell>();
        cell->take = [this] { Owner().SendNearest("ClickGetReward"); };
        gift->SetActive(!next.rewards.empty());
        cell->ShowGift(next.rewards, next.state);
    }
}
