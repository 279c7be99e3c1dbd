#pragma once

#include "game/board/BaseItem.h"
#include "game/core/BoxModel.h"

// An ordinary item of the main map: a tap collects it, opens it, or just makes it hop.
class ItemPrefaScript : public BaseItem {
public:
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    void updateCompose() override;
    void ClickPrefaItem() override;
    // It leaves the board, and with it what is kept for its cell.
    void GoBackWork();

private:
    // Energy, coins and gems go to their counters.
    void ClickPickup();
    void StartFlyGold() const;
    void DrinkStamina(int amount);

    // Chests. What comes out goes onto free cells; while some is left inside, the chest stays open and waits.
    void ClickBoxEvent();
    void ClickOpenBox();
    void OpenColorBoxCallBack(int itemId, int itemnum);
    void CreateBoxItem(const Rec<BoxStateInfo>& info);
    void UpdateBoxTips();
    bool IsChest() const;

    Rec<BoxStateInfo> m_boxStateInfo;  // of an open chest
};
