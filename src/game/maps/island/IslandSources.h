#pragma once

#include <string>

class Object;

// Where an island has more of a thing.
namespace IslandSources {
// One of three that merge towards it, the finest first; else a tree on which some is ready; else what gives it; else a piece that
// lies there already, or one that is still locked. None when it is nowhere.
Object* Of(const std::string& itemId);
// The view goes there, and an arrow points at it. False when there is none.
bool Show(Object* thing);
// Whether more of it can come, also from under the clouds
bool Exist(const std::string& itemId);
// To where there is more. What nobody has found yet, or what gives it, lies somewhere under the clouds.
void LeadTo(const std::string& itemId);
}
