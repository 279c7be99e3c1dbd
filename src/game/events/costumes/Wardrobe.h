#pragma once

#include <string>

// What the friends wear. Costumes are won in several places; the player dresses the friends in them here.
class Wardrobe {
public:
    static constexpr int popup = 2001;  // shows one that was won, unless its friend wears it by then
    static constexpr int kCostumes = 2810000;  // as rewards, costumes have these numbers and one of their own each

    // The player has won one: it is theirs, and shown as soon as nothing else is on the screen.
    static void Add(int dressId);
    static void PutOn(int dressId);
    // The friend who wears it, as a figure, as an avatar and by number; the number of its name.
    static std::string FigureOf(int dressId);
    static std::string HeadOf(int dressId);
    static int NameOf(int dressId);
    static int WearerOf(int dressId);
};
