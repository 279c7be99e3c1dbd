#pragma once

#include <string>

#include "engine/core/Component.h"
#include "game/core/rows/ItemInfo.h"

class ZoomItemCreateCtl;

// Fully grown animals move into a house of their own: the first of a family into its area, which opens as a whole. Each that grows
// up later makes the house a level better.
class ZooHouses {
public:
    // An animal was made.
    static void Made(const ItemInfo& animal);
    // Something stands on the board. It moves in as soon as it has been looked at.
    static void Appeared(const ItemInfo& info, ZoomItemCreateCtl& board);

private:
    static Task LetMoveIn(ZoomItemCreateCtl* board);
    static bool MoveIn(Object& animal, ZoomItemCreateCtl& board);
};
