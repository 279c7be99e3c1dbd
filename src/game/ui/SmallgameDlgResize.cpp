/*
 * Fits the view to the owner's width, then counts down in whole seconds and sends "PlayFdjAni" to
 * the owner at zero.
 */
#include "game/ui/SmallgameDlgResize.h"

#include <algorithm>

#include "engine/core/Object.h"
#include "engine/draw/View.h"

COMPONENT(SmallgameDlgResize, Component, StartCountTime, ResetCountTime, StopCountTime);
SETTINGS(SmallgameDlgResize, allTime);

void SmallgameDlgResize::OnCreate() {
    ScaleView();
    StartCountTime();
}

// What stands beside the view keeps its room.
void SmallgameDlgResize::ScaleView() {
    auto view = Owner().Find("view");
    float beside = Canvas::designSize.x - view->Size().x;
    // Design width 1000 and a view of 800 leave 200 beside it: an owner 800 wide gives 600 / 800 =
    // 0.75.
    view->SetLocalScale(std::min(1.f, (Owner().Size().x - beside) / view->Size().x));
}

void SmallgameDlgResize::StartCountTime() {
    StopCountTime();
    ResetCountTime();
    m_counting = Start(StartCount());
}

Task SmallgameDlgResize::StartCount() {
    // A reset meanwhile just refills leftTime; once this has ended, only StartCountTime counts
    // again.
    while (leftTime > 0) {
        co_await Seconds(1);
        --leftTime;
    }
    Owner().Send("PlayFdjAni");
}
