#pragma once

#include "engine/draw/Label.h"
#include "engine/widgets/Slider.h"
#include "game/core/EventManager.h"

// The button with the player's face: the avatar and frame in use, and a red point while new avatars wait. Where its
// layout has them, it shows level and experience too.
class HeadBtnUI : public Component {
public:
    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;
    void UpdateHeadIcon();

private:
    void OnSelectHeadEvent(const EventData&) { UpdateHeadIcon(); }
    void OnUpdateLevel(const EventData&) { UpdateLevel(); }
    void UpdateLevel();

    Ref<Label> m_leveltf, m_exptf;
    Ref<Slider> m_progressbar;
};
