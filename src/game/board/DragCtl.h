#pragma once

#include "game/board/BaseMoveCtl.h"

// The main map's rules for carrying and merging: storybook characters come one at a time and raise the role level.
class DragCtl : public BaseMoveCtl {
public:
    void OnRelease(const Touch& touch) override;
    void ActionEnd() override;

protected:
    bool MayPress() override;
    void dragOneType() override;
};
