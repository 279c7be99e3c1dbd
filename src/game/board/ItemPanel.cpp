#include "game/board/ItemPanel.h"

#include <algorithm>
#include <utility>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "engine/input/SecondTap.h"
#include "engine/input/Touch.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/FillRow.h"
#include "game/board/GameCameraCtl.h"
#include "game/core/EventManager.h"
#include "game/core/TimeUtil.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/BackKey.h"
#include "game/ui/MapSigns.h"
#include "game/ui/PopupQueue.h"

COMPONENT(ItemPanel, Component);

static const bool s_busy = PopupQueue::isBusy.Add([] { return Scene::Find<ItemPanel>() != nullptr; });

// What it takes of the map when it has grown, and the item that was tapped is itself again. A button may stick out at a corner.
static Rect Outline(const Object& panel) {
    const Object &view = *panel.Find("view"), &item = *panel.Parent();
    const Rect box = view.Box();
    Vec2 low{box.x, box.y}, high{box.x + box.w, box.y + box.h};
    for (const Button* button : view.AllDown<Button>()) {
        Vec3 corners[4];
        button->Owner().Corners(corners);
        const Vec2 from = view.ToLocal(corners[0]), to = view.ToLocal(corners[2]);
        low = {std::min(low.x, from.x), std::min(low.y, from.y)};
        high = {std::max(high.x, to.x), std::max(high.y, to.y)};
    }
    const Vec2 unit = panel.LocalScale().XY(), scale = item.Parent()->WorldScale(), size = (high - low) * unit * scale;
    const Vec2 corner = item.Position().XY() + (panel.LocalPosition().XY() + (view.LocalPosition().XY() + low) * unit) * scale;
    return {corner.x, corner.y, size.x, size.y};
}

// Together with its item, its clock and what hangs below that
static Rect WithItem(Rect panel, const Object& item) {
    constexpr float kClock = 0.9f;  // down from the item's place
    const float foot = std::min(panel.y, item.Position().y - kClock);
    return {panel.x, foot, panel.w, panel.y + panel.h - foot};
}

// How far the camera has to give way for what would lie behind the display or outside the screen
static Vec2 Push(const Rect& panel, const Rect& shown) {
    constexpr Vec2 kDisplay{96, 116};  // canvas units that its buttons and counters take
    constexpr float kLine = 92;        // and the line at the bottom, which tells what was tapped
    const float unit = shown.h / Canvas::designSize.y;
    const float left = shown.x + kDisplay.x * unit, right = shown.x + shown.w - kDisplay.x * unit;
    const float foot = shown.y + kLine * unit, top = shown.y + shown.h - kDisplay.y * unit;
    Vec2 push{std::max(0.f, panel.x + panel.w - right) - std::max(0.f, left - panel.x),
              std::max(0.f, panel.y + panel.h - top) - std::max(0.f, foot - panel.y)};
    const Rect moved{panel.x - push.x, panel.y - push.y, panel.w, panel.h};
    auto display = Scene::Find<MapSigns>();
    for (const Rect& card : display ? display->Covered(shown) : std::vector<Rect>())  // some reach further than its buttons
        if (card.Touches(moved) && card.Centre().x < shown.Centre().x)
            push.x = std::min(push.x, panel.x - card.x - card.w);
    return push.Length() > unit ? push : Vec2();
}

static Sought<GameCameraCtl> Camera() { return PartOf<GameCameraCtl>(&View::Main()->Owner()); }

// Room on the screen, and on which side
Vec2 ItemPanel::Lacks() const {
    auto camera = Camera();
    return camera ? Push(WithItem(Outline(Owner()), *Owner().Parent()), camera->WillShow()) : Vec2();
}

void ItemPanel::ComeIntoView() {
    auto camera = Camera();
    if (!camera)
        return;
    const Vec2 push = Lacks();
    m_goal = camera->WillShow().Centre() + push;
    if (push != Vec2())
        camera->LeanTo(m_goal, this);
}

Object* ItemPanel::Toggle(const std::string& layout, Object* item, float above) {
    constexpr double kJustCome = 0.5;  // seconds
    bool wasOpen = IsOpen(item);
    if (wasOpen && Clock::Time() - s_openedAt < kJustCome)
        return nullptr;
    if (s_open)
        s_open->Destroy();
    if (wasOpen)
        return nullptr;
    s_openedAt = Clock::Time();
    s_open = Layouts::Create(layout, item);
    s_open->SetLocalPosition(s_open->LocalPosition() + Vec3(0, above));
    auto view = s_open->Find("view");
    view->SetLocalScale(0.5f);
    ScaleTo(view, 1, 0.2f).SetEase(Ease::OutBack);
    return s_open;
}

