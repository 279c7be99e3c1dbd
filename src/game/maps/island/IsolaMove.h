#pragma once

#include "game/board/BaseMoveCtl.h"

// An island's rules for carrying: what belongs to the place stays where it is.
class IsolaMove : public BaseMoveCtl {
protected:
    bool MayDrag() const override;
    bool StandsFirm(const ItemInfo& info) const override;
    void Pushed(const ItemInfo& occupant) override;
    void DragEventFun() override;
    void OnRelease(const Touch& touch) override;
};
