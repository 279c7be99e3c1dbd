/*
 * Fills one card of an offer and switches it between three states: for sale, to be collected or
 * locked, and taken. ShowOnly() keeps one of the three parts visible. GiveAway() and Lock() share
 * the same button and differ in the lock picture and in the action kept in m_take, which
 * ClickGift() runs.
 */
#include "game/offers/OfferCard.h"

#include "engine/core/Strings.h"
#include "game/core/CommonUtils.h"
#include "game/ui/PayButton.h"
#include "game/ui/RewardCell.h"
#include "game/ui/UITipsManager.h"

COMPONENT(OfferCard, Component, ClickGift);

void OfferCard::Show(const std::vector<ItemReawrdInfo>& goods) {
    // Cells count from 1 up to the first missing name. Three cells and two goods hide the third;
    // goods beyond the last cell aren't shown.
    for (size_t i = 0; Object* cell = Owner().Find("goods/" + ToText(int(i) + 1)); ++i) {
        cell->SetActive(i < goods.size());
        if (i < goods.size())
            cell->Get<RewardCell>()->Show(goods[i]);
    }
}

void OfferCard::ShowOnly(const char* part) {
    for (const char* each : {"buyBtn", "giftBtn", "check"})
        Owner().Find(each)->SetActive(std::string_view(each) == part);
}

void OfferCard::Sell(const std::string& price, const std::string& offer, const std::string& data, std::function<void()> bought) {
    ShowOnly("buyBtn");
    Owner().Find("buyBtn")->Get<PayButton>()->Sell(price, offer, std::move(bought), data);
}

void OfferCard::GiveAway(std::function<void()> take) {
    ShowOnly("giftBtn");
    Owner().Find("giftBtn/lock")->SetActive(false);
    m_take = std::move(take);
}

void OfferCard::Lock(int why) {
    ShowOnly("giftBtn");
    Owner().Find("giftBtn/lock")->SetActive(true);
    m_take = [why] { UITipsManager::ShowTextTips(CommonUtils::SetLanguageText(why), 2); };
}

void OfferCard::SetTaken() {
    ShowOnly("check");
    for (int i = 1; Object* cell = Owner().Find("goods/" + ToText(i)); ++i)
        cell->Get<RewardCell>()->SetState(RewardCell::Taken);
}

// What it does may fill the card anew.
void OfferCard::ClickGift() {
    // The copy keeps the running action alive when it calls GiveAway() or Lock() and so replaces
    // m_take.
    if (auto take = m_take)
        take();
}
