#pragma once

#include <string>
#include <vector>

#include "game/core/ItemReawrdInfo.h"

class Object;

// Fills a dialog's "view" of the template "grandprize": the first thing that was won comes down larger than anyone, the others stand
// on the steps before it. A frame has the player's own face in it.
void ShowGrandPrize(Object& view, const std::vector<ItemReawrdInfo>& won);
// One thing at the prize's place. What is mostly won here has a large picture of its own, "grand/" and the name of its icon.
void ShowOnGrandStage(Object& view, const std::string& icon);
// Its lights come on once more, one after another within those seconds: for a show that goes step by step. Where there are
// more lamps than lights, the last ones stay dark.
void LightGrandStage(Object& view, int lights, float seconds, int lamps = 0);
