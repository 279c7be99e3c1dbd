#pragma once

#include "game/maps/island/IsolaItem.h"

// A key to one of the island's treasures. It knows who waits for it: a tap offers to find the next one that is still
// closed.
class TreasureKeyItem : public IsolaItem {
public:
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    void ClickPrefaItem() override;
    void ClickUseBtn();

private:
    std::vector<std::string> xiufuitems;  // that need it
};
