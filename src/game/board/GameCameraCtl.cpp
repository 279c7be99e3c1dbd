/*
 * Moves and zooms the camera by finger, on request, and at the screen's edge while something is
 * carried. s_dragging is the lock: Hold sets it and pauses a move, a place asked for by event
 * waits in m_asked, and Release goes on with one or the other. OnLateUpdate handles the free
 * camera each frame: two fingers zoom, one pans, and without any RollOut uses up the last speed.
 * Pan keeps within GetLimitPos, save for the distance that m_lean allows.
 */
#include "game/board/GameCameraCtl.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/data/Store.h"
#include "engine/draw/View.h"
#include "engine/draw/Window.h"
#include "engine/input/Touch.h"
#include "game/core/EventManager.h"

COMPONENT(GameCameraCtl, Component, MoveWithNoCtl, SetCamersize);

// Each scene keeps its own zoom; the main one has the key without a name before it.
static std::string ZoomKey() { return Scene::Name() == "MainScene" ? "otherSize" : Scene::Name() + "otherSize"; }

void GameCameraCtl::OnShow() { EventManager::addEventListener(EventType::MOVECAMERA, {this, &GameCameraCtl::OnMoveCamera}); }

void GameCameraCtl::OnFirstFrame() {
    if (float saved = Store::Float(ZoomKey()); saved > 0)
        Owner().Get<View>()->SetSize(std::clamp(saved, leastSize, mostSize));
}

// Nobody pulls the land away below a finger that holds something: a move that is under way waits for it, and so does one that is
// asked for meanwhile. Only a lesson goes on to what it shows.
void GameCameraCtl::Hold(Component* dragging) {
    s_dragging = dragging;
    if (auto camera = Shown(); camera && !lessonRuns())
        camera->m_move.Pause();
}

void GameCameraCtl::Release(const Component& dragging) {
    // Nobody can release what another holds. If nobody holds it, the call still goes on to the
    // waiting move.
    if (s_dragging && s_dragging != &dragging)
        return;
    // OnLateUpdate sits out this frame, so the finger's last motion with the thing doesn't also
    // push the camera.
    if (std::exchange(s_dragging, nullptr))
        s_putDown = Clock::Frame();
    auto camera = Shown();
    if (!camera)
        return;
    // A place asked for during the hold replaces the paused move; only the last one asked for is
    // kept.
    if (auto place = std::exchange(camera->m_asked, std::nullopt))
        camera->MoveTo(camera->BestFor(*place));
    else
        camera->m_move.Resume();
}

Sought<GameCameraCtl> GameCameraCtl::Shown() {
    View* main = View::Main();
    return main ? PartOf<GameCameraCtl>(&main->Owner()) : nullptr;
}

bool GameCameraCtl::canmove() { return !s_dragging; }

// Moves on request

void GameCameraCtl::OnMoveCamera(const EventData& event) {
    const auto* place = event.data.If<Vec3>();
    if (place && canmove())
        MoveTo(BestFor(*place));
    else if (place)
        m_asked = *place;
}

void GameCameraCtl::MoveTo(Vec3 place) {
    // Left-over speed would have RollOut call Pan, which kills the move just begun.
    m_speed = {};
    Tweens::KillId("move", &Owner());
    m_goal = place.XY();
    m_move = ::MoveTo(&Owner(), {place.x, place.y, Owner().Position().z}, 0.5f).SetEase(Ease::InOutSine).SetId("move", &Owner());
}

void GameCameraCtl::ShowPlace(Vec3 place) { Owner().SetPosition(BestFor({place.x, place.y, Owner().Position().z})); }

void GameCameraCtl::LeanTo(Vec2 place, Component* whom) {
    if (!canmove())
        return;
    // A place 3 units beyond the limit needs a lean of 3; a larger one from before stays.
    m_lean = std::max(m_lean, (place - GetLimitPos(Vec3(place)).XY()).Length());
    m_leansTo = whom;
    MoveTo(Vec3(place));
}

bool GameCameraCtl::IsLeaning() const { return m_leansTo && m_leansTo->Owner().Shown(); }

void GameCameraCtl::LeanBack() {
    constexpr float kThere = 0.001f;
    // RollOut calls this each frame, so without the test for a running move the way back would
    // start over and over.
    if (m_lean == 0 || IsLeaning() || m_move.Running())
        return;
    const Vec3 here = Owner().Position(), back = GetLimitPos(here);
    if ((here - back).XY().Length() < kThere)
        m_lean = 0;
    else
        MoveTo(back);
}

void GameCameraCtl::MoveWithNoCtl(Vec3 place) {
    constexpr float kAboveWords = 0.2f;  // of half the view's height
    m_lean = 0;
    SetCamersize(leastSize);
    // Reckoned with leastSize, as the zoom is still on its way there. If that is 5, the camera
    // stops 1 unit below the place, which then stands above the middle.
    MoveTo(place - Vec3(0, kAboveWords * leastSize));
}

void GameCameraCtl::SetCamersize(float size) {
    Tweens::KillId("zoom", &Owner());
    auto view = Owner().Get<View>();
    // Above 0 only while a zoom is under way; Camersize then answers with the size to come.
    m_aim = size;
    NumberTo(&Owner(), view->Size(), size, 0.5f, [view](float now) { view->SetSize(now); })
        .SetEase(Ease::InOutSine)
        .SetId("zoom", &Owner())
        .OnEnd([this] { m_aim = 0; });
}

float GameCameraCtl::Camersize() const { return m_aim > 0 ? m_aim : Owner().Get<View>()->Size(); }

