#pragma once

class BaseItem;

// Takes up an item that is worth coins, gems or energy, or asks first when the player may want to keep it for a merge. An
// answer to a tap, on every map where such items lie.
bool PickUp(BaseItem& item);
