#pragma once

#include "engine/draw/SoftWorld.h"
#include "engine/draw/Visual.h"

// The land that one is on comes a little nearer and goes out of focus, behind a moment that fills the screen. Its object covers
// the view.
class Backdrop : public Visual {
public:
    void OnShow() override;
    void OnHide() override;

    float nearer = 1.25f;
    float seconds = 0.25f;

protected:
    void Paint(Painter& painter) override;

private:
    SoftWorld m_world;
};
