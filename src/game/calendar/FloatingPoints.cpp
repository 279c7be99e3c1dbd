/*
 * Floats tappable points over the map at a saved place and ties each to the record it stands for.
 * The subclass keeps those records: a push ends in PutDown, which reports the new place through
 * Moved, and a tap ends in Clicked, which asks Remove before it counts.
 */
#include "game/calendar/FloatingPoints.h"

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/input/Collider.h"
#include "engine/sound/Sounds.h"
#include "game/board/SignTap.h"
#include "game/calendar/EventItems.h"

COMPONENT(FloatingPoints, Floating, Clicked);

constexpr float kDepth = -2;

// The third number just completes the format: Float reads the first two and sets kDepth itself.
std::string FloatingPoints::Written(Vec3 place) { return ToText(place.x) + "," + ToText(place.y) + "," + ToText(kDepth); }

Object* FloatingPoints::Float(const std::string& layout, const std::string& name, const std::string& place,
                              const std::shared_ptr<const void>& record) {
    auto parent = Scene::Find("ParachuteParent");
    auto at = Split(place, ',');
    if (!parent || at.size() < 2)
        return nullptr;
    // Records are compared by pointer, so an equal copy of one that floats already would float as
    // well.
    for (const FloatingPoints* other : parent->AllDown<FloatingPoints>())
        if (other->m_record == record)
            return nullptr;
    Object* points = Layouts::Create(layout, parent);
    points->SetName(name);
    points->SetPosition({float(ToDouble(at[0])), float(ToDouble(at[1])), kDepth});
    points->Get<FloatingPoints>()->m_record = record;
    points->Add<Collider>().SetBox({-46, -46, 92, 92});
    return points;
}

void FloatingPoints::LeadTo() {
    constexpr float kSeconds = 3, kAbove = 84, kSway = 14;
    EventItems::LeadTo(Owner().Position());
    if (auto old = Owner().Find("jianTou"))
        old->Destroy();
    Object* arrow = Layouts::Create("jianTou", &Owner());
    arrow->SetLocalScale(1);  // this canvas has the map's units already
    arrow->SetLocalPosition({0, kAbove});
    arrow->GetDown<SignTap>()->click = "Clicked";
    MoveLocalY(arrow, kAbove - kSway, 0.5f).Sway();
    arrow->Destroy(kSeconds);
}

void FloatingPoints::PutDown() { Moved(Written(Owner().Position())); }

void FloatingPoints::Clicked() {
    Sounds::Play("firefly_fall");
    // The object goes even when Remove answers false, so points without a record don't stay on the
    // map.
    if (Remove())
        Count();
    Owner().Destroy();
}
