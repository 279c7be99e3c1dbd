#include "game/land/Stroller.h"

#include <algorithm>
#include <cmath>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/world/Grid.h"
#include "engine/world/Road.h"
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
    auto* body = Owner().Get<Figure>();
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
            MoveTo(&Owner(), to, seconds).SetEase(Ease::Linear);
            for (float left = seconds; left > 0; left -= kStep) {
                Cell cell = Grid::At(Owner().Position());  // goes behind what stands nearer
                body->SetOrder(-(cell.x + cell.y));
                co_await Seconds(std::min(kStep, left));
            }
        }
    }
}
