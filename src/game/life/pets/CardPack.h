#pragma once

#include <vector>

#include "engine/data/Record.h"

// What is in a pack of pet cards: one card with as many stars as the pack's grade, and some by chance.
struct CardPack {
    int packid = 0;
    int weight1 = 0, weight2 = 0, weight3 = 0, weight4 = 0, weight5 = 0;  // of a card by chance, by its stars
    RECORD(CardPack, packid, weight1, weight2, weight3, weight4, weight5);

    static const CardPack& Of(int pack);
    int Grade() const;
    int ByChance() const;  // how many
    std::vector<int> Weights() const { return {weight1, weight2, weight3, weight4, weight5}; }
};
