#pragma once

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/input/Touch.h"

// Something that floats above a map. A finger can push it aside, a tap opens it. What it drifts over in a lesson is the
// lesson's: it takes no touch there, unless it is what the lesson shows. Nor does it before something at which an arrow points.
class Floating : public Component, public Touchable {
public:
    void OnHide() override;
    bool TakesPoint(Vec3 world) const override;
    void OnPress(const Touch& touch) override;
    void OnHold(const Touch& touch) override;
    void OnRelease(const Touch& touch) override;

protected:
    virtual void Clicked() = 0;
    // The finger rests on it. Whoever shows something then takes no tap.
    virtual bool Rested() { return false; }
    virtual void Left() {}     // by a finger that has rested on it
    virtual void LetGo() {}    // it moves on, or is lifted
    virtual void PutDown() {}  // somewhere else
    // What stands still over a thing makes room for it when it is tapped; all others leave the tap to what an arrow shows.
    virtual bool LeavesArrowsThing() const { return true; }

    bool m_held = false;
    float m_tremble = 5.2f;  // canvas units before it comes along

private:
    Vec2 m_lastPos;
    Vec3 m_grip;  // where the finger holds it
    bool m_isMove = false;
    bool m_rested = false;
    TaskRef m_longPress;
};
