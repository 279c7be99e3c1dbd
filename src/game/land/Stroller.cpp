/*
 * Walks a figure to and fro along a road and lets it react to touches. Appear starts the endless
 * Stroll task once the land is open, while OnUpdate looks at the first touch in each frame and may
 * start Greet or StepAside. Both set m_waits and pause m_walk, and Stroll stops counting its time
 * until they are done.
 */
#include "game/land/Stroller.h"

#include <algorithm>
#include <cmath>

#include "engine/anim/Figure.h"
#include "engine/core/Object.h"
#include "engine/input/Touch.h"
#include "engine/sound/Sounds.h"
#include "engine/world/Grid.h"
#include "engine/world/Road.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/GroundTap.h"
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
    // Runs on the first frame and at each opening of a land; the Figure shows that they have come
    // already, so there is one Stroll at most.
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
    // Turning the list round makes A, B, C into C, B, A, so the next round begins where this one
    // ended.
    for (;; std::reverse(places.begin(), places.end())) {
        Owner().SetPosition(Road::ToWorld(places[0]));
        body->Play(0, "stand2", true);
        // From 2 to just under 10 seconds, by where they start: x = 2.5 rests for 4.5.
        co_await Seconds(2 + std::fmod(std::abs(places[0].x), 8.f));  // not all at once
        body->Play(0, "walk", true);
        for (size_t i = 1; i < places.size(); ++i) {
            Vec3 from = Owner().Position(), to = Road::ToWorld(places[i]);
            Owner().SetLocalScale({to.x < from.x ? -1.f : 1.f, 1, 1});
            float seconds = (to - from).Length() / kSpeed;
            m_walk.Kill();
            m_walk = MoveTo(&Owner(), to, seconds).SetEase(Ease::Linear);
            // Walks in slices to renew the drawing order on the way: 0.6 seconds go as 0.25, 0.25
            // and 0.1.
            for (float left = seconds; left > 0;) {
                Cell cell = Grid::At(Owner().Position());  // goes behind what stands nearer
                body->SetOrder(-(cell.x + cell.y));
                float step = std::min(kStep, left);
                co_await Seconds(step);
                // While they wait the walk is paused, so the time doesn't count; otherwise the
                // next stretch would begin before this one is done.
                left -= m_waits ? 0 : step;
            }
        }
    }
}

// Whoever is tapped stands still for a moment, hops and sends a heart.
void Stroller::OnUpdate() {
    constexpr float kUnit = 0.01f;  // of the world, for one of the canvas
    const bool gone = GameCameraCtl::lessonRuns();
    Owner().SetAlpha(gone ? 0 : 1);
    if (gone || m_waits || Touches::Count() == 0 || !Owner().Get<Figure>())
        return;
    const float tall = height * kUnit;
    const Vec3 held = Touches::At(0).world;
    // At a height of 56 this is 0.84 units round the feet.
    if (!GameCameraCtl::canmove() && (held - Owner().Position()).Length() < tall * 1.5f)
        return void(Start(StepAside(held)));
    const Touch* tap = GroundTap();
    if (!tap)
        return;
    const Vec3 away = tap->world - Owner().Position();
    if (std::abs(away.x) < tall * 0.6f && away.y > -tall / 4 && away.y < tall * 1.2f)
        Greet();
}

Task Stroller::StepAside(Vec3 held) {
    constexpr float kSeconds = 0.25f;
    const Vec3 place = Owner().Position();
    m_waits = true;
    m_walk.Pause();
    MoveTo(&Owner(), place + Vec3(held.x < place.x ? 0.9f : -0.9f, 0), kSeconds);
    // Waits at least once, so that the step aside is finished before the way back begins.
    do
        co_await Seconds(kSeconds);
    while (!GameCameraCtl::canmove());
    // Back to the very place where the walk was paused, so that it goes on without a jump.
    MoveTo(&Owner(), place, kSeconds);
    co_await Seconds(kSeconds);
    m_waits = false;
    m_walk.Resume();
}

void Stroller::Greet() {
    static constexpr const char* kHello = "welcome";
    auto body = Owner().Get<Figure>();
    std::string before = body->Playing();
    m_waits = true;
    m_walk.Pause();
    body->Play(0, kHello, false);
    Sounds::Play("firefly_tap");
    After(&Owner(), body->Length(kHello), [=, this] {
        m_waits = false;
        m_walk.Resume();
        // Stroll may have begun another movement during the hello; then that one stays.
        if (body->Playing() == kHello)
            body->Play(0, before, true);
    });
}
