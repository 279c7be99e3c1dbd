#pragma once

// Items that the code itself knows, as the item table has them.
struct ItemIds {
    // What the profile counts, as rewards and prices have it: {ItemIds::kGems, 50}
    static constexpr int kEnergy = 1955, kCoins = 2015, kGems = 2075, kExperience = 2077, kStamina = 2078;
    // The same as tables and boards have it
    static constexpr const char* energy = "1955";
    static constexpr const char* coins = "2015";
    static constexpr const char* gems = "2075";
    static constexpr const char* experience = "2077";
    static constexpr const char* stamina = "2078";

    static constexpr int kIslandStamina = 2079;

    static constexpr int kRedWorker = 2115, kWildcard = 2110;
    static constexpr const char* redWorker = "2115";

    // Chests that are given for all kinds of things; the last one in place of what its player has already
    static constexpr int kMagicChest = 1740, kMonumentChest = 1753, kLuckyChest = 2140, kRoyalBox = 2139;
    static constexpr const char *luckyChest = "2140", *royalBox = "2139";

    static constexpr const char* littleRed = "10";      // the first friend
    static constexpr const char* smallestOrb = "1900";  // the first energy that players meet
    static constexpr const char *coinChip = "1959", *gemChip = "2019";  // less than one: they are merged
    static constexpr const char* wildcard = "2110";     // goes with every item that isn't a felling tool's
    static constexpr const char* starTreat = "2014";    // feeds every statue
    static constexpr const char *cowShed = "1120", *coop = "1230", *cow = "1050", *hen = "1150";
    static constexpr const char *frog = "1029", *snail = "1041";  // what the two ponds end with
    static constexpr const char *giftBush = "3120", *zooGift = "3150";
    static constexpr const char* islandSpark = "2071";  // a point of an island's stamina
};

// Families of items that several parts of the game know.
struct FamilyIds {
    static constexpr const char *orbs = "21", *coins = "22", *gems = "23";
    static constexpr const char *statueChests = "102", *fairyTown = "301";

    // On the islands. Two of the people wait until a first and a second wish are fulfilled.
    static constexpr const char *idols = "2006", *islanders = "2010", *ruins = "2011", *cliffs = "2012", *firstWishes = "2017",
        *secondWishes = "2018", *guides = "2019";
};
