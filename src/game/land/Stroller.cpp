#include "game/land/Stroller.h"

#include <algorithm>
#include <cmath>

#include "engine/anim/Figure.h"
#include "engine/core/Object.h"
#include "engine/input/Collider.h"
#include "engine/input/Touch.h"
#include "engine/sound/Sounds.h"
#include "engine/world/Grid.h"
#include "engine/world/Road.h"
#include "game/board/GameCameraCtl.h"
#include "game/core/EventManager.h"
#include "game/land/GridManager.h"

COMPONENT(Stroller, Component);
SETTINGS(Stroller, figure, way, height, land);

void Stroller::OnFirstFrame() {
    EventManager::addEventListener(EventType::OPENYUNEVENT, {this, &Stroller::OnLandOpen});
    Appear();
}

void Stroller::OnDestroy() { EventManager::removeEventListener(EventType::OPENYUNEVENT, {this, &Stroller::OnLandOpen}); }

void Stroller::Appear() {
    if (Owner().Get<Figure>() || !GridManager::IsOpen(land))
        return;
    auto& body = Owner().Add<Figure>();
    body.SetData(figure);
    body.SetHeight(height);
    Start(Stroll());
}

Task Stroller::Stroll() {
    constexpr float kSpeed = 0.5f, kStep = 0.25f;  // world units a second, seconds
    auto body = Owner().Get<Figure>();
    std::vector<Vec2> places = Road::Places(way);
    if (places.empty())
        co_return;
    for (;; std::reverse(places.begin(), places.end())) {
        Owner().SetPosition(Road::ToWorld(places[0]));
        body->Play(0, "stand2", true);
        co_await Seconds(2 + std::abs(places[0].x));  // not all at once
        body->Play(0, "walk", true);
        for (size_t i = 1; i < places.size(); ++i) {
            Vec3 from = Owner().Position(), to = Road::ToWorld(places[i]);
            Owner().SetLocalScale({to.x < from.x ? -1.f : 1.f, 1, 1});
            float seconds = (to - from).Length() / kSpeed;
            m_walk.Kill();
            m_walk = MoveTo(&Owner(), to, seconds).SetEase(Ease::Linear);
            for (float left = seconds; left > 0;) {
                Cell cell = Grid::At(Owner().Position());  // goes behind what stands nearer
                body->SetOrder(-(cell.x + cell.y));
                float step = std::min(kStep, left);
                co_await Seconds(step);
                left -= m_greets ? 0 : step;
            }
        }
    }
}

// Whoever is tapped stands still for a moment, hops and sends a heart.
void Stroller::OnUpdate() {
    constexpr float kUnit = 0.01f;  // of the world, for one of the canvas
    const bool gone = GameCameraCtl::lessonRuns();
    Owner().SetAlpha(gone ? 0 : 1);
    if (gone || m_greets || Touches::Count() != 1 || !Owner().Get<Figure>())
        return;
    const Touch& touch = Touches::At(0);
    if (touch.phase != Phase::Ended || touch.strayed || touch.fromWidget)
        return;
    Vec3 away = touch.world - Owner().Position();
    float tall = height * kUnit;
    if (std::abs(away.x) < tall * 0.6f && away.y > -tall / 4 && away.y < tall * 1.2f && !Collider::Topmost(touch.world))
        Greet();
}

void Stroller::Greet() {
    static constexpr const char* kHello = "welcome";
    auto body = Owner().Get<Figure>();
    std::string before = body->Playing();
    m_greets = true;
    m_walk.Pause();
    body->Play(0, kHello, false);
    Sounds::Play("firefly_tap");
    After(&Owner(), body->Length(kHello), [=, this] {
        m_greets = false;
        m_walk.Resume();
        if (body->Playing() == kHello)
            body->Play(0, before, true);
    });
}
