/*
 * Keeps a function for each figure and calls it at each lookup, so that the clip follows the state
 * of the moment.
 */
#include "game/ui/Stance.h"

#include <map>

using Stances = std::map<std::string, std::function<std::string()>>;

static Stances& Known() {
    // Made at the first call, so that static initialisers elsewhere can add to it in any order.
    static Stances stances;
    return stances;
}

bool Stance::Add(const std::string& figure, std::function<std::string()> clip) {
    // The first one stays: a second Add for the same figure changes nothing and returns false.
    return Known().emplace(figure, std::move(clip)).second;
}

std::string Stance::Of(const std::string& figure) {
    auto own = Known().find(figure);
    return own != Known().end() ? own->second() : "stand2";
}
