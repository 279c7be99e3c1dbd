/*
 * Places a piece of scenery on its cell and keeps its drawing order in step with the clouds. The
 * first frame sets the position, then Sort gives the order and wraps the feet in clouds, and
 * SeeThrough takes over what lies behind. When the land opens, pieces that live on the clouds
 * fade, and a later Sort brings the others down among the items.
 */
#include "game/land/Scenery.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/input/Touch.h"
#include "engine/world/TileMap.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/EventManager.h"
#include "game/land/GridManager.h"
#include "game/land/SeeThrough.h"

COMPONENT(Scenery, Component);
SETTINGS(Scenery, cell, land, onClouds, round, flat, landmark);

constexpr float kFeet = 0.14f;  // above the cell's lower corner

void Scenery::Hear(bool on) {
    EventManager::Hear(on, this, {{EventType::OPENWAITTILEEVENT, &Scenery::OnCloudsThin}});
}

void Scenery::OnFirstFrame() {
    // A piece on the clouds has no place once its land is open, or when it belongs to none.
    if (onClouds && !IsUnderClouds())
        return Owner().Destroy();
    if (flat)
        return Owner().SetPosition(Grid::ToWorld(Cell::Of(cell)));
    Owner().SetPosition(Grid::ToWorld(Cell::Of(cell)) + Vec3(0, kFeet));
    if (onClouds)
        MoveLocalY(&Owner(), 0.1f, Random::Range(1.6f, 3.f)).Relative().Sway();
    if (auto turning = Owner().Find("turning"))
        RotateTo(turning, -360, float(round)).SetEase(Ease::Linear).SetLoops(-1);
    // Comes after the position is set, since WrapFeet works out in world places where clouds may
    // hang.
    Sort();
    constexpr float kTall = 2.05f;
    Owner().Add<SeeThrough>().Begin(Cell::Of(cell), landmark || Owner().Size().y > kTall);
}

void Scenery::FadeAway(const Ref<Object>& thing, float seconds) {
    // Comes first, and also marks the thing as fading, so that WrapFeet doesn't start a second
    // fade on it.
    thing->Add<Intangible>();
    FadeTo(thing, 0, seconds).OnEnd([thing] { thing->Destroy(); });
}

void Scenery::OnCloudsThin(const EventData& event) {
    auto* type = event.data.If<int>();
    if (onClouds && type && *type == land)
        FadeAway(&Owner());
}

// Land 0 belongs to no land and so is never under clouds.
bool Scenery::IsUnderClouds() const { return land > 0 && !GridManager::IsOpen(land); }

void Scenery::Sort() {
    if (flat)
        return;
    const bool aboveClouds = IsUnderClouds();
    if (onClouds && !aboveClouds)
        return FadeAway(&Owner());
    Cell place = Cell::Of(cell);
    // Cell 3,4 gets -7 and cell 1,2 gets -3. Over the clouds the same offset is added to both,
    // which keeps their order among themselves.
    int order = -(place.x + place.y) + (aboveClouds ? GridManager::aboveClouds : 0);
    Owner().Get<Sprite>()->SetOrder(order);
    for (Object* part : Owner().Children())
        if (auto look = part->Get<Visual>())  // smoke, sails, flags
            look->SetOrder(order + 1);
    if (!onClouds)
        WrapFeet(Owner(), aboveClouds);
}

static bool MayHang(Vec3 cloud) {
    constexpr Rect kHeart{-1.35f, -0.5f, 2.7f, 1.3f};  // what it hides, from its middle
    constexpr int kFar = 3;
    const Cell middle = Grid::At(cloud);
    for (int x = -kFar; x <= kFar; ++x)
        for (int y = -kFar; y <= kFar; ++y)
            if (const Cell cell = middle + Cell{x, y}; kHeart.Holds((Grid::Stand(cell) - cloud).XY()) &&
                                                       ItemCreateFactory::Shown()->Map().GetMapTileInfoByLocal(cell.Key()))
                return false;
    return TileMap::IsLand(middle);
}

static void HangClouds(Object& tall, Color tint) {
    constexpr int kClouds = 3;
    Object* clouds = Object::Create("clouds", &tall);
    for (int i = 0; i < kClouds; ++i) {
        // The three clouds hang at -0.5, 0 and 0.5 of the width, the middle one a little lower.
        const Vec2 place{tall.Size().x * (float(i) / (kClouds - 1) - 0.5f), i == 1 ? -0.25f : -0.05f};
        if (!MayHang(tall.ToWorld(place)))
            continue;
        Object* cloud = Object::Create("cloud", clouds);
        cloud->SetLocalPosition(place);
        auto& picture = cloud->Add<Sprite>();
        picture.SetPicture("world/fog_cloud" + ToText(i));
        picture.SetOrder(GridManager::aboveClouds + 50);
        picture.SetTint(tint);
    }
}

void Scenery::WrapFeet(Object& tall, bool rises, Color tint) {
    auto clouds = tall.Find("clouds");
    // An empty "clouds" child counts too: places refused the first time aren't tried again. Later
    // calls just take clouds away, all of them once the thing no longer rises.
    if (!clouds && rises)
        return HangClouds(tall, tint);
    if (clouds)
        for (Object* cloud : clouds->Children())
            if (!cloud->Get<Intangible>() && !(rises && MayHang(cloud->Position())))
                FadeAway(cloud);
}
