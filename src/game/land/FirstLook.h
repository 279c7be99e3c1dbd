#pragma once

#include <functional>

#include "engine/core/Component.h"

// Something that stays on the land only for a while has come, and its time begins when the player has seen it: when it has been in
// view for some seconds with nothing before it. Who looks elsewhere is told the way by a sign at the edge of the view.
class FirstLook : public Component {
public:
    // "then" comes once, with the look.
    static void Await(Object* item, std::function<void()> then);
    // Whoever works there has seen it.
    static void Had(const Object& item);

    void OnFirstFrame() override;

private:
    void Look();
    void End();

    std::function<void()> m_then;
    int m_seen = 0, m_missed = 0;  // seconds
};
