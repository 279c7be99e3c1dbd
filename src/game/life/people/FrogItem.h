#pragma once

#include "game/land/DailyItem.h"
#include "game/life/people/LastFrogModel.h"

// An enchanted frog or a generous snail, which has a meal for the player every day of a week.
class FrogItem : public DailyItem {
public:
    void GoBackWork() override;

protected:
    void Remember() override;
    bool Remembers() const override { return bool(m_lastFrogInfo); }
    std::string Present() const override;
    bool IsSpent() const override { return m_lastFrogInfo->IsSpent(); }
    void Taken() override { m_lastFrogInfo->UpdateInfo(); }
    void ShowPresents() const override;

private:
    Rec<LastFrogInfo> m_lastFrogInfo;
};
