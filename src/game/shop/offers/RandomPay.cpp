// Trials that sell the gem packs of all days side by side, or a single one of them.

#include "game/shop/goods/DayPack.h"
#include "game/shop/offers/Trial.h"

constexpr int kTitle = 98202, kLength = 345600;

static std::vector<Trial::Card> CardsOf(int only) {
    std::vector<Trial::Card> cards;
    for (const auto& pack : DayPack::Rows())
        if (only ? pack->id == only : pack->id != DayPack::kStarter)
            cards.push_back({pack->Goods(), pack->productsIdAn});
    return cards;
}

static bool AddTrial(int id, const char* key, int only) {
    return Trial::Add({.id = id, .key = key, .title = kTitle, .picture = "shop/day3", .cards = [=] { return CardsOf(only); }, .length = kLength});
}
static const bool s_trials = AddTrial(96, "activity_test_96", 0) && AddTrial(95, "activity_test_95", 40);
