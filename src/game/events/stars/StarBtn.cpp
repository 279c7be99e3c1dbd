/*
 * Keeps a side button up to date with the current star event and opens that event at a tap. The
 * button is offered while StarEvent::Current gives an event, and StarEvent::changed redraws it
 * after stars, claims or a change of state.
 */
#include "engine/core/Clock.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/widgets/Slider.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/events/stars/StarEvent.h"
#include "game/ui/Countdown.h"
#include "game/ui/SideButtons.h"

namespace {
// Leads to the star event that runs, and shows how far the player is. Stars fly to it.
class StarBtn : public Component {
public:
    void OnCreate() override {
        StarEvent::changed.Add(this, [this] { UpdateView(); });
    }
    void UpdateView();
    void ClickOpenBuild() {
        if (StarEvent* event = StarEvent::Current())
            event->Open();
    }
};
}
COMPONENT(StarBtn, Component, UpdateView, ClickOpenBuild);

void StarBtn::UpdateView() {
    StarEvent* event = StarEvent::Current();
    if (!event)
        return;
    // Zero stands for a complete track from here on: the bar is full, the text says so and no time
    // is left to count. Otherwise 30 stars of 120 give a bar of 0.25 and the text "30/120".
    int needed = event->IsComplete() ? 0 : event->Needed();
    At<Image>("icon").SetPicture(event->GetKind().picture);
    At<Label>("called").SetText(Texts::Of(event->GetKind().title));
    Owner().Find("redPoint")->SetActive(event->run->isRed);
    At<Slider>("bar").SetValue(needed ? float(event->run->starNum) / float(needed) : 1);
    At<Label>("bar/text").SetText(needed ? ToText(event->run->starNum) + "/" + ToText(needed) : Texts::Of(Texts::complete));
    Countdown& time = At<Countdown>("time");
    time.format = TimeUtil::FormaTimeToEntrance;
    time.Until(Clock::Now() + (needed ? event->LeftTime() : 0));
}

static const bool s_button = SideButtons::Add({"activitynode", -90, "buildactbtn", [] { return StarEvent::Current() != nullptr; }});
