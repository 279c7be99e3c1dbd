#pragma once

#include <string>

// What reaches a player once and for all: what money has bought, mails, and what gift codes give. It belongs to the
// progress that holds it, and goes on with that to other accounts and devices.
class Received {
public:
    enum Kind { Orders, Mails, Codes };

    static bool Has(Kind kind, const std::string& name);
    // False when it has come before. Stored together with what it gives; the disk settles both beside the game.
    static bool Note(Kind kind, const std::string& name);

    // The story here goes on in place of somebody else's, to whom all has come that this account had paid for until then.
    static void GiveUpOrders(const std::string& account);
    static bool HasGivenUp(const std::string& account);

    // Offers can come several times; only the latest are remembered.
    static void NoteOffer(const std::string& name);
    static int CountOffer(const std::string& name);
};
