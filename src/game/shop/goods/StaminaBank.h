#pragma once

#include <algorithm>
#include <cstdint>
#include <string>

#include "engine/data/Record.h"

struct TiliBankData {
    int64_t openTime = 0;
    int sustainTime = 0;  // days, or seconds where `lasttimeunit` says so
    int useTili = 0;      // what is in it
    bool isBuy = false;
    bool isSolkAni = false;  // the player has seen the lock fall
    int lasttimeunit = 0;
    RECORD(TiliBankData, openTime, sustainTime, useTili, isBuy, isSolkAni, lasttimeunit);
};

// A piggy bank: stamina that is spent goes into it too, and once there is enough, it can be bought. Each map that has
// stamina of its own may have one; the dialog "TiliBankPay" shows any of them.
class StaminaBank {
public:
    struct Terms {
        int least, full;    // from how much on it is sold, and what it holds
        const char* price;
        const char* goods;  // as its purchase is called
        const char* icon = "itemIcon/2078";  // of its stamina
        int praise = 612;                    // the text on its tag
    };

    virtual ~StaminaBank() = default;
    virtual const Terms& GetTerms() const = 0;
    virtual TiliBankData& Inside() = 0;
    virtual void SaveBank() = 0;
    virtual int64_t EndTime() const = 0;

    // What a purchase of now is about: the buyer gets what they have seen in it.
    std::string Ticket();
    bool IsEnough() { return Inside().useTili >= GetTerms().least; }

protected:
    // True when it should show itself: it can be bought now, or nothing more fits in.
    bool Put(int stamina);
};
