#pragma once

#include <optional>

#include "engine/anim/Tween.h"
#include "engine/core/Component.h"
#include "engine/core/Math.h"
#include "game/board/Shore.h"
#include "game/core/Hooks.h"

// Moves the camera over a map: one finger pans, two fingers or the wheel zoom, and a push rolls out. It stands still
// while something is dragged, but for the screen's edges, where the map comes to meet what is carried there. Each map
// keeps its zoom.
class GameCameraCtl : public Component {
public:
    void OnShow() override;
    void OnFirstFrame() override;
    void OnLateUpdate() override;

    // What may be seen; the camera's middle stays within. A small land has a shore instead, and never leaves the screen.
    Rect bounds{-12, -8, 24, 20};
    Shore shore;
    float leastSize = 3.4f, mostSize = 7.5f;

    // A lesson shows a part of the map, which has to stay where it is.
    static inline Hook<bool()> lessonRuns;

    // Whoever drags something holds the camera; when it ends, however it ends, the camera is free again.
    static void Hold(Component* dragging);
    static void Release(const Component& dragging);
    static bool canmove();
    // For what is carried by a finger that has come to this point of the screen.
    static void ScrollAtEdge(Vec2 screen);
    static constexpr float edge = 50;  // canvas units: so near to the edge the map moves then

    // At once
    void ShowPlace(Vec3 place);
    // As close as it gets, to a place that may lie beyond the bounds, and that is seen above what somebody says at the foot of the
    // screen: lessons point at things this way.
    void MoveWithNoCtl(Vec3 place);
    // Frames what is shown. The player's own zoom stays saved.
    void SetCamersize(float size);
    // So much is seen, or will be when a change that is under way has ended: what to go back to later.
    float Camersize() const;
    // From where a thing is seen best, within the limits
    Vec3 BestFor(Vec3 thing) const;
    // The part of the map that is seen then
    Rect WillShow() const;
    // Also past the shore, as long as somebody is there who can't be seen otherwise. When they aren't shown any more and no finger
    // rests on the map, it comes back.
    void LeanTo(Vec2 place, Component* whom);

private:
    static Sought<GameCameraCtl> Shown();
    void OnMoveCamera(const struct EventData& event);
    void MoveTo(Vec3 place);
    Vec3 GetLimitPos(Vec3 place) const;
    void Pan(Vec2 push);
    bool IsLeaning() const;
    void LeanBack();
    void RollOut();
    void Zoom(float factor, Vec3 around);

    Tween m_move;
    Vec2 m_goal;       // of that move
    std::optional<Vec3> m_asked;  // where it goes when what is carried has been put down
    float m_lean = 0;  // so far past the shore,
    Ref<Component> m_leansTo;
    Vec2 m_speed;
    float m_aim = 0;     // the size that is on its way, or 0
    static inline Ref<Component> s_dragging;
    static inline long s_putDown = -1;  // the frame in which it was: the hand that has let go of it pushes no map yet
};
