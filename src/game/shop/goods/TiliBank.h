#pragma once

#include "game/calendar/TimedEvent.h"
#include "game/shop/goods/StaminaBank.h"

// The piggy bank of the main map. Each player has a first one; the calendar brings more.
class TiliBank : public EventOf<TiliBankData>, public StaminaBank {
public:
    static constexpr const char* goods = "tiliBank";
    static TiliBank& Instance();
    TiliBank();

    bool IsFor() const { return IsOpen() && !run->isBuy; }
    const Terms& GetTerms() const override;
    TiliBankData& Inside() override { return *run; }
    void SaveBank() override { run.Save(); }
    int64_t EndTime() const override { return IsFor() ? OpenTime() + Length() : 0; }

protected:
    int64_t Length() const override;
    int64_t WindowOf(int id) const override;
    void Prepare(const ActivityServerInfo& entry) override;
    void ShowPopup() const override;

private:
    void AddUseTili(int num);
    void OpenFirst();
};
