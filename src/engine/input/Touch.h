#pragma once

#include "engine/core/Component.h"
#include "engine/core/Math.h"

class Object;

enum class Phase { Began, Moved, Still, Ended, Cancelled };

// A finger on the screen, or the mouse, which is touch 0. Screen points count from the lower left corner.
struct Touch {
    int id = 0;
    Phase phase = Phase::Began;
    Vec2 screen;
    Vec2 start;
    Vec2 moved;              // since the last frame
    Vec3 world;              // under it, or where it came down when it is lifted without having strayed
    double since = 0;        // when it began, in Clock::Time()
    Object* over = nullptr;  // the topmost widget there, or none
    bool fromWidget = false; // it began on one: what it does on its way is no matter of the map
    bool strayed = false;    // it has been further from its start than a tap slips (Fingers.h)
    bool tooMany = false;    // nobody means it as a tap of its own (SecondTap): it clicks nothing, but may still move what lies there
};

// A component that wants to be touched: a widget through its rectangle, a map object through its collider. The topmost
// object that is hit gets the touch, or the nearest above it with touchables, and all of these hear of it. Drags go to
// the nearest ancestor that takes them. The click comes before the drag's end. An object that is hidden meanwhile hears
// of a cancelled release; one that ends hears nothing more.
class Touchable {
public:
    virtual ~Touchable() = default;
    // Lets a touch through to what lies below, for instance in the hole of a guide.
    virtual bool TakesPoint(Vec3) const { return true; }
    virtual bool TakesDrags() const { return false; }
    // What it holds goes by too fast for anybody to hit what they mean.
    virtual bool Rushes() const { return false; }

    virtual void OnPress(const Touch&) {}
    virtual void OnHold(const Touch&) {}  // every frame from the press to the release
    virtual void OnRelease(const Touch&) {}
    virtual void OnClick(const Touch&) {}
    virtual void OnDragBegin(const Touch&) {}
    virtual void OnDrag(const Touch&) {}
    virtual void OnDragEnd(const Touch&) {}
    virtual void OnWheel(const Touch&, float) {}
};

// What lies in an object with this one is seen, but every touch goes through to what lies below.
class Intangible : public Component {};

// The touches of this frame, for those who ask instead of being told.
class Touches {
public:
    static int Count();
    static const Touch& At(int index);
    // Over a widget, small canvases of board items included.
    static bool OverWidget(const Touch& touch);
    // Turned over the map: over a widget it is that one's.
    static float Wheel();
};
