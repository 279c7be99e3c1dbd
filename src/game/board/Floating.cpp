/*
 * Tells a push, a tap and a long press apart on something that floats, and holds the camera
 * meanwhile. OnPress starts a wait of 0.6 seconds, OnHold turns the press into a move once the
 * finger has gone far enough, and OnRelease chooses between PutDown, Left and Clicked. m_held
 * joins them: without an accepted press the later calls do nothing.
 */
#include "game/board/Floating.h"

#include <algorithm>
#include <array>

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/input/Collider.h"
#include "engine/input/Fingers.h"
#include "engine/widgets/Veil.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/SignTap.h"
#include "game/core/CommondInfo.h"

COMPONENT(Floating, Component);

// While an arrow is seen over a thing there, it is what a tap means.
static bool IsMeantBelow(const Object& floating, Vec3 world) {
    return std::ranges::any_of(Collider::AllAt(world), [&](const Collider* place) {
        // The floating thing itself is passed over, so an arrow of its own doesn't cost it the
        // tap.
        const auto arrow = &place->Owner() == &floating ? nullptr : place->Owner().Find("jianTou").Get();
        return arrow && arrow->Shown() && arrow->WorldAlpha() > 0;
    });
}

// A hole that leaves room beside it was made for something else.
bool Floating::TakesPoint(Vec3 world) const {
    constexpr float kBeside = 110 * View::unit;
    if (LeavesArrowsThing() && IsMeantBelow(Owner(), world))
        return false;
    const Vec3 place = Owner().Position();
    return std::ranges::none_of(Scene::FindAll<Veil>(), [&](const Veil* veil) {
        return veil->throughHole && veil->InHole(world) &&
               std::ranges::any_of(std::array{Vec3(kBeside, 0, 0), Vec3(-kBeside, 0, 0), Vec3(0, kBeside, 0), Vec3(0, -kBeside, 0)},
                                   [&](Vec3 aside) { return veil->InHole(place + aside); });
    });
}

// However the press ends, the camera is free again.
void Floating::OnHide() {
    if (std::exchange(m_held, false))
        GameCameraCtl::Release(*this);
}

void Floating::OnPress(const Touch& touch) {
    if (Touches::OverWidget(touch) || CommondInfo::forbidclick || !GameCameraCtl::canmove())
        return;
    m_held = true;
    m_isMove = m_rested = false;
    m_lastPos = touch.screen;
    m_grip = Owner().Position() - touch.world;
    GameCameraCtl::Hold(this);
    // self is a parameter and not a capture: the lambda is gone after this statement, while
    // parameters live on with the coroutine.
    m_longPress = Start([](Floating* self) -> Task {
        co_await Seconds(0.6f);
        // Where Rested stays false, even a long press ends in Clicked.
        self->m_rested = self->Rested();
    }(this));
}

void Floating::OnHold(const Touch& touch) {
    if (!m_held)
        return;
    // The press stays held though the camera is let go; if the thing moves after all, the camera
    // is taken again below.
    if (!m_isMove && !Fingers::IsAlone(touch))
        return GameCameraCtl::Release(*this);
    // At a scale of 2, 10 pixels are 5 canvas units and still under the 5.2 it needs by default.
    if (!m_isMove && ((touch.screen - m_lastPos) / Window::Scale()).Length() < m_tremble)
        return;
    if (!std::exchange(m_isMove, true)) {
        GameCameraCtl::Hold(this);
        Fingers::Carries(touch, this);
        m_longPress.Stop();
        LetGo();
    }
    Owner().SetPosition(touch.world + m_grip);
}

void Floating::OnRelease(const Touch& touch) {
    if (!std::exchange(m_held, false))
        return;
    GameCameraCtl::Release(*this);
    m_longPress.Stop();
    LetGo();
    if (m_isMove && touch.strayed)
        return PutDown();
    // It goes back to where it was pressed, and the touch may still count as a tap.
    if (m_isMove)  // by a finger that only trembled
        Owner().SetPosition(View::ToWorld(m_lastPos) + m_grip);
    if (touch.phase == Phase::Ended && !touch.strayed && !SignTap::Take(touch, Owner()))
        m_rested ? Left() : Clicked();
}
