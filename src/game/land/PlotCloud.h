#pragma once

#include "engine/core/Component.h"
#include "engine/world/Grid.h"

// The cloud over a cell that opens alone. It stands among the things, as a tree does: what lies before it is the player's.
class PlotCloud : public Component {
protected:
    void StandOn(Cell cell);
    // What it asks for hangs above it, or where else it hides nothing of what has been lifted.
    void Hang(Object& price) const;
    // The cell is the player's at once; what drifts away is only a picture.
    void DriftAway();

private:
    float Hides(Rect price) const;

    Cell m_cell;
};
