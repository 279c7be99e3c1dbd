#pragma once

#include <string>
#include <vector>

#include "game/core/Hook.h"

class Label;
class Object;
class OpenChests;
struct BoxInfo;
struct DropTypeInfo;
struct ItemInfo;
struct MapTileInfo;

// What a chest holds besides its own lists, as "item,weight": things for the next friend, or for the monument that the
// player works towards.
std::vector<std::string> ForThisPlayer(const BoxInfo& box);
// What has no more use comes as what it becomes on the map: parts of a farm that is whole as its animals.
std::string AsItComes(const std::string& itemId);
// What one offers from which the player chooses; those with parts of statues have some of each, the newest first.
std::vector<DropTypeInfo> OffersOf(const std::string& chestId);
bool HasStatueParts(const std::string& chestId);
// What the page of one shows this player: all that may be in it, or is offered, and is of use
std::vector<std::string> ContentsOf(const std::string& chestId);
// What one with this drop holds when it is opened, the first to come out first
std::vector<std::string> FillChest(int dropId);
// Until what it holds can be used, a chest stays closed and says why. One that opens says nothing.
std::string WhyClosed(const std::string& chestId);
// The zoo answers for all that goes there.
struct ForTheZoo {
    static inline Hook<std::string(const ItemInfo& thing)> whyClosed;
};
// One that stands on a map, and can't be opened yet
bool StaysClosed(const MapTileInfo& chest, OpenChests& open);
// Whoever sells chests says so first: among the reward cells below, those that stay closed get a padlock. Gives what they say,
// each with the pictures of those who do, or nothing when all open.
std::vector<std::string> LockClosed(const Object& goods);
// Below the words of a page that go on holding
void LockClosed(const Object& goods, Label& words, const std::string& before);
