#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/core/ItemReawrdInfo.h"

// An offer in the form that the server tries with some players: all that it has lies side by side for a few days, and each
// part can be had once. The offer's own source adds it:
//     static const bool s_trial = Trial::Add({.id = 87, .key = "orderextraiostest", .title = 4090, .picture = "offers/food",
//                                             .cards = [] { return … }});
struct Trial {
    struct Card {
        std::vector<ItemReawrdInfo> goods;
        std::string price;  // its key; one without comes free with the first
        std::string length = {};    // in place of the number of them, for what lasts
        std::string surprise = {};  // the same until it is taken
        std::string same = {};      // what another trial sells, too: "activity_test_96/3"
    };
    int id = 0;       // in the calendar
    std::string key;  // under which the store knows the cards that are taken: "0,2"
    int title = 0;
    std::string picture;
    std::function<std::vector<Card>()> cards;
    std::function<void(int card)> give = {};  // for what isn't an item
    std::function<bool()> isOfUse = [] { return true; };  // to this player today
    int64_t length = 259200;

    static bool Add(Trial trial);
};
