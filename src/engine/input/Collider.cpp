/*
 * Finds which touchable thing lies under a point of the world. Colliders are in a list while they
 * are shown; Topmost collects those whose polygons hold the point and picks one by drawing order.
 * A place set with Mean goes before all of this.
 */
#include "engine/input/Collider.h"

#include "engine/core/Object.h"
#include "engine/draw/DrawOrder.h"
#include "engine/draw/Visual.h"
#include "engine/input/Touch.h"

COMPONENT(Collider, Component);

static std::vector<Collider*> s_colliders;

void Collider::OnShow() { s_colliders.push_back(this); }

// The list holds bare pointers, so a collider must leave it before it is destroyed, and must be in
// it when this is called.
void Collider::OnHide() { s_colliders.erase(std::ranges::find(s_colliders, this)); }

void Collider::SetBox(Rect box) {
    float right = box.x + box.w, top = box.y + box.h;
    m_polygons = {{{box.x, box.y}, {box.x, top}, {right, top}, {right, box.y}}};
}

void Collider::SetPolygons(std::vector<std::vector<Vec2>> polygons) { m_polygons = std::move(polygons); }

// Counts how often a ray to the right crosses the rim.
bool Collider::Inside(const std::vector<Vec2>& polygon, Vec2 p) {
    bool inside = false;
    for (size_t i = 0, j = polygon.size() - 1; i < polygon.size(); j = i++) {
        Vec2 a = polygon[i], b = polygon[j];
        // An edge counts only if its ends lie on different sides of the point's height, so a level
        // edge never leads to a division by zero. For (1, 1) in a square from 0 to 2, only the
        // right edge is crossed, at x = 2: an odd count, so inside.
        if ((a.y > p.y) != (b.y > p.y) && p.x < (b.x - a.x) * (p.y - a.y) / (b.y - a.y) + a.x)
            inside = !inside;
    }
    return inside;
}

bool Collider::Holds(Vec3 world) const {
    Vec2 scale = Owner().WorldScale();
    // A scale of zero can't be undone, so there is no local point to test.
    if (scale.x == 0 || scale.y == 0)
        return false;
    Vec2 local = Owner().ToLocal(world);
    return std::any_of(m_polygons.begin(), m_polygons.end(), [&](const auto& polygon) { return Inside(polygon, local); });
}

std::vector<Collider*> Collider::AllAt(Vec3 world) {
    std::vector<Collider*> hit;
    for (Collider* collider : s_colliders)
        if (collider->Holds(world))
            hit.push_back(collider);
    return hit;
}

static Ref<Object> s_meant;

void Collider::Mean(Object* place) { s_meant = place; }

Collider* Collider::MeantAt(Vec3 world) {
    return s_meant && s_meant->Shown() && s_meant->Box().Holds(s_meant->ToLocal(world)) ? s_meant->GetUp<Collider>().Get() : nullptr;
}

static bool TakesPoint(const Object& thing, Vec3 world) {
    // Each touchable component can refuse the point; a thing without any takes it.
    return std::ranges::all_of(thing.Components(), [&](const auto& component) {
        auto* touchable = dynamic_cast<const Touchable*>(component.get());
        return !touchable || touchable->TakesPoint(world);
    });
}

Collider* Collider::Topmost(Vec3 world) {
    if (Collider* meant = MeantAt(world))
        return meant;
    struct Found {
        Collider* collider = nullptr;
        Visual* look = nullptr;
    };
    Found stays, yields;
    for (Collider* collider : AllAt(world)) {
        if (!TakesPoint(collider->Owner(), world))
            continue;
        Found& best = collider->m_givesWayTo ? yields : stays;
        Visual* look = collider->Owner().GetDown<Visual>().Get();
        // A collider with a picture beats one without, and between two pictures the upper one
        // wins.
        if (!best.collider || (look && (!best.look || DrawOrder::Above(*look, *best.look))))
            best = {collider, look};
    }
    // The best that gives way loses only to the best of the others, and only if its own rule names
    // that one.
    const bool isPassed = !yields.collider || (stays.collider && yields.collider->m_givesWayTo(stays.collider->Owner()));
    return isPassed ? stays.collider : yields.collider;
}
