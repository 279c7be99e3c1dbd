#pragma once

class BaseMoveCtl;

// A component of a button or panel that can say this too has things of the board dropped onto it, as animals are put into a
// bag. It answers for all that lies on its widget.
class DropTarget {
public:
    virtual ~DropTarget() = default;

    virtual bool TakesIn(const BaseMoveCtl& item) const = 0;
    // The item is its own now: it is kept elsewhere and leaves the board, in one go.
    virtual void TakeIn(BaseMoveCtl& item) = 0;
    // That one is on its way home.
    virtual void Refused(const BaseMoveCtl&) {}
    // A finger holds an item over it, or, with none, no longer.
    virtual void HeldOver(const BaseMoveCtl*) {}
};
