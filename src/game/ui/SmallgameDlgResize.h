#pragma once

#include "engine/core/Component.h"

// Sits on the full-screen dialog of a small game: makes its view smaller where the screen is too narrow for it, and lets the
// dialog show its hint when the player has done nothing for a while. The dialog and its pieces talk to it by messages.
class SmallgameDlgResize : public Component {
public:
    void OnCreate() override;
    void OnResize() override { ScaleView(); }
    void StartCountTime();
    void ResetCountTime() { leftTime = allTime; }
    void StopCountTime() { m_counting.Stop(); }

    int allTime = 15;  // seconds

private:
    void ScaleView();
    Task StartCount();

    int leftTime = 0;
    TaskRef m_counting;
};
