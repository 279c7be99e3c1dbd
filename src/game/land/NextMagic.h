#pragma once

// Where magic can be had now, the best first: from a meal or a chest that lies there, from a friend whose meal is done or can be
// cooked, from orbs, which are merged first where three are alike, from what has given all its presents and can be traded for an orb, and
// from a tree or a rock: what is full comes first, then what is begun, and then what gives most for its stamina. On a full land only an
// orb and a trade need no room, and then players are told that it is missing. Without any of these the way leads to the orders.
//
// Where somebody waits for an orb, its kind isn't merged, and the last one stays.
struct NextMagic {
    // A chest is worth the way when it holds at least a tenth of what is missing.
    static void Lead(int missing = 0);
    // To orbs alone, merged first. False where none lies there.
    static bool LeadToOrbs();
    static bool LeadToLargestOrb();
    static bool AnyOrbsMerge();
};