void ItemPanel::MoveOn(const Object* item, Vec3 place) {
    if (IsOpen(item))
        s_open->SetLocalPosition(place);
}

void ItemPanel::Close(const Object* item) {
    if (IsOpen(item))
        s_open->Destroy();
}

void ItemPanel::CloseAny() {
    if (s_open)
        s_open->Destroy();
}

Rect ItemPanel::Covered() { return s_open && !s_open->Dying() ? Outline(*s_open) : Rect(); }

static const bool s_goesBack = BackKey::onMap.Add([] {
    const bool isOpen = bool(Scene::Find<ItemPanel>());
    ItemPanel::CloseAny();
    return isOpen;
});

// Tasks go on until the frame's end, when what it tells of may have ended already.
static Task ShowAgain(Object& panel, std::function<void(Object&)> show) {
    constexpr float kHalfASecond = 0.5f;
    for (; !panel.Dying() && !panel.Parent()->Dying(); co_await Seconds(kHalfASecond))
        if (Touches::Count() == 0)
            show(panel);
}

void ItemPanel::Keep(Object& panel, std::function<void(Object&)> show) {
    show(panel);
    panel.Get<ItemPanel>()->Start(ShowAgain(panel, std::move(show)));
}

void ItemPanel::ShowGoods(const Object& panel, std::vector<std::string> itemIds) {
    constexpr size_t kMost = 5;
    constexpr float kLargest = 1.3f, kRoom = 4.1f;  // icons side by side
    itemIds.resize(std::min(itemIds.size(), kMost));
    Object& row = panel.At<Object>("view/content");
    FillRow(row, itemIds, [](Object& icon, const std::string& id) { icon.Get<Image>()->SetPicture(ItemRows::IconOf(id)); });
    row.SetLocalScale(std::min(kLargest, kRoom / float(itemIds.size())));
}

// Times are rounded to five seconds.
void ItemPanel::ShowTime(const Object& panel, int seconds, int before) {
    panel.At<Label>("view/times/time").SetText(TimeUtil::FormatTime(seconds));
    panel.At<Label>("view/times/before").SetText(TimeUtil::FormatTime(before));
    panel.Find("view/times/before")->SetActive(before - seconds >= 5);
}

void ItemPanel::OnShow() { EventManager::addEventListener(EventType::MOVECAMERA, {this, &ItemPanel::OnMoveCamera}); }
void ItemPanel::OnHide() { EventManager::removeEventListener(EventType::MOVECAMERA, {this, &ItemPanel::OnMoveCamera}); }

void ItemPanel::OnMoveCamera(const EventData& event) {
    if (const auto* place = event.data.If<Vec3>())
        m_shown = place->XY();
}

// By now it is filled, and stands where its opener wants it.
void ItemPanel::OnFirstFrame() {
    m_eyes = View::Main()->Owner().Position().XY();
    if (mapStays && Lacks() != Vec2())
        Owner().Destroy();
    else
        ComeIntoView();
}

// If it called the map back to itself, what stands there, or the arrow above, would lie behind the display.
bool ItemPanel::WouldHide(Vec2 place) const {
    constexpr Vec2 kHalf{0.4f, 0.7f};
    const Vec2 push = Lacks();
    auto camera = Camera();
    if (push == Vec2() || !camera)
        return false;
    Rect shown = camera->WillShow();
    shown.x += push.x;
    shown.y += push.y;
    const Rect thing{place.x - kHalf.x, place.y, kHalf.x * 2, kHalf.y * 2};
    return Push(thing, shown) != Vec2();
}

// When the game has moved the map for something else
void ItemPanel::StayInView() {
    constexpr float kThere = 0.01f;
    const Vec2 eyes = View::Main()->Owner().Position().XY();
    const bool moves = std::exchange(m_eyes, eyes) != eyes;
    if (!std::exchange(m_mapMoves, moves) || moves || m_isLeft || (eyes - m_goal).Length() < kThere)
        return;
    const Object& view = *Owner().Find("view");
    const Vec2 size = view.Size() * view.Parent()->WorldScale();
    const bool isNear = View::ShownNow().Grown(size.x / 2, size.y / 2).Holds(view.Position().XY());
    if (isNear && !(m_shown && WouldHide(*m_shown)))
        ComeIntoView();
    else
        Owner().Destroy();
}

void ItemPanel::OnUpdate() {
    StayInView();
    for (int i = 0; i < Touches::Count(); ++i) {
        const Touch& touch = Touches::At(i);
        m_isLeft |= touch.strayed;
        if (touch.phase != Phase::Began || Touches::OverWidget(touch))
            continue;
        Collider* hit = Collider::Topmost(touch.world);
        if (hit && &hit->Owner() == Owner().Parent())
            continue;
        SecondTap::HasClosed(touch);
        Owner().Destroy();
    }
}
