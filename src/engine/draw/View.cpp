/*
 * Works out which part of the world the window shows, and lets canvases and masks go by it. Views
 * and canvases enter a list when they are shown and leave it when hidden; the main view among them
 * decides the visible rectangle, from which points are converted between screen, view and world.
 * Screen canvases fit themselves to that rectangle, and FollowAll has to run again after the view
 * or window has changed. Canvases, sorting groups and masks report to SceneLists whatever may
 * change the drawing order.
 */
#include "engine/draw/View.h"

#include <algorithm>

#include "engine/core/Object.h"
#include "engine/core/SceneLists.h"
#include "engine/draw/Window.h"

COMPONENT(View, Component);
COMPONENT(Canvas, Component, SetOrder);
SETTINGS(Canvas, onScreen);
COMPONENT(SortingGroup, Component, SetOrder);
COMPONENT(Mask, Component);

static std::vector<Ref<View>> s_views;
static std::vector<Ref<Canvas>> s_canvases;

void View::OnShow() { s_views.emplace_back(this); }

void View::OnHide() { std::erase(s_views, this); }

View* View::Main() {
    // Refs to views that are gone must be out first, since the search below looks into each one.
    std::erase_if(s_views, [](const Ref<View>& view) { return !view; });
    auto main = std::ranges::find_if(s_views, [](const auto& view) { return view->Owner().Name() == "MainCamera"; });
    return main != s_views.end() ? main->Get() : s_views.empty() ? nullptr : s_views.front().Get();
}

static Rect ShownFrom(Vec2 centre, float size) {
    Vec2 window = Window::Size();
    // The size is half the height and the window's shape gives the width: 5.3 in a window of 1334
    // x 750 shows 10.6 units by about 18.85.
    float height = size * 2, width = height * window.x / window.y;
    return {centre.x - width / 2, centre.y - height / 2, width, height};
}

Rect View::Shown() const {
    const View* main = Main();
    // Another view answers with what the main one shows. This ends after one step, as the main
    // view finds itself there.
    return main && main != this ? main->Shown() : ShownFrom(Owner().Position().XY(), m_size);
}

Rect View::ShownNow() {
    View* main = Main();
    return main ? main->Shown() : ShownFrom({}, normalSize);
}

bool View::Shows(Vec3 place, float edge) {
    const Rect shown = ShownNow();
    return shown.Grown(-edge * shown.w, -edge * shown.h).Holds(place.XY());
}

static Vec3 FromView(const Rect& shown, Vec2 view) { return {shown.x + shown.w * view.x, shown.y + shown.h * view.y}; }

static Vec2 IntoView(const Rect& shown, Vec3 world) {
    return {(world.x - shown.x) / shown.w, (world.y - shown.y) / shown.h};
}

static Vec2 PartOfWindow(Vec2 screen) { return {screen.x / Window::Size().x, screen.y / Window::Size().y}; }

Vec2 View::WorldToScreen(Vec3 world) const { return IntoView(Shown(), world) * Window::Size(); }
Vec2 View::WorldToView(Vec3 world) const { return IntoView(Shown(), world); }
Vec3 View::ViewToWorld(Vec2 view) const { return FromView(Shown(), view); }
Vec3 View::ToWorld(Vec2 screen) { return FromView(ShownNow(), PartOfWindow(screen)); }
Vec2 View::ToScreen(Vec3 world) { return IntoView(ShownNow(), world) * Window::Size(); }

void Canvas::OnCreate() {
    if (onScreen)
        Follow();
}

void Canvas::OnShow() {
    SceneLists::OrderChanged(Owner());
    s_canvases.emplace_back(this);
    if (onScreen)
        Follow();
}

void Canvas::OnHide() {
    SceneLists::OrderChanged(Owner());
    std::erase(s_canvases, this);
}

void Canvas::SetLayer(Layer layer) {
    // The first call makes the order the canvas's own, which counts as a change even if the layer
    // stays the same. So the exchange has to come before the comparison.
    if (std::exchange(m_ownOrder, true) && m_layer == layer)
        return;
    m_layer = layer;
    SceneLists::OrderChanged(Owner());
}

void Canvas::SetOrder(int order) {
    if (std::exchange(m_ownOrder, true) && m_order == order)
        return;
    m_order = order;
    SceneLists::OrderChanged(Owner());
}

// On nearly square screens it is higher, so that dialogs have the width that they need.
void Canvas::Follow() {
    constexpr float kLeastWidth = 1000;
    Rect shown = View::ShownNow();
    // The smaller unit wins, so the canvas is never less than 750 high or 1000 wide. A view of
    // 10.6 x 10.6 gives min(0.0141, 0.0106) = 0.0106 and so a canvas of 1000 x 1000; at 1334 x 750
    // the height decides.
    float unit = std::min(shown.h / designSize.y, shown.w / kLeastWidth);
    Owner().SetSize({shown.w / unit, shown.h / unit});
    Owner().SetPosition(Vec3(shown.Centre(), Owner().WorldZ()));
    Owner().SetLocalScale(unit);
}

void Canvas::FollowAll() {
    std::erase_if(s_canvases, [](const Ref<Canvas>& canvas) { return !canvas; });
    for (Canvas* canvas : s_canvases)
        if (canvas->onScreen)
            canvas->Follow();
}

void SortingGroup::OnShow() { SceneLists::OrderChanged(Owner()); }

void SortingGroup::OnHide() { SceneLists::OrderChanged(Owner()); }

void SortingGroup::SetLayer(Layer layer) {
    m_layer = layer;
    SceneLists::OrderChanged(Owner());
}

void SortingGroup::SetOrder(int order) {
    m_order = order;
    SceneLists::OrderChanged(Owner());
}

void Mask::OnShow() { SceneLists::OrderChanged(Owner()); }

void Mask::OnHide() { SceneLists::OrderChanged(Owner()); }

static Rect WorldBox(const Object& object) {
    Vec3 corners[4];
    object.Corners(corners);
    // Corners 0 and 2 are taken as opposite ones. Which of them is lower may change when the
    // object is mirrored, so min and max keep width and height from turning negative.
    Vec2 low{std::min(corners[0].x, corners[2].x), std::min(corners[0].y, corners[2].y)};
    Vec2 high{std::max(corners[0].x, corners[2].x), std::max(corners[0].y, corners[2].y)};
    return {low.x, low.y, high.x - low.x, high.y - low.y};
}

static Rect Overlap(const Rect& a, const Rect& b) {
    float x = std::max(a.x, b.x), y = std::max(a.y, b.y);
    // Boxes that lie apart leave a size of zero, not a negative one: from 0 to 4 and from 6 to 9
    // gives max(0, 4 - 6) = 0.
    return {x, y, std::max(0.f, std::min(a.x + a.w, b.x + b.w) - x), std::max(0.f, std::min(a.y + a.h, b.y + b.h) - y)};
}

// Goes up from the object itself to the root and cuts the box by each running mask on the way;
// without one the box comes back as it was.
Rect Mask::Leave(const Object* object, Rect box) {
    for (; object; object = object->Parent())
        if (auto mask = object->Get<Mask>(); mask && mask->Running())
            box = Overlap(box, WorldBox(*object));
    return box;
}
