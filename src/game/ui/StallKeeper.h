#pragma once

#include "engine/anim/Figure.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"

// Whoever keeps a stall: a figure that says hello, thanks for what is bought, and stands still otherwise, so that the prices are
// read at once.
class StallKeeper : public Component {
public:
    void OnFirstFrame() override;
    void ClickKeeper() { Act("hello"); }
    void Thank() { Act("thanks"); }

private:
    void Act(const char* clip) { m_figure->Play(0, clip, false); }

    Ref<Figure> m_figure = Owner().Get<Figure>();
};

// Whatever its picture leaves free below it, the icon stands on a counter at this height.
void StandOnCounter(Object& icon, float counter);
