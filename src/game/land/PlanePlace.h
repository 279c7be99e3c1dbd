#pragma once

#include <initializer_list>
#include <vector>

#include "engine/core/Math.h"
#include "game/core/Hooks.h"

class ItemCreateFactory;
class Object;
struct FeiJiInfo;

// Where a plane may stand: over open land, rather beside what lies there than in front of it, and clear of other planes, of buttons
// and of whoever tells something.
class PlanePlace {
public:
    // As near as that allows. Whoever looks there keeps it in sight.
    static Vec3 Near(ItemCreateFactory& board, Vec3 wanted, const FeiJiInfo& cargo);
    // So many things that merge lie behind one that stands there.
    static int HidesThings(ItemCreateFactory& board, Vec3 plane);
    // The same with buttons, with whoever tells something, and with what an arrow shows
    static int Hides(ItemCreateFactory& board, Vec3 plane);
    // Its arrow shows it to the player.
    static void Uncover(const Object& thing);

    // Whoever has something to say on the map tells where they and their bubbles are.
    static inline Hook<void(std::vector<Vec3>& places)> tellers;
    // Such a place, and those of their bubbles that are shown
    static void TellOf(const Object& somebody, std::initializer_list<const char*> bubbles, std::vector<Vec3>& places);
};
