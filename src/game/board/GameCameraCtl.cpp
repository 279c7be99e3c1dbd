#include "game/board/GameCameraCtl.h"

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/input/Touch.h"
#include "game/core/EventManager.h"

COMPONENT(GameCameraCtl, Component);

void GameCameraCtl::OnShow() { EventManager::addEventListener(EventType::MOVECAMERA, {this, &GameCameraCtl::OnMoveCamera}); }

void GameCameraCtl::OnMoveCamera(const EventData& event) {
    if (auto* place = event.data.If<Vec3>())
        MoveTo(*place, 0.8f);
}

void GameCameraCtl::IsBytheScreen(Vec3 place) {
    Vec2 view = View::Main()->WorldToView(place);
    Vec3 push;
    if (view.x < 0.12f)
        push.x = (view.x - 0.12f) * 10 - 0.5f;
    if (view.x > 0.88f)
        push.x = (view.x - 0.88f) * 10 + 0.5f;
    if (view.y > 0.75f)
        push.y = (view.y - 0.75f) * 10 + 0.5f;
    if (push.Length() > 0)
        EventManager::dispatchEvent(EventType::MOVECAMERA, View::Main()->Owner().Position() + push);
}

void GameCameraCtl::Hold(Component* dragging) { s_dragging = dragging; }
void GameCameraCtl::Release() { s_dragging = nullptr; }
bool GameCameraCtl::canmove() { return !s_dragging; }

void GameCameraCtl::MoveTo(Vec3 place, float seconds) {
    m_speed = {};
    ::MoveTo(&Owner(), {place.x, place.y, Owner().Position().z}, seconds).SetEase(Ease::InOutSine);
}

void GameCameraCtl::Clamp() {
    Vec3 place = Owner().Position();
    Owner().SetPosition({std::clamp(place.x, bounds.x, bounds.x + bounds.w), std::clamp(place.y, bounds.y, bounds.y + bounds.h), place.z});
}

// What lies under the fingers stays there.
void GameCameraCtl::Zoom(float factor, Vec3 around) {
    View* view = Owner().Get<View>();
    float size = std::clamp(view->Size() * factor, leastSize, mostSize);
    factor = size / view->Size();
    view->SetSize(size);
    Vec3 place = Owner().Position();
    Owner().SetPosition({around.x + (place.x - around.x) * factor, around.y + (place.y - around.y) * factor, place.z});
}

void GameCameraCtl::OnLateUpdate() {
    float unit = Owner().Get<View>()->Size() * 2 / Window::Size().y, seconds = Clock::Delta();
    std::vector<Touch> free;
    for (int i = 0; i < Touches::Count(); ++i)
        if (!Touches::OverWidget(Touches::At(i)))
            free.push_back(Touches::At(i));
    if (!canmove() || free.empty()) {
        m_spread = 0;
        if (canmove() && m_speed.Length() > 0.05f) {
            Owner().SetPosition(Owner().Position() + Vec3(m_speed * seconds));
            m_speed = m_speed * std::exp(-seconds * 5);
            Clamp();
        }
        if (Touches::Wheel() != 0 && canmove()) {
            Zoom(std::pow(0.9f, Touches::Wheel()), Owner().Position());
            Clamp();
        }
        return;
    }
    if (free.size() == 1) {
        m_spread = 0;
        Vec2 push = -free[0].moved * unit;
        if (push != Vec2())
            Tweens::Kill(&Owner());
        Owner().SetPosition(Owner().Position() + Vec3(push));
        m_speed = seconds > 0 ? m_speed * 0.6f + push * (0.4f / seconds) : Vec2();
    } else {
        float spread = (free[0].screen - free[1].screen).Length();
        if (m_spread > 0 && spread > 0)
            Zoom(m_spread / spread, (free[0].world + free[1].world) * 0.5f);
        m_spread = spread;
        m_speed = {};
    }
    Clamp();
}
