#pragma once

#include "game/life/producers/StatueGifts.h"
#include "game/ui/BaseDialog.h"

// The gifts of the statues, a page each: what has to be merged for them, and the way to buy them all.
class StatueLevelUpGiftPanel : public BaseDialog {
public:
    void InitUI() override;
    void OnValueChanged(int statueId);
    void ClickItem(int itemId);  // one that has to be merged
    void ClickBuyBtn();          // shows all that the page pays, and its price

    int curStatueId = 0;  // the page that is asked for

private:
    void SetCurrItem();
    void Fill(Object& card, const Rec<StatueGiftState>& step);
    void Claim(const Rec<StatueGiftState>& step, Vec3 from);

    StatueGifts::Track giftStateInfo;
};
