#include "game/board/Floating.h"

#include "engine/core/Object.h"
#include "engine/draw/Window.h"
#include "game/board/GameCameraCtl.h"
#include "game/core/CommondInfo.h"

COMPONENT(Floating, Component);

// However the press ends, the camera is free again.
void Floating::OnHide() {
    if (std::exchange(m_held, false))
        GameCameraCtl::Release();
}

void Floating::OnPress(const Touch& touch) {
    if (Touches::OverWidget(touch) || CommondInfo::forbidclick)
        return;
    m_held = true;
    m_isMove = m_rested = false;
    m_lastPos = touch.screen;
    m_grip = Owner().Position() - touch.world;
    GameCameraCtl::Hold(this);
    m_longPress = Start([](Floating* self) -> Task {
        co_await Seconds(0.6f);
        self->m_rested = self->Rested();
    }(this));
}

void Floating::OnHold(const Touch& touch) {
    if (!m_held || (!m_isMove && ((touch.screen - m_lastPos) / Window::Scale()).Length() < m_tremble))
        return;
    if (!std::exchange(m_isMove, true)) {
        m_longPress.Stop();
        LetGo();
    }
    Owner().SetPosition(touch.world + m_grip);
}

void Floating::OnRelease(const Touch& touch) {
    if (!std::exchange(m_held, false))
        return;
    GameCameraCtl::Release();
    m_longPress.Stop();
    LetGo();
    if (m_isMove)
        PutDown();
    else if (!m_rested && touch.phase == Phase::Ended)
        Clicked();
}
