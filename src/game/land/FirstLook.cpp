/*
 * Waits until the player has really seen an item on the map, then calls what was to follow. A
 * FirstLook hangs as a child on its item and looks once a second; if the item stays off the
 * screen, it puts up a WaySign at the edge, one at a time for the whole scene. The sign follows
 * the view every frame and goes when the item comes into the clear part, is gone, or time is up.
 */
#include "game/land/FirstLook.h"

#include <algorithm>
#include <cmath>
#include <numbers>

#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "game/board/BaseItem.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/ItemSprite.h"
#include "game/core/Hooks.h"
#include "game/land/InSight.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/MapLockItem.h"
#include "game/ui/MapSigns.h"
#include "game/ui/Moment.h"
#include "game/ui/PopupQueue.h"

namespace {
// Lies on the display, on the side on which something waits to be seen. A tap leads there.
class WaySign : public Component {
public:
    // False as long as it tells of something else.
    static bool PointAt(Object& item);
    static void Leave(const Object& item);
    void OnUpdate() override;
    void ClickWay();

private:
    Ref<Object> m_item;
};
}
COMPONENT(FirstLook, Component);
COMPONENT(WaySign, Component, ClickWay);

constexpr Vec3 kHeart{0, 0.25f};  // above a thing's feet

// The item

static Sought<FirstLook> LookAt(const Object& item) { return PartOf<FirstLook>(item.Find("firstLook")); }

// A new wait replaces the one before, whose function is then not called.
void FirstLook::Await(Object* item, std::function<void()> then) {
    if (auto before = LookAt(*item))
        before->Owner().Destroy();
    Object::Create("firstLook", item)->Add<FirstLook>().m_then = std::move(then);
}

// Ends the wait at once, as if the item had been seen; without a wait nothing happens.
void FirstLook::Had(const Object& item) {
    if (auto look = LookAt(item))
        look->End();
}

void FirstLook::OnFirstFrame() {
    Hooks::eachSecond.Add(this, [this] { Look(); });
}

void FirstLook::End() {
    WaySign::Leave(*Owner().Parent());
    Owner().Destroy();
    m_then();
}

void FirstLook::Look() {
    constexpr int kKnown = 3, kPatience = 2, kPause = 30;
    Object& item = *Owner().Parent();
    if (IsOutOfSight(item)) {
        m_seen = 0;
        return;
    }
    if (InSight::OnScreen(item.Position())) {
        WaySign::Leave(item);
        // The fourth look in a row that finds it on the screen ends the wait; one miss starts the
        // count again.
        if (m_seen++ == kKnown)
            End();
        return;
    }
    m_seen = 0;
    // Misses count only while the map is open and no lesson runs. The third asks for a sign; if it
    // can't be had, the next second tries again. After a sign the count is -28, so the next is due
    // 31 misses later.
    if (!PopupQueue::MapCovered() && !GameCameraCtl::lessonRuns() && ++m_missed > kPatience && WaySign::PointAt(item))
        m_missed = kPatience - kPause;
}

// The sign

static Sought<WaySign> Sign() { return Scene::Find<WaySign>(); }

bool WaySign::PointAt(Object& item) {
    constexpr float kStays = 6;
    auto display = Scene::Find<MapSigns>();
    if (!display || Sign())
        return false;
    Object* sign = Layouts::Create("waysign", &display->Owner());
    sign->SetFirst();  // below open drawers
    sign->At<Image>("icon").SetPicture(item.Get<ItemSprite>()->PictureName());
    sign->Get<WaySign>()->m_item = &item;
    sign->Destroy(kStays);
    return true;
}

void WaySign::Leave(const Object& item) {
    // A sign that points at another item stays.
    if (auto sign = Sign(); sign && sign->m_item.Get() == &item)
        sign->Owner().Destroy();
}

// It would lie on what it leads to when the view has come there. The display follows the view later in a frame: its own units
// tell where that will be.
void WaySign::OnUpdate() {
    if (!m_item)
        return Owner().Destroy();
    const Rect seen = View::ShownNow();
    // World units for one unit of the display: a view 10 high on a design of 1000 gives 0.01.
    const float unit = seen.h / Canvas::designSize.y;
    // Smaller by half the sign on each side, so the whole sign fits in.
    const Rect clear = MapLockItem::ClearOf(seen).Grown(-Owner().Size().x / 2 * unit, -Owner().Size().y / 2 * unit);
    const Vec2 there = (m_item->Position() + kHeart).XY();
    const Vec2 here{std::clamp(there.x, clear.x, clear.x + clear.w), std::clamp(there.y, clear.y, clear.y + clear.h)};
    // The clamp changes nothing when the item is inside, so equality means that the view has
    // arrived.
    if (here == there)
        return Owner().Destroy();
    Owner().SetLocalPosition(Vec3((here - seen.Centre()) * (1 / unit)));
    const Vec2 way = there - here;
    // An item straight below gives 0 degrees, one to the right 90.
    Owner().Find("way")->SetLocalRotation(90 + std::atan2(way.y, way.x) * 180 / std::numbers::pi_v<float>);
}

void WaySign::ClickWay() {
    Owner().Destroy();
    if (m_item)
        ItemCreateManager::Instance()->ShowJianTou(m_item->Get<BaseItem>()->Tile()->localPos);
}
