#pragma once

#include <vector>

// One thing drawn at the pet fair.
struct PetPrize {
    enum What { Goods, Tokens, Pet };
    What what = Goods;
    int id = 0;            // of the item, or of the pet
    int count = 1;
    bool movesIn = false;  // a pet that wasn't there before
};

// How likely a kind of prize is, whatever its count or its pet: a part of one.
struct PetChance {
    PetPrize prize;
    float part = 0;
};

// Tickets for tokens, fruit, stamina and whole pets. All that is drawn is the player's, and saved, before anybody sees it.
class PetFair {
public:
    // What one draw costs, or ten
    static int Cost(int draws) { return draws == 10 ? 8 : 1; }
    // Nothing when there are too few tickets.
    static std::vector<PetPrize> Draw(int draws);
    // Of the next draw
    static std::vector<PetChance> Chances();

    static constexpr int kTokensOfPet = 20;  // instead of a pet that has moved in already

private:
    static int DrawsForOwed(int times);
    static int GetFixdPet(int times);
    static PetPrize DrawOne(int times);
    static void Give(PetPrize& prize);
};
