#pragma once

#include <string>

#include "game/calendar/TimedEvent.h"

struct SuperOrderData {
    int64_t openTime = 0;
    bool isRed = true;  // the player hasn't looked at it yet
    int openPay = 0;    // 1 once the ingredient pack was offered
    RECORD(SuperOrderData, openTime, isRed, openPay);
};

// The king's banquet: for a day he takes any material, two hundred pieces at a time, and pays with energy. It is for who
// hoards them.
class SuperOrder : public EventOf<SuperOrderData> {
public:
    static constexpr int kPieces = 200, kEnergy = 500, kStars = 200;

    static SuperOrder& Instance();
    SuperOrder();

    // Takes the pieces and pays, in one step; stars fly from there. False when there are too few.
    bool Deliver(const std::string& itemId, Vec3 starsFrom = {});
    // A pack of ingredients, offered once in a run to who has too few.
    void OfferPack();
};
