#pragma once

#include "engine/core/Component.h"

// What the way to a map was too short to read. Whoever tells a story or opens something covers it, and it goes as soon as the
// player begins to play.
class LoadTip : public Component {
public:
    static void Show(const Object& display);

    void OnFirstFrame() override;
    void OnUpdate() override;

private:
    void Leave();

    bool m_leaves = false;
};
