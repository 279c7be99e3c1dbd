#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/core/CodePlace.h"
#include "game/core/Hook.h"

// Buys for money, and sees to it that what is paid for arrives: once, and also when its dialog has gone, the store takes
// long or the game ends meanwhile. What was asked for is stored before the store opens. The store's receipt is stored
// when it comes, the server checks it, and the goods are granted in the same step in which the order is noted as done.
//
// Whose a purchase is (Received.h knows the stories, the server has the orders):
// 1. It belongs to the account that has paid. Who goes on with another account takes it along.
// 2. It is for the story in which it was bought. Each version of that story gets it, once.
// 3. Of two stories that meet, the one that goes on gets what was bought for both.
// 4. Only who keeps their own story in an account that is new to them gets nothing of the other one, which may be somebody else's.
//    The game says so first. What nobody has told the story of is for whoever plays in the account: each of two stories gets it.
// Where nobody knows for what an order was, since another device has asked for it, its price comes in gems.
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
    // Buys goods for what a price key stands for: "4.99", "voucher_4.99". The player is told when they don't come, or not yet.
    static void Buy(const std::string& money, const std::string& goods, const std::string& data = {});
    // The player has left the cover under which they waited for the store. They are told when the goods come.
    static void LeaveCover();
    // Goods have come, perhaps long after they were asked for: no page that is open sells them once more.
    static inline Hook<void(const std::string& name)> hasCome;
    // What tells them from others. The rest of the text may change while they are on sale, such as how much a piggy bank holds.
    static std::string NameOf(const std::string& goods, const std::string& data);
};
