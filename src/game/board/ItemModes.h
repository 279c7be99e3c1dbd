#pragma once

#include "engine/core/Component.h"
#include "game/core/EventManager.h"

// Tells all items below its object what the player is about, so that thousands needn't listen each for itself.
class ItemModes : public Component {
public:
    void OnShow() override;
    void OnHide() override;

private:
    void Tell(const EventData& event);
};
