#pragma once

#include <functional>

#include "engine/core/Component.h"
#include "game/core/rows/FarmInfo.h"
#include "game/life/producers/Job.h"

// Over a field or an animal: what it gives next and when, how often it still will, and a way to have it at once.
class GrowthPanel : public Component {
public:
    // Goes when it is there already.
    static void Toggle(Object* item, const FarmInfo& row, int taken, const Job& growing, std::function<void()> finish);
    void ClickCompletNow();

private:
    Task Watch(Job growing, int fullTime);

    std::function<void()> m_finish;
};
