#include "game/land/Scenery.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/world/Grid.h"
#include "game/core/EventManager.h"
#include "game/land/GridManager.h"

COMPONENT(Scenery, Component);
SETTINGS(Scenery, cell, land, onClouds, round, flat);

constexpr float kFeet = 0.14f;  // above the cell's lower corner

void Scenery::Hear(bool on) {
    EventManager::Hear(on, this, {
        {EventType::OPENYUNEVENT, &Scenery::OnLandOpen},
        {EventType::OPENWAITTILEEVENT, &Scenery::OnCloudsThin},
    });
}

void Scenery::OnFirstFrame() {
    if (flat)
        return Owner().SetPosition(Grid::ToWorld(Cell::Of(cell)));
    Owner().SetPosition(Grid::ToWorld(Cell::Of(cell)) + Vec3(0, kFeet));
    if (onClouds)
        MoveLocalY(&Owner(), 0.1f, Random::Range(1.6f, 3.f)).Relative().Sway();
    if (Object* turning = Owner().Find("turning"))
        RotateTo(turning, -360, float(round)).SetEase(Ease::Linear).SetLoops(-1);
    Sort();
}

void Scenery::OnCloudsThin(const EventData& event) {
    auto* type = event.data.If<int>();
    if (onClouds && type && *type == land)
        FadeTo(&Owner(), 0, 0.8f).OnEnd([self = Ref<Object>(&Owner())] { self->Destroy(); });
}

void Scenery::Sort() {
    if (flat)
        return;
    bool aboveClouds = land > 0 && !GridManager::IsOpen(land);
    if (onClouds && !aboveClouds)
        return Owner().Destroy();
    Cell place = Cell::Of(cell);
    int order = -(place.x + place.y) + (aboveClouds ? GridManager::aboveClouds : 0);
    Owner().Get<Sprite>()->SetOrder(order);
    for (Object* part : Owner().Children())
        if (auto* look = part->Get<Visual>())  // smoke, sails, flags
            look->SetOrder(order + 1);
    if (aboveClouds && !onClouds && !m_clouds)
        m_clouds = WrapFeet(Owner());
    else if (!aboveClouds && m_clouds)
        m_clouds->Destroy();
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
