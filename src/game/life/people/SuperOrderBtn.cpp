/*
 * Shows the red point and the time left while a run is on, and opens the event at a tap.
 */
#include "game/life/people/SuperOrderBtn.h"

#include "engine/core/Object.h"
#include "game/life/people/SuperOrder.h"
#include "game/ui/Countdown.h"

COMPONENT(SuperOrderBtn, Component, UpdateView, ClickBtn);

void SuperOrderBtn::UpdateView() {
    const SuperOrder& event = SuperOrder::Instance();
    if (!event.run)
        return;
    Owner().Find("redPoint")->SetActive(event.run->isRed);
    At<Countdown>("countdown").Until(event.run->openTime + event.GetPlan().length);
}

void SuperOrderBtn::ClickBtn() {
    SuperOrder& event = SuperOrder::Instance();
    if (event.run && event.run->isRed) {
        // Saved at the first tap only; UpdateView below then takes the red point away.
        event.run->isRed = false;
        event.run.Save();
    }
    event.Open();
    UpdateView();
}
