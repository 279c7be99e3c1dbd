#pragma once

#include <string>

#include "game/core/Hook.h"

class GameServerData;

// What reaches a player once and for all: what money has bought, mails, and what gift codes give. It belongs to the
// progress that holds it, and goes on with that to other accounts and devices.
class Received {
public:
    enum Kind { Orders, Mails, Codes };

    static bool Has(Kind kind, const std::string& name);
    // False when it has come before. Stored together with what it gives; the disk settles both beside the game.
    static bool Note(Kind kind, const std::string& name);

    // Each story is named after the account in which it began, and the name travels with it. What is bought for a story bears its
    // name, and comes to whoever plays it with the account that has paid.
    static std::string Story();
    static bool IsFor(const std::string& story);
    // Who gives up a story for another one keeps its names: what was bought for it comes along. A line each.
    static std::string Stories();
    static std::string StoriesIn(const GameServerData& document);
    static void Join(const std::string& names);
    // Whether that holds where the story here takes the place of the account's: not in an account that was never played here.
    static bool ComesAlong();
    // More may have been bought for the story here than was known.
    static inline Hook<void()> joined;

    // Offers can come several times; only the latest are remembered.
    static void NoteOffer(const std::string& name);
    static int CountOffer(const std::string& name);
};
