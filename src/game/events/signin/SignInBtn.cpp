/*
 * Keeps the sign-in button's dot and countdown in step with SignInEvent, and opens that event at a
 * tap. UpdateView reads both from the model, so no state is remembered here. It runs when a new
 * day begins and, as long as the button is shown, after each claim that the event reports.
 */
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "game/core/EventManager.h"
#include "game/core/Hooks.h"
#include "game/events/signin/SignInEvent.h"
#include "game/ui/Countdown.h"
#include "game/ui/RedPoint.h"

namespace {
// Leads to the daily gifts, and tells when one waits.
class SignInBtn : public Component {
public:
    void OnCreate() override {
        Hooks::newDay.Add(this, [this] { UpdateView(); });
    }
    void OnShow() override { Hear(true); }
    void OnHide() override { Hear(false); }
    void UpdateView();
    void ClickOpenSignInDlg() { SignInEvent::Instance().Open(); }

private:
    void Hear(bool on) { EventManager::Hear(on, this, {{EventType::UPDATESIGNINREDEVENT, &SignInBtn::OnClaimed}}); }
    void OnClaimed(const EventData&) { UpdateView(); }
};
}
COMPONENT(SignInBtn, Component, UpdateView, ClickOpenSignInDlg);

void SignInBtn::UpdateView() {
    auto& event = SignInEvent::Instance();
    auto dot = Owner().Find("redPoint");
    dot->Get<RedPoint>()->pressing = RedPoint::EndsToday;
    dot->SetActive(event.WaitsToday());
    Countdown& time = At<Countdown>("time");
    time.format = TimeUtil::FormaTimeToEntrance;
    // Until takes a moment, not a span, so the time left is added to now.
    time.Until(Clock::Now() + event.LeftTime());
}
