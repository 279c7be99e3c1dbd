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

    // The magnet is in hand, or the bag is open: a tap only gathers, or greets.
    static bool IsBusy();
    // A chest of the zoo tells how many animals to expect.
    void OpenChest();
    // A wish box holds many young animals of one kind, and the player chooses which.
    void ChooseAnimals();
    // Into the bag. Whoever has no room left is offered more.
    void ClickSendBtn();
    // Into the store, and away from the board
    void ClickDrecSendBtn();
    void ClickChangBtn();
    // Shows how another decoration would look here.
    void ChangeIcon(const std::string& itemId);
    // That one stands here from now on.
    void ChangeTo(const std::string& itemId);
    // The magnet is in hand, and has found others.
    void GatherLikes();

protected:
    void ShowLook() override;
    void ChestEmptied() override;

private:
    std::vector<std::string> Inside() const;
    void GoInto(class ZooDropButton* button);
    bool IsLarge() const { return m_itemInfo && m_itemInfo->itemSize == 4; }
};
