#pragma once

#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "game/core/EventManager.h"

// The button with the player's face: the avatar and frame in use, and a red point while new avatars wait.
class HeadBtnUI : public Component {
public:
    void OnShow() override;
    void OnHide() override;
    void UpdateHeadIcon();

private:
    void OnSelectHeadEvent(const EventData&) { UpdateHeadIcon(); }
};
