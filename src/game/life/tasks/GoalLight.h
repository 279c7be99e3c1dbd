#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Object.h"

// The goal of the wish that the player sees glows on the map: the thing to which "Go" leads, and where it is to be
// merged, as many of its kind as are worth it.
class GoalLight : public Component {
public:
    void OnShow() override;
    void ShowGoalOf(int taskId);

private:
    void Refresh();
    void TakeArrowAlong(Object* goal);

    int m_taskId = 0;
    bool m_changed = false;
    std::vector<Ref<Object>> m_lights;  // each goes with its thing
    Ref<Object> m_tree, m_lent;         // from which the lesson's arrow was taken, and the one that stands elsewhere for it
};
