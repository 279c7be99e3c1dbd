#pragma once

#include "game/land/ItemPrefaScript.h"
#include "game/land/LimitItemModel.h"

// Something that has a present for the player once a day, for so many days. It shows what it is; a tap takes it.
class HourLimitItem : public ItemPrefaScript {
public:
    void OnShow() override { Start(WatchTheDay()); }
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    void ClickPrefaItem() override;
    int TapHint() const override;
    void GoBackWork() override;

protected:
    void Built() override;

private:
    void FollowPresents();
    Task WatchTheDay();
    void UpdateLimitInfo();
    void ShowLimitTips();
    void ClickLimitItemDrop();
    void ShowPresents() const;

    Rec<LimitItemInfo> _limitItemInfo;
    Rec<HourLimiInfo> _hourlimitInfo;
};
