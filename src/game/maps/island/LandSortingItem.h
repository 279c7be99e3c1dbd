#pragma once

#include "game/maps/island/IsolaItem.h"

// Tidies the island once: all that lies about is gathered in the middle of the screen, each kind beside its like.
class LandSortingItem : public IsolaItem {
public:
    void ClickPrefaItem() override;
    void ClickUseBtnEvent();

private:
    std::vector<BaseMoveCtl*> GetAllCollectItems() const;
    static void CollateItem(const std::vector<BaseMoveCtl*>& items, Cell centre, GameMapInfoManager& map);
};
