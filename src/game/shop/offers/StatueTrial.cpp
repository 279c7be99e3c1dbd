// The gifts of a statue without the merges that they wait for otherwise: the first is paid for, and brings all others.

#include "game/life/producers/StatueGifts.h"
#include "game/shop/offers/Trial.h"

constexpr int kTreehouse = 810;

static const bool s_trial = Trial::Add({.id = 86, .key = "statuelevelforiostest", .title = 972, .picture = "offers/pair", .cards = [] {
    std::vector<Trial::Card> cards;
    for (int step = 1; auto row = StatueGifts::GetStatueLevelGiftInfo(kTreehouse, step); ++step)
        cards.push_back({StatueGifts::RewardsOf(*row), step == 1 ? "immediately_complete_the_package4_12.99" : ""});
    return cards;
}});
