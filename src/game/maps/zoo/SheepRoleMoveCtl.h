#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Task.h"
#include "engine/input/Touch.h"

struct EventData;

// Agnes, the sheep that thinks she is the zoo's director, on her round. The larger the zoo, the further she goes, and now and
// then she stops to think. A tap opens her page.
class SheepRoleMoveCtl : public Component, public Touchable {
public:
    void OnFirstFrame() override;
    void OnDestroy() override;
    void OnRelease(const Touch& touch) override;

    // Points at her for a moment.
    void ShowArrowUI();
    // Where she turns, on the lines between the cells: a short round, and three places further and further out.
    std::string start, round, out;

private:
    void OnZooChange(const EventData&) { Appear(); }
    void Appear();
    std::vector<Vec2> Route() const;
    Task Walk();
};
