#pragma once

#include "game/calendar/TimedEvent.h"

struct TiliBankData {
    int64_t openTime = 0;
    int sustainTime = 0;  // days, or seconds where `lasttimeunit` says so
    int useTili = 0;      // what is in it
    bool isBuy = false;
    bool isSolkAni = false;  // the player has seen the lock fall
    int lasttimeunit = 0;
    RECORD(TiliBankData, openTime, sustainTime, useTili, isBuy, isSolkAni, lasttimeunit);
};

// A piggy bank: all stamina that is spent on the main map goes into it too. Once there is enough, it can be bought. Each
// player has a first one; the calendar brings more.
class TiliBank : public EventOf<TiliBankData> {
public:
    static constexpr int kLeast = 500, kFull = 800;
    static constexpr const char* goods = "tiliBank";
    static TiliBank& Instance();
    TiliBank();

    bool IsFor() const { return IsOpen() && !run->isBuy; }
    int64_t EndTime() const { return IsFor() ? OpenTime() + Length() : 0; }
    // What a purchase of now is about
    std::string Ticket() const;

protected:
    int64_t Length() const override;
    void Prepare(const ActivityServerInfo&) override { run->sustainTime = 5; }
    void ShowPopup() const override;

private:
    void AddUseTili(int num);
    void OpenFirst();
};
