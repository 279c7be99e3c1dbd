#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/widgets/Slider.h"
#include "game/calendar/ButtonCount.h"
#include "game/calendar/GiftTrack.h"
#include "game/calendar/PassTrack.h"
#include "game/calendar/StaminaPieces.h"
#include "game/core/EventManager.h"
#include "game/core/Texts.h"
#include "game/ui/Countdown.h"

namespace {
// An event's button in the strip: the time that is left, and the way to the next gift or to the next piece to play with.
class EventBtn : public Component {
public:
    void OnCreate() override {
        GiftTrack::changed.Add(this, [this] { UpdateView(); });
        EventManager::addEventListener(EventType::RECYCLETASKFRESH, {this, &EventBtn::OnBoard});
    }
    void UpdateView();
    void ClickEvent() { TimedEvent::Of(event)->Visit(); }

    int event = 0;

private:
    // What an errand asks for may have come or gone.
    void OnBoard(const EventData&) { UpdateView(); }
    void ShowCount(int count);
    void ShowPieces(const StaminaPieces& pieces);

    int m_held = -1;
};
}
COMPONENT(EventBtn, Component, UpdateView, ClickEvent);
SETTINGS(EventBtn, event);

// All gifts of its track are reached, and there is nothing else that it could show.
static bool IsComplete(const TimedEvent& event) {
    const int needed = event.Goal().second;
    if (auto* levels = dynamic_cast<const PassTrack*>(&event))
        return levels->AllPassed() && needed == 0;
    auto* track = dynamic_cast<const GiftTrack*>(&event);
    return track && needed > 0 && needed == track->Next() && track->Points() >= needed;
}

// What one still holds is worth less tomorrow.
static bool MustBeUsed(const TimedEvent& event, const StaminaPieces* pieces) {
    return pieces && pieces->Held() > 0 && event.LeftTime() <= Clock::kDay && !IsComplete(event);
}

void EventBtn::UpdateView() {
    TimedEvent* shown = TimedEvent::Of(event);
    if (!shown || !shown->HasRun())
        return;
    const StaminaPieces* pieces = StaminaPieces::Of(*shown);
    auto [points, needed] = pieces ? pieces->Gauge() : shown->Goal();
    Owner().Find("redPoint")->SetActive(shown->Calls() || MustBeUsed(*shown, pieces));
    bool complete = !pieces && IsComplete(*shown);
    Owner().Find("bar")->SetActive(needed > 0 || complete);
    if (needed > 0 || complete) {
        At<Slider>("bar").SetValue(complete ? 1 : std::min(1.f, float(points) / float(needed)));
        At<Label>("bar/text").SetText(complete ? Texts::Of(Texts::complete) : pieces ? pieces->GaugeText()
                                                   : ToText(std::min(points, needed)) + "/" + ToText(needed));  // more counts later
    }
    if (pieces)
        ShowPieces(*pieces);
    else if (auto* counts = dynamic_cast<ButtonCount*>(shown))
        ShowCount(counts->Counted());
    Countdown& time = At<Countdown>("time");
    time.format = TimeUtil::FormaTimeToEntrance;
    time.Until(Clock::Now() + shown->ShownTime(), [=, this] {
        if (shown->IsOpen())  // something else ends later
            UpdateView();
    });
}

void EventBtn::ShowCount(int count) {
    constexpr int kMost = 99;
    auto shown = Owner().Find("count");
    shown->SetActive(count > 0);
    shown->At<Label>("num").SetText(count > kMost ? ToText(kMost) + "+" : ToText(count));
}

// New ones are told for a moment.
void EventBtn::ShowPieces(const StaminaPieces& pieces) {
    constexpr float kTold = 3;
    int held = pieces.Held(), before = std::exchange(m_held, held);
    auto more = Owner().Find("more");
    ShowCount(held);
    if (before < 0 || held <= before)
        return;
    more->SetActive(true);
    more->At<Label>("num").SetText("+" + ToText(held - before));
    Tweens::Kill(more);
    PunchScale(more, 0.3f, 0.4f);
    After(more, kTold, [more] { more->SetActive(false); });
}
