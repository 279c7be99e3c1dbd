#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/CodePlace.h"
#include "game/core/Hook.h"

// Buys for money, and sees to it that what is paid for arrives: once, and also when its dialog has gone, the store takes
// long or the game ends meanwhile. What was asked for is stored before the store opens. The store's receipt is stored
// when it comes, the server checks it, and the goods are granted in the same step in which the order is noted as done.
class Purchases {
public:
    // What an offer gives for its price, under a name of its own: its model grants it, whoever is there to see it. The
    // text is what the buyer has passed along. A grant that doesn't find any more what it names throws, and gives nothing.
    static bool AddGoods(const std::string& name, std::function<void(const std::string& data)> grant,
                         CodePlace code = CodePlace::Here());
    // The same for what a player gets once. While a paid one waits for the server, it isn't sold again; its model decides
    // when it is offered again after that. Which one it is stands in the text up to its first comma.
    static bool AddOffer(const std::string& name, std::function<void(const std::string& data)> grant,
                         CodePlace code = CodePlace::Here());
    // The names of all that money buys
    static std::vector<std::string> AllGoods();
    // Whether this player has paid for it, and it is still to come.
    static bool IsOnItsWay(const std::string& goods, const std::string& data = {});
    // How often the player has got it lately, whenever it was paid for. What is being granted doesn't count yet.
    static int TimesBought(const std::string& goods, const std::string& data);
    // Somebody has paid such a price for what an update has taken away, or for what only the store knows of.
    static inline Hook<void(const std::string& money)> comesInGems;
    // Buys goods for what a price key stands for: "4.99", "voucher_4.99". The callback is for the display that asked;
    // the player is told when the goods don't come, or not yet.
    static void Buy(const std::string& money, const std::string& goods, const std::string& data = {},
                    std::function<void()> bought = {});
};
