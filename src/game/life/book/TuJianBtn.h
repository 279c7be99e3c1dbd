#pragma once

#include "engine/core/Component.h"
#include "game/core/EventManager.h"

// Opens the picture book; its red point tells that a gift waits there.
class TuJianBtn : public Component {
public:
    void OnShow() override;
    void OnHide() override;
    void UpdateView();
    void ClickTuJian();

private:
    void OnUpdateAtlasRewardEvent(const EventData&) { UpdateView(); }
};
