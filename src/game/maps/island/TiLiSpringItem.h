#pragma once

#include "game/board/CountTimeScript.h"
#include "game/maps/island/IsolaItem.h"

// A spring of stamina. It gives three times, rests for an hour in between, and then has run dry.
class TiLiSpringItem : public IsolaItem {
public:
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    void ClickPrefaItem() override;
    int TapHint() const override;
    void GoBackWork() override;

private:
    void ShowState();
    void ShowRest();
    void CollectNow();

    Rec<TiLiItemInfo> m_tiliiteminfo;
    Ref<CountTimeScript> m_rest;
};