Rect GameCameraCtl::WillShow() const {
    const View& view = *Owner().Get<View>();
    Vec2 middle = m_move.Running() ? m_goal : Owner().Position().XY();
    // LeanBack will undo a lean that nobody keeps up, so the place within the limit counts.
    if (m_lean > 0 && !IsLeaning())
        middle = GetLimitPos(Vec3(middle)).XY();
    const Rect now = view.Shown();
    // A zoom from 8 to 4 halves both width and height.
    const Vec2 size = Vec2(now.w, now.h) * (Camersize() / view.Size());
    return {middle.x - size.x / 2, middle.y - size.y / 2, size.x, size.y};
}

// From 0 at the margin's inner side to 1 at the screen's edge.
static float Nearness(float distance) { return std::clamp(1 - distance / GameCameraCtl::edge, 0.f, 1.f); }

void GameCameraCtl::ScrollAtEdge(Vec2 screen) {
    constexpr float kSpeed = 13.2f;  // world units a second
    auto camera = Shown();
    if (!camera || lessonRuns())
        return;
    Vec2 place = screen / Window::Scale(), size = Window::Size() / Window::Scale();
    // Gives 1 at the right edge, -1 at the left and 0 between the margins; y works alike, so a
    // corner scrolls both ways.
    Vec2 way{Nearness(size.x - place.x) - Nearness(place.x), Nearness(size.y - place.y) - Nearness(place.y)};
    if (way != Vec2())
        camera->Pan(way * (kSpeed * Clock::Delta()));
}

// Fingers

static Vec2 WindowOf(const Object& camera) {
    const Rect shown = camera.Get<View>()->Shown();
    return Vec2(shown.w, shown.h) / 2;
}

Vec3 GameCameraCtl::BestFor(Vec3 thing) const {
    return shore.Empty() ? GetLimitPos(thing) : Vec3(shore.BestFor(thing.XY(), WindowOf(Owner())), thing.z);
}

// With a shore the half size of the view counts too; bounds limit only the camera's middle.
Vec3 GameCameraCtl::GetLimitPos(Vec3 place) const {
    if (!shore.Empty())
        return {shore.Nearest(place.XY(), WindowOf(Owner())), place.z};
    return {std::clamp(place.x, bounds.x, bounds.x + bounds.w), std::clamp(place.y, bounds.y, bounds.y + bounds.h), place.z};
}

void GameCameraCtl::Pan(Vec2 push) {
    Tweens::KillId("move", &Owner());
    const Vec3 place = Owner().Position() + Vec3(push), near = GetLimitPos(place);
    const float past = (place - near).XY().Length();
    // At 4 units past the limit and a lean of 1, a quarter of the excess remains. The division is
    // reached only with past above m_lean, hence above 0.
    Owner().SetPosition(past > m_lean ? near + (place - near) * (m_lean / past) : place);
}

// A push isn't lost where the camera leans: it comes back on its way.
void GameCameraCtl::RollOut() {
    if (m_speed.Length() < 0.05f)
        return LeanBack();
    // Depends on time and not on frames: after 0.2 seconds about 37% of the speed is left, at any
    // frame rate.
    const float seconds = Clock::Delta(), slower = std::exp(-seconds * 5);
    if (!IsLeaning())
        m_lean *= slower;
    Pan(m_speed * seconds);
    m_speed = m_speed * slower;
}

// What lies under the fingers stays there.
void GameCameraCtl::Zoom(float factor, Vec3 around) {
    Tweens::KillId("zoom", &Owner());
    m_aim = 0;
    auto view = Owner().Get<View>();
    float size = std::clamp(view->Size() * factor, leastSize, mostSize);
    // Must be reckoned before SetSize. From size 10 to 5, a point 4 units from the middle gives a
    // push of 2; it is then 2 units away in a view half as large, at the same spot on the screen.
    Vec2 push = (around - Owner().Position()).XY() * (1 - size / view->Size());
    view->SetSize(size);
    Pan(push);
    Store::SetFloat(ZoomKey(), size);
}

// One that hasn't strayed from where it came down only taps.
static Vec2 PushOf(const Touch& finger) { return finger.strayed ? finger.moved : Vec2(); }

void GameCameraCtl::OnLateUpdate() {
    std::vector<Touch> fingers;
    for (int i = 0; i < Touches::Count(); ++i)
        if (!Touches::At(i).fromWidget)
            fingers.push_back(Touches::At(i));
    if (!canmove() || lessonRuns() || s_putDown == Clock::Frame()) {
        m_speed = {};
        return;
    }
    if (Touches::Wheel() != 0)
        Zoom(std::pow(0.9f, Touches::Wheel()), Owner().Position());
    if (fingers.empty())
        return RollOut();
    if (fingers.size() > 1) {
        const Touch &one = fingers[fingers.size() - 2], &other = fingers.back();
        // Taking each finger's motion off again gives their distance a frame ago. From 100 to 200
        // pixels the factor is 0.5, and the view shows half as much.
        const Vec2 apart = one.screen - other.screen, before = apart - PushOf(one) + PushOf(other);
        if (before != apart && before != Vec2() && apart != Vec2())
            Zoom(before.Length() / apart.Length(), (one.world + other.world) * 0.5f);
        m_speed = {};
        return;
    }
    // The size is half the view's height: at size 5 in a window 1000 pixels high, 100 pixels are 1
    // world unit. The minus makes the land follow the finger.
    Vec2 push = -PushOf(fingers[0]) * (Owner().Get<View>()->Size() * 2 / Window::Size().y);
    if (push != Vec2())
        Pan(push);
    float seconds = Clock::Delta();
    // Blending in 40% of each frame's speed keeps a single jerk from deciding how the camera rolls
    // out. A frame without duration would divide by 0.
    m_speed = seconds > 0 ? m_speed * 0.6f + push * (0.4f / seconds) : Vec2();
}
