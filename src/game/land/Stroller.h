#pragma once

#include <string>

#include "engine/anim/Tween.h"
#include "engine/core/Component.h"
#include "engine/core/Task.h"

struct EventData;

// Somebody who lives on the land and strolls to and fro on a way of their own, with a rest wherever it turns. They come
// when their land opens, and say hello to whoever taps them where nothing else takes the touch. They step aside for what is carried, and
// while a lesson runs they are out of its way.
class Stroller : public Component {
public:
    void OnFirstFrame() override;
    void OnUpdate() override;
    void OnDestroy() override;

    std::string figure, way;  // the way as that of a road: "0,0 2.5,-1"
    float height = 56;
    int land = 0;

private:
    void OnLandOpen(const EventData&) { Appear(); }
    void Appear();
    Task Stroll();
    void Greet();
    Task StepAside(Vec3 held);

    Tween m_walk;
    bool m_waits = false;  // while they greet, or have stepped aside
};
