#pragma once

#include "engine/core/Object.h"
#include "engine/draw/Reduced.h"
#include "engine/input/Touch.h"

// A part of a world, so near or far that it moves a lot or hardly at all: 0 is the sky, 1 what one could touch. A
// picture that is drawn for the widest screen grows where a screen is wider still.
class WorldLayer : public Component {
public:
    void OnCreate() override { m_drawnFor = Owner().Size().x; }
    // How far the nearest layers have moved; this one follows as its depth allows.
    void Shift(Vec2 nearest);
    void Cover(float width);

    float depth = 0;

private:
    float m_drawnFor = 0;
    Vec2 m_shift;
};

// A world that fills the screen behind the controls of a dialog, in the template "world". Its layers rise into their
// places when it opens, and whoever pushes it looks around in it.
class World : public Reduced, public Touchable {
public:
    void OnShow() override;
    void OnResize() override { Cover(); }
    // So wide that everything finds its place. On a narrower screen the whole world is smaller; 0 for one that needs no more.
    float needs = 0;
    // Which part of the room that a higher screen has left lies below: 0 and all stands on the lower edge, 0.5 and it is in the middle.
    float below = 0;

    bool TakesDrags() const override { return true; }
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch&) override;

private:
    void Cover();
    void LookTo(Vec2 shift);
    void GlideTo(Vec2 shift, float seconds);

    Vec2 m_shift;
};
