#pragma once

#include "game/board/OrdinaryItem.h"

// An ordinary thing of the zoo. Grown animals are alive; a tap on an animal offers to put it into the bag, one on a decoration to
// store or to change it. What a tap does otherwise is told in the board's taps.
class ZooPrefabItem : public OrdinaryItem {
public:
    void OnCreate() override;
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    void UpdateSortOrder(int index) override;
    void ClickPrefaItem() override;

    // A chest of the zoo is opened at once.
    void OpenChest();
    // A basket holds many young animals of one kind, and the player chooses which.
    void ChooseAnimals();
    // Into the bag. Whoever has no room left is offered more.
    void ClickSendBtn();
    // Into the store, and away from the board
    void ClickDrecSendBtn();
    void ClickChangBtn();
    // The magnet is in hand, and has found others.
    void GatherLikes();

protected:
    void ShowLook() override;

private:
    bool IsLarge() const { return m_itemInfo && m_itemInfo->itemSize == 4; }
};
