#pragma once

#include "game/land/DailyItem.h"
#include "game/life/people/LastFrogModel.h"

// An enchanted frog or a generous snail, which has a meal for the player every day of a week.
class FrogItem : public DailyItem {
protected:
    void Remember() override;
    bool Remembers() const override { return bool(m_lastFrogInfo); }
    void Forget() override { LastFrogModel::Instance().RemoveLastFrogInfo(std::exchange(m_lastFrogInfo, nullptr)); }
    std::string Present() const override;
    bool IsSpent() const override { return m_lastFrogInfo->IsSpent(); }
    void Taken() override { m_lastFrogInfo->UpdateInfo(); }
    void ShowPresents() const override;
    void ExplainSpent() const override { ShowPresents(); }

private:
    Rec<LastFrogInfo> m_lastFrogInfo;
};
