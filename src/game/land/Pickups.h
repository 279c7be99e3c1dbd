#pragma once

#include <string>

class BaseItem;
class Object;

// Takes up an item that is worth coins, gems or energy, or asks first when the player may want to keep it for a merge. An
// answer to a tap, on every map where such items lie.
bool PickUp(BaseItem& item);

// How much of a currency lies free on the player's own land, and a tap takes it up: of stamina, what can be drunk there. Where somebody
// waits for such a thing, one is left for them. None while the player is on another map.
int LiesFree(const std::string& currency);
// On average, of what drops
float WorthOfDrops(int dropId, const std::string& currency);
// The chest there that holds most of it, as far as one can know, if that is at least so much; otherwise none.
Object* ChestWith(const std::string& currency, float least);
// "278 gems lie on the map. Tap them!", for whoever would pay for so many. Nothing where less than that lies there
std::string TellWhatLies(const std::string& currency, int missing);
