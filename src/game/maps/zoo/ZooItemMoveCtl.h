#pragma once

#include "game/board/BaseMoveCtl.h"

// The zoo's rules for carrying. Houses stay where they are. As long as the first lesson runs, things can only be merged.
class ZooItemMoveCtl : public BaseMoveCtl {
public:
    void OnPress(const Touch& touch) override;

    // A finger has come down on one.
    static inline Hook<void(const ItemInfo& info)> pressed;

protected:
    bool MayDrag() const override;
    bool MayDrop() const override;
    void ComposeNewInfo(const Merge& merge) override;
};
