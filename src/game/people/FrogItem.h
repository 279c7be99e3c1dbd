#pragma once

#include "game/land/ItemPrefaScript.h"
#include "game/people/LastFrogModel.h"

// An enchanted frog or a generous snail. Once a day, for a week, it has a meal for the player; then it can be traded for
// something of use.
class FrogItem : public ItemPrefaScript {
public:
    void OnShow() override { Start(WatchTheDay()); }
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    void ClickPrefaItem() override;
    int TapHint() const override;
    void GoBackWork() override;

protected:
    void Built() override;

private:
    bool IsReady() const { return m_lastFrogInfo && !m_lastFrogInfo->IsSpent() && m_lastFrogInfo->GetLeftTime() < 1; }
    Task WatchTheDay();
    void Follow();
    void ShowLastFrogTips();
    void ClickLastFrogDrop();
    void ShowMeals() const;

    Rec<LastFrogInfo> m_lastFrogInfo;
};
