#include "game/ui/SmallgameDlgResize.h"

#include "engine/core/Object.h"
#include "game/ui/BaseDialog.h"

COMPONENT(SmallgameDlgResize, Component, StartCountTime, ResetCountTime, StopCountTime);
SETTINGS(SmallgameDlgResize, allTime);

void SmallgameDlgResize::OnCreate() {
    ScaleView();
    StartCountTime();
}

void SmallgameDlgResize::ScaleView() {
    if (!BaseDialog::IsWideScreen())
        return;
    Owner().Find("bg")->SetLocalScale(0.88f);
    for (const char* part : {"view", "left", "right", "nextBtn"})
        Owner().Find(part)->SetLocalScale(0.8f);
}

void SmallgameDlgResize::StartCountTime() {
    StopCountTime();
    ResetCountTime();
    m_counting = Start(StartCount());
}

Task SmallgameDlgResize::StartCount() {
    while (leftTime > 0) {
        co_await Seconds(1);
        --leftTime;
    }
    Owner().Send("PlayFdjAni");
}
