#pragma once

#include <string>

class Object;

// Where an island has more of a thing.
namespace IslandSources {
// Where it is built; else one of three that merge towards it, the finest first, or a tree on which some is ready; else what somebody
// waits for as it is, and would merge, too; else what gives it, or may; else the sign over the clouds under which there is more; else a
// piece that lies there already. None when it is nowhere.
Object* Of(const std::string& itemId);
// What can be done for it right now: nothing that is only to be waited for, nor that somebody waits for. Clouds lead to what opens
// them. None when one has to do something else meanwhile.
Object* Next(const std::string& itemId);
// What brings stars right now, whatever it is for: first who gets all that they wish for, at last a tree at which somebody is at work
Object* OfStars();
// Whether more of it can come, also from under the clouds
bool Exist(const std::string& itemId);
// The view goes there, an arrow points at it, and nothing covers it before the player has seen it. False when there is none.
bool Show(Object* thing);
// To where there is more
inline void LeadTo(const std::string& itemId) { Show(Of(itemId)); }
}
