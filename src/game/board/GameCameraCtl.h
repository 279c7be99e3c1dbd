#pragma once

#include "engine/core/Component.h"
#include "engine/core/Math.h"

// Moves the camera over a map: one finger pans, two fingers or the wheel zoom, and a push rolls out. It stands still
// while something is dragged.
class GameCameraCtl : public Component {
public:
    void OnShow() override;
    void OnLateUpdate() override;

    // What may be seen; the camera's middle stays within.
    Rect bounds{-12, -8, 24, 20};
    float leastSize = 3.4f, mostSize = 7.5f;

    // Whoever drags something holds the camera; when it ends, however it ends, the camera is free again.
    static void Hold(Component* dragging);
    static void Release();
    static bool canmove();
    // Moves on a little when a place lies too near to the screen's edge.
    static void IsBytheScreen(Vec3 place);
    void MoveTo(Vec3 place, float seconds);

private:
    void OnMoveCamera(const struct EventData& event);
    void Zoom(float factor, Vec3 around);
    void Clamp();

    Vec2 m_speed;
    float m_spread = 0;  // between two fingers
    static inline Ref<Component> s_dragging;
};
