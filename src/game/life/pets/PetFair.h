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

// Tickets for tokens, fruit, stamina and whole pets. All that is drawn is the player's, and saved, before anybody sees it.
class PetFair {
public:
    // What one draw costs, or ten
    static int Cost(int draws) { return draws == 10 ? 8 : 1; }
    // Nothing when there are too few tickets.
    static std::vector<PetPrize> Draw(int draws);

    static constexpr int kTokensOfPet = 20;  // instead of a pet that has moved in already

private:
    static int GetFixdPet(int times);
    static PetPrize DrawOne(int times);
    static void Give(PetPrize& prize);
};
