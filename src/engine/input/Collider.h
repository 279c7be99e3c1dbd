#pragma once

#include <functional>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Math.h"

// The part of a map object that can be touched: boxes and polygons in the object's own units.
class Collider : public Component {
public:
    void OnShow() override;
    void OnHide() override;

    void SetBox(Rect box);
    void SetPolygons(std::vector<std::vector<Vec2>> polygons);
    // What lies over others for long can be touched only where nothing can that it gives way to.
    void GiveWayTo(std::function<bool(const Object&)> others) { m_givesWayTo = std::move(others); }
    bool Holds(Vec3 world) const;
    static bool Inside(const std::vector<Vec2>& polygon, Vec2 point);

    // The one whose picture is drawn topmost at a point, or none.
    static Collider* Topmost(Vec3 world);
    // A lesson means this place of a thing alone: a touch there is the thing's, whatever lies before it on the map.
    static void Mean(Object* place);
    static Collider* MeantAt(Vec3 world);
    static std::vector<Collider*> AllAt(Vec3 world);

private:
    std::vector<std::vector<Vec2>> m_polygons;
    std::function<bool(const Object&)> m_givesWayTo;
};
