#pragma once

#include <functional>
#include <utility>

#include "engine/core/Object.h"
#include "engine/widgets/Veil.h"
#include "game/core/Hook.h"

// Darkens the screen but for a hole over one widget, which alone takes touches, and can point at one with an arrow. The
// guides of dialogs and events build on it; a plain one points at the buttons of the main display.
//
// It never holds the game fast. When its widget has been folded away, covered or off the screen for a second, it lets go, and
// points again as soon as that can be touched. Whoever finds no way on may tap the dark after some seconds, and what leads out
// of the screen on which it lies can always be touched. A thing on the map stands out before all others there, and every touch in
// its hole is its own.
class GuideBase : public Veil {
public:
    enum MaskType { Circle, Rectangle, Rounded };
    static constexpr int kAbove = 1, kBelow = -1;

    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;
    virtual void Guid(Object* target, int maskType = Circle);
    // Above the item and pointing down, or below it and pointing up.
    virtual void ShowArrowUI(Object* item, int direction, int doffy = 20);
    bool TakesPoint(Vec3 world) const override;
    // It goes with what it points at.
    void OnUpdate() override;
    // It has been followed: the light comes back softly.
    void Leave();
    // Nothing of it is there for now.
    bool HasLetGo() const { return m_letGo; }
    bool PointsAt(const Object& thing) const;
    static bool AnyPointsAt(const Object& thing);
    // Before all others, as long as it is meant
    static inline Hook<void(Object& thing, bool stands)> thingStandsOut;
    static constexpr int beforeThings = 1000;  // its order there, below panels

    bool israycast = false;  // nothing is let through, not even in the hole
    // What comes of it when the player has had enough; without it their tap presses the button.
    std::function<void()> givenUp;

protected:
    // The player has had enough of it.
    virtual void LeadOn();
    bool HadEnough() const;  // so much time that it could be read
    void Fade(bool seen);    // touches feel no difference
    void CreateCircleMask(Vec2 pos, float rad);
    void CreateRectangleMask(Vec2 pos, Vec2 widthAndHeight);
    void CreateCircleRectangleMask(Vec2 pos, Vec2 widthAndHeight, float raid);

private:
    void TapDark() override;
    void Hold(bool holds);
    void StandOut(bool stands) const;
    bool CanBeTouched() const;
    bool LeadsOut(Vec3 world) const;
    void Frame();  // a button may still be growing or on its way when it is shown

    Ref<Object> m_target;
    int m_maskType = Circle;
    std::pair<Vec2, Vec2> m_framed;  // its lower left and upper right
    bool m_guides = false, m_letGo = false;
    double m_begun = 0, m_reached = 0;  // when its widget could be touched last
    Ref<Object> m_arrowUI = Child("arrowui");
    // What the arrow points at
    struct {
        Ref<Object> item;
        int direction, away;
    } m_pointed{};
};
