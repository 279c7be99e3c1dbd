#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Task.h"

struct EventData;

// Somebody who lives on the land and strolls to and fro on a way of their own, with a rest wherever it turns. They come
// when their land opens, and leave all touches to what lies below them.
class Stroller : public Component {
public:
    void OnFirstFrame() override;
    void OnDestroy() override;

    std::string figure, way;  // the way as that of a road: "0,0 2.5,-1"
    float height = 56;
    int land = 0;

private:
    void OnLandOpen(const EventData&) { Appear(); }
    void Appear();
    Task Stroll();
};
