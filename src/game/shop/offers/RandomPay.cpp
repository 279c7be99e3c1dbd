// Trials that sell the gem packs of all days side by side, or a single one of them.

#include "engine/core/Strings.h"
#include "game/shop/goods/DayPack.h"
#include "game/shop/offers/Trial.h"

constexpr int kPickSome = 98202, kBonusPack = 4063, kLength = 345600;

constexpr const char* kAll = "activity_test_96";

// What is bought out of all of them isn't sold again alone.
static std::vector<Trial::Card> CardsOf(int only) {
    std::vector<Trial::Card> cards;
    int place = 0;
    for (const auto& pack : DayPack::Rows()) {
        if (pack->id == DayPack::kStarter)
            continue;
        if (!only)
            cards.push_back({pack->Goods(), pack->productsIdAn});
        else if (pack->id == only)
            cards.push_back({.goods = pack->Goods(), .price = pack->productsIdAn, .same = kAll + ("/" + ToText(place))});
        ++place;
    }
    return cards;
}

static bool AddTrial(int id, const char* key, int only) {
    return Trial::Add({.id = id, .key = key, .title = only ? kBonusPack : kPickSome, .picture = "shop/bonus_pack",
                       .cards = [=] { return CardsOf(only); }, .length = kLength});
}
static const bool s_trials = AddTrial(96, kAll, 0) && AddTrial(95, "activity_test_95", 40);
