#pragma once

#include "game/board/BaseMoveCtl.h"

// The zoo's rules for carrying. Houses stay where they are. As long as the first lesson runs, things can only be merged.
class ZooItemMoveCtl : public BaseMoveCtl {
protected:
    bool MayDrag() const override;
    bool MayDrop() const override;
    void ComposeNewInfo(const Merge& merge) override;
};
