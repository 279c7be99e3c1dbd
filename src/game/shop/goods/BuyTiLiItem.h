#pragma once

#include "engine/core/Component.h"
#include "game/core/EventManager.h"
#include "game/shop/goods/TiLiShop.h"

// A way to stamina: a card to scratch, a pack for coins, what is left over of these, or a video.
class BuyTiLiItem : public Component {
public:
    void OnShow() override { Hear(true); }
    void OnHide() override { Hear(false); }
    void UpdateTiLiView(const TiLiShop& shop, const Rec<BuyTiLiInfo>& cell);
    void ClickBuyBtn();
    void ClickVideo();
    void ClickGetGuaGuaCai();
    void ClickShuoMing();
    // How it looks to a player for whom it is still locked: testers see it.
    void ShowNoOpen();

private:
    void Hear(bool on);
    void OnFresh(const EventData&) { Show(); }
    void Show();
    void HideParts();
    void ShowPack();
    void ShowTurn(const char* button);
    void ShowPrice(int coins);
    void BuyPack();

    const TiLiShop* m_shop = nullptr;
    Rec<BuyTiLiInfo> m_tiliInfo;
    int m_gives = 0;  // as it is shown
};
