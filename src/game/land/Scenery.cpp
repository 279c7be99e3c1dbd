#include "game/land/Scenery.h"

#include <algorithm>
#include <set>
#include <utility>

#include "engine/anim/Tween.h"
#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "engine/input/Touch.h"
#include "engine/world/Grid.h"
#include "game/board/BaseItem.h"
#include "game/board/GameMapInfoManager.h"
#include "game/core/EventManager.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/GridManager.h"
#include "game/land/ItemCreateManager.h"

COMPONENT(Scenery, Component);
SETTINGS(Scenery, cell, land, onClouds, round, flat, landmark);

constexpr float kFeet = 0.14f;  // above the cell's lower corner

void Scenery::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::OPENYUNEVENT, &Scenery::OnLandOpen},
        {EventType::OPENWAITTILEEVENT, &Scenery::OnCloudsThin},
    });
}

void Scenery::OnFirstFrame() {
    if (onClouds && !IsUnderClouds())
        return Owner().Destroy();
    if (flat)
        return Owner().SetPosition(Grid::ToWorld(Cell::Of(cell)));
    Owner().SetPosition(Grid::ToWorld(Cell::Of(cell)) + Vec3(0, kFeet));
    if (onClouds)
        MoveLocalY(&Owner(), 0.1f, Random::Range(1.6f, 3.f)).Relative().Sway();
    if (auto turning = Owner().Find("turning"))
        RotateTo(turning, -360, float(round)).SetEase(Ease::Linear).SetLoops(-1);
    Sort();
    FindHidden();
    if (!m_hidden.empty())
        Hooks::eachSecond.Add(this, [this] { LetThrough(); });
}

// What stands there has its middle behind the picture.
void Scenery::FindHidden() {
    constexpr float kTall = 2.05f;
    Vec2 size = Owner().Size();
    landmark = landmark || size.y > kTall;
    Rect covered{-size.x * 0.36f, size.y * 0.2f, size.x * 0.72f, size.y * 0.65f};
    Cell own = Cell::Of(cell);
    const int far = int(2 * size.y / Grid::height);
    for (int x = 0; x <= far; ++x)
        for (int y = 0; y <= far; ++y)
            if (Cell behind = own + Cell{x, y}; x + y > 0 && covered.Holds((Grid::Stand(behind) - Owner().Position()).XY()))
                m_hidden.push_back(behind.Key());
}

bool Scenery::Hides(const std::string& cell) {
    return std::ranges::any_of(Scene::FindAll<Scenery>(), [&](const Scenery* scenery) { return Holds(scenery->m_hidden, cell); });
}

// What the player can use there, or none
static Rec<ItemInfo> ThingAt(const std::string& cell) {
    auto tile = GlobalManager::mainMapCtl().GetMapTileInfoByLocal(cell);
    return tile && !tile->limit && !tile->Empty() ? ItemRows::GetItemInfoById(tile->itemId) : nullptr;
}

static bool HasSomethingToMerge(const std::string& cell) {
    Rec<ItemInfo> info = ThingAt(cell);
    return info && !info->composeId.empty() && !info->IsObstacle();
}

// A meal, a chest, or what somebody has ready; but no coins and crops, which lie everywhere
static bool HasGift(const std::string& cell) {
    static const std::set<int> kEveryday{ItemInfo::Pickup, ItemInfo::Crop, ItemInfo::FarmGood};
    Rec<ItemInfo> info = ThingAt(cell);
    if (!info || kEveryday.contains(info->kindType))
        return false;
    const Object* item = ItemCreateManager::Instance()->GetItemByLocal(cell);
    return info->kindType == ItemInfo::Chest || (item && item->Get<BaseItem>()->TapHint() == Texts::tapToCollect);
}

static bool IsAnything(const Object&) { return true; }

// Landmarks are no obstacle: players know what lies about them, but not what has just come.
void Scenery::LetThrough() {
    constexpr float kClear = 0.45f;
    const float high = Owner().Size().y;
    if (!View::ShownNow().Grown(high, high).Holds(Owner().Position().XY()))
        return;
    bool through = std::ranges::any_of(m_hidden, landmark ? HasGift : HasSomethingToMerge);
    if (std::exchange(m_seenThrough, through) == through)
        return;
    if (auto collider = PartOf<Collider>(&Owner()))
        collider->GiveWayTo(through ? IsAnything : nullptr);
    for (Sprite* part : Owner().AllDown<Sprite>())
        TintTo(part, part->Tint().WithAlpha(through ? kClear : 1), 0.4f);
}

void Scenery::FadeAway(const Ref<Object>& thing, float seconds) {
    thing->Add<Intangible>();
    FadeTo(thing, 0, seconds).OnEnd([thing] { thing->Destroy(); });
}

void Scenery::OnCloudsThin(const EventData& event) {
    auto* type = event.data.If<int>();
    if (onClouds && type && *type == land)
        FadeAway(&Owner());
}

bool Scenery::IsUnderClouds() const { return land > 0 && !GridManager::IsOpen(land); }

void Scenery::Sort() {
    if (flat)
        return;
    const bool aboveClouds = IsUnderClouds();
    if (onClouds && !aboveClouds)
        return FadeAway(&Owner());
    Cell place = Cell::Of(cell);
    int order = -(place.x + place.y) + (aboveClouds ? GridManager::aboveClouds : 0);
    Owner().Get<Sprite>()->SetOrder(order);
    for (Object* part : Owner().Children())
        if (auto look = part->Get<Visual>())  // smoke, sails, flags
            look->SetOrder(order + 1);
    if (aboveClouds && !onClouds && !m_clouds)
        m_clouds = WrapFeet(Owner());
    else if (!aboveClouds && m_clouds)
        FadeAway(std::exchange(m_clouds, nullptr));
}

Object* Scenery::WrapFeet(Object& tall) {
    constexpr int kClouds = 3;
    Object* clouds = Object::Create("clouds", &tall);
    for (int i = 0; i < kClouds; ++i) {
        Object* cloud = Object::Create("cloud", clouds);
        auto& picture = cloud->Add<Sprite>();
        picture.SetPicture("world/fog_cloud" + ToText(i));
        picture.SetOrder(GridManager::aboveClouds + 50);
        float width = tall.Size().x;
        cloud->SetLocalPosition({width * (float(i) / (kClouds - 1) - 0.5f), i == 1 ? -0.25f : -0.05f});
    }
    return clouds;
}
