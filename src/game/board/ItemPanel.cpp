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
#include "engine/input/Touch.h"
#include "engine/widgets/FillRow.h"
#include "game/core/EventManager.h"
#include "game/core/TimeUtil.h"
#include "game/core/rows/ItemRows.h"
#include "game/ui/MapSigns.h"

COMPONENT(ItemPanel, Component);

// The camera gives way as far as the panel would lie behind the display or outside the screen.
static void BringIntoView(const Object& panel) {
    constexpr Vec2 kDisplay{96, 116};  // canvas units that its buttons and counters take
    constexpr float kLine = 92;        // and the line at the bottom, which tells what was tapped
    Rect shown = View::ShownNow();
    const float unit = shown.h / Canvas::designSize.y;
    Vec2 middle = panel.Position().XY(), taken = kDisplay * unit;
    Vec2 size = panel.Size() * panel.Parent()->WorldScale(), half = size * 0.5f + taken;
    Vec2 push{std::max(0.f, middle.x + half.x - shown.x - shown.w) - std::max(0.f, shown.x + half.x - middle.x),
              std::max(0.f, middle.y + half.y - shown.y - shown.h) - std::max(0.f, shown.y + kLine * unit + size.y * 0.5f - middle.y)};
    Vec2 corner = middle - size * 0.5f - push;
    auto display = Scene::Find<MapSigns>();
    for (const Rect& card : display ? display->Covered() : std::vector<Rect>())  // some reach further than its buttons
        if (card.Touches({corner.x, corner.y, size.x, size.y}) && card.Centre().x < shown.Centre().x)
            push.x = std::min(push.x, middle.x - size.x * 0.5f - card.x - card.w);
    if (push.Length() > unit)
        EventManager::dispatchEvent(EventType::MOVECAMERA, View::Main()->Owner().Position() + Vec3(push));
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
    BringIntoView(*view);
    view->SetLocalScale(0.5f);
    ScaleTo(view, 1, 0.2f).SetEase(Ease::OutBack);
    return s_open;
}

void ItemPanel::MoveOn(const Object* item, Vec3 place) {
    if (!IsOpen(item))
        return;
    s_open->SetLocalPosition(place);
    BringIntoView(*s_open->Find("view"));
}

void ItemPanel::Close(const Object* item) {
    if (IsOpen(item))
        s_open->Destroy();
}

void ItemPanel::CloseAny() {
    if (s_open)
        s_open->Destroy();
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

// When the game has moved the map, as it may have begun to before
void ItemPanel::StayInView() {
    const Vec3 eyes = View::Main()->Owner().Position();
    const bool moves = std::exchange(m_eyes, eyes) != eyes;
    if (!std::exchange(m_mapMoves, moves) || moves || m_isLeft)
        return;
    Object& view = *Owner().Find("view");
    const Vec2 size = view.Size() * view.Parent()->WorldScale();
    if (View::ShownNow().Grown(size.x / 2, size.y / 2).Holds(view.Position().XY()))
        BringIntoView(view);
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
        if (!hit || &hit->Owner() != Owner().Parent())
            Owner().Destroy();
    }
}
