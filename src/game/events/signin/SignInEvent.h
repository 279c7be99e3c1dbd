#pragma once

#include "game/calendar/TimedEvent.h"
#include "game/ui/RewardCell.h"

struct SignInData {
    int64_t openTime = 0;  // the midnight before; 1 when it is over
    int getRewardTimes = 0;
    int64_t lastGetTime = 0;
    RECORD(SignInData, openTime, getRewardTimes, lastGetTime);
};

// Seven gifts for a new player, one a day within ten days. Who misses a day takes the same gift on the next. The last one
// is a costume, and ends the event; it never comes again.
class SignInEvent : public EventOf<SignInData> {
public:
    static constexpr int kDays = 7, kLast = kDays - 1, kCostume = 1500;
    static constexpr const char* kAvatar = "touxiang_qiandao";

    static SignInEvent& Instance();
    SignInEvent();

    static ItemReawrdInfo RewardOf(int day);  // of those before the last
    int Taken() const { return run ? run->getRewardTimes : 0; }
    RewardCell::State StateOf(int day) const;
    bool HasReward() const override { return WaitsToday(); }
    bool WaitsToday() const;
    // Whether there are days enough for it
    bool IsInReach(int day) const;
    bool CostumeIsInReach() const { return IsInReach(kLast); }
    // Gives the day's reward, once. False when it isn't its turn.
    bool Claim(int day);

protected:
    int64_t OpenTime() const override { return run && run->openTime != kPast ? run->openTime : 0; }
    void Prepare(const ActivityServerInfo&) override;
    // A visit begins with what is given.
    void ShowPopup() const override;
    // The record stays and says that it has been.
    void Forget() override;

private:
    static constexpr int64_t kPast = 1;
    void GiveCostume();
};
