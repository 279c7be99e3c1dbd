#pragma once

#include "engine/draw/Visual.h"

// Water that flies in a high arc from its place to where it is needed, with drops around it; or the rainbow that the moon
// makes of it, below the same arc.
class WaterJet : public Visual {
public:
    void OnUpdate() override;
    void Aim(Vec2 target);

    bool rainbow = false;

protected:
    void Paint(Painter& painter) override;

private:
    Vec2 At(float part) const;
    Vec2 Across(float part) const;
    // A band beside the arc that is as wide as told at both its ends
    void Band(Painter& painter, float beside, float begin, float end, Color color) const;
    void Rainbow(Painter& painter) const;
    void Drops(Painter& painter) const;
    void Splash(Painter& painter) const;

    Vec2 m_target, m_top;
    float m_time = 0;
};
