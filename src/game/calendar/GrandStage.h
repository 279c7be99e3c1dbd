#pragma once

#include <vector>

#include "game/core/ItemReawrdInfo.h"

class Object;

// Fills a dialog's "view" of the template "grandprize": the first thing that was won comes down larger than anyone, the others stand
// on the steps before it. A frame has the player's own face in it.
void ShowGrandPrize(Object& view, const std::vector<ItemReawrdInfo>& won);
// Its lights come on once more, one after another within those seconds: for a show that goes step by step.
void LightGrandStage(Object& view, int lights, float seconds);
