#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/input/Touch.h"

struct EventData;

// Agnes, the sheep that thinks she is the zoo's director, on her round. The larger the zoo, the further she goes. She doesn't
// get her hooves wet, and now and then she stops for a while. A tap opens her page.
class SheepRoleMoveCtl : public Component, public Touchable {
public:
    void OnFirstFrame() override;
    void OnDestroy() override;
    void OnRelease(const Touch& touch) override;

    // Points at her for a moment.
    void ShowArrowUI();
    // Where she turns, on the lines between the cells: a short round, and three places further and further out.
    std::string start, round, out;
    std::string puddle;  // on her way

private:
    void OnZooChange(const EventData&) { Appear(); }
    void Appear();
    struct Leg {
        Vec3 from, to;
        bool leaps = false, turns = true;
    };
    std::vector<Vec2> Route() const;
    std::vector<Leg> Legs() const;
    Task Walk();
};
