#pragma once

#include "engine/core/Component.h"
#include "game/core/EventManager.h"

// What an island has to show by itself, and its place among the popups there: the most urgent first.
class LandDialogs : public Component {
public:
    enum Index { Story = -1, TaskDone, Trade, Rewards, AllDone, Complete, Level = 6 };

    void OnShow() override { Hear(true); }
    void OnHide() override { Hear(false); }

private:
    void Hear(bool on);
    void OnPlayStoryEvent(const EventData& event);
    void OnOpenNpcExchange(const EventData& event);
    void OnCompletePlotEvent(const EventData& event);
};
