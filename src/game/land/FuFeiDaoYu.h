#pragma once

#include "engine/anim/Figure.h"
#include "engine/core/Component.h"
#include "engine/core/Math.h"
#include "game/core/EventManager.h"
#include "game/core/rows/MapUnLockInfo.h"

// The keeper of an island that is sold. He stands before its clouds until the player has bought it, here or on another
// device; then he is glad, the land is open, and he goes.
class FuFeiDaoYu : public Component {
public:
    void OnShow() override;
    void OnFirstFrame() override;
    void OnUpdate() override;
    void OnHide() override { Hear(false); }

    void OnMouseClickEvent();
    // The island is the player's.
    void OpenMap();
    Task OpenWhenSeen();

    int mapType = 0;

private:
    void Hear(bool on);
    void RestoryEvent(const EventData& event);
    void ShowJiantou(const EventData& event);
    void LevelChanged(const EventData&) { ThinClouds(); }
    void ShowSign();
    void AskWhetherItIsBought();
    void ThinClouds();
    void LevelNotEngouh();

    Rec<MapUnLockInfo> m_lockInfo;
    Ref<Figure> m_roleAni = Child("keeper");
    Ref<Object> m_panel = Child("panel");
    bool m_openAni = false;
    Rect m_seen;  // the view for which the sign is shown or not
    bool m_signIsClear = true;
};
