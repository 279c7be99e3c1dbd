#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/input/Touch.h"
#include "game/player/gallery/FindFaultRows.h"

// What a picture tells the screen above it.
struct AreaTapped {  // "ClickHotAreaItem"
    int index = 0;
    Vec3 at;
};
struct Pinched {  // "AdjustZoom"
    float apart = 0;  // how much further the fingers are apart, in units
    Vec3 middle;
    bool goesOn = false;  // by the same two fingers as before
};

// A picture in which there is something to find. It lies in a frame, its parent, and never leaves it; fingers move it,
// spread it and tap on it, and none of these takes itself for another. Its children "hotArea/0" and so on are the places.
class RootItem : public Component, public Touchable {
public:
    void SetAreas(const std::vector<PicturePoint>& places, const std::vector<PicturePoint>& sizes,
                  const std::vector<HotAreaPointInfo>& outlines);
    Object* Area(int index) const { return m_areas->ChildAt(index); }
    // What was found gives way where it lies over something else.
    void SetFound(int index, bool found) { m_found[size_t(index)] = found; }

    bool TakesDrags() const override { return true; }
    void OnHold(const Touch& touch) override;
    void OnClick(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnWheel(const Touch& touch, float steps) override;

    // The nearest place at which no edge of it lies inside its frame, also for a scale that it is to get.
    Vec2 Within(Vec2 place, float scale) const;
    Vec2 Within(Vec2 place) const { return Within(place, Owner().LocalScale().x); }
    void LimitPosition() { Owner().SetLocalPosition(Within(Owner().LocalPosition().XY())); }
    void MoveToTraget(Vec2 place, std::function<void()> then);
    // Where it has to lie for a place in the world to come to the frame's middle.
    Vec2 PlaceFor(Vec3 world) const;

    bool isDone = false;  // all is found: nothing is wrong any more

protected:
    virtual void ClickAreaEvent(int index, Vec3 at);
    virtual void OnDragEvent(Vec2 place);

private:
    int AreaAt(Vec3 world) const;
    void ShowErrorItem(Vec3 at);

    std::vector<std::vector<Vec2>> m_outlines;
    std::vector<bool> m_found;
    Ref<Object> m_areas = Child("hotArea");
    double m_restsUntil = 0;  // after a wrong tap
};
