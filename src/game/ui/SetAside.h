#pragma once

#include "engine/anim/Tween.h"
#include "engine/core/Component.h"

// A part of the screen fades away for others. When the last one who wants that has ended it, it comes back as it was before the
// first, also when it was still on its way there.
class SetAside : public Component {
public:
    static void Begin(Object& part);
    static void End(Object& part);

private:
    void Fade(float alpha);

    int m_count = 0;
    float m_alpha = 1;  // as it was
    Tween m_fade;
};
