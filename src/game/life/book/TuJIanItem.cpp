/*
 * Shows one entry of a picture book as unknown, with a gift waiting or as collected. The state is
 * never stored here: LookOf works it out anew from the player's record and the other books, so
 * after a change UpdateState has to be called to bring the picture up to date. A tap takes a
 * waiting gift, then has the book show the entry and refresh its red point.
 */
#include "game/life/book/TuJIanItem.h"

#include <map>

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/life/book/PictureBook.h"
#include "game/ui/Rewards.h"

COMPONENT(TuJIanItem, Component, ClickItem);

TuJIanItem::Look TuJIanItem::LookOf(const TuJianInfo& entry) {
    Rec<TuJianRewardInfo> record = GameData::Instance().GetTuJianRewardInfo(entry.itemId);
    // The further of the two states wins: with no record here but a 1 in another book, a gift
    // waits.
    int state = std::max(record ? record->state : 0, otherBooks(entry.itemId));
    return state == 0 ? NotMet : state == 1 ? GiftWaits : Collected;
}

static void MarkAsTaken(const std::string& itemId) {
    // The other books come first; the player's own record is set to 2 only if none of them took
    // the gift.
    if (!TuJIanItem::takeFromOtherBook(itemId))
        GameData::Instance().updateTuJianReward(itemId, 2, {});
}

std::string TuJIanItem::PictureOf(const std::string& itemId) {
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(itemId);
    return item && item->IsFriend() ? "book/" + itemId : ItemRows::IconOf(itemId);
}

// Friends bring no coins: to see them there is all.
void TuJIanItem::UpdateItem(const Rec<TuJianInfo>& entry, Color colour) {
    m_entry = entry;
    m_colour = colour;
    // This has to happen before UpdateState below, which would otherwise show a gift without
    // coins.
    if (entry->coinReward == 0 && LookOf(*entry) == GiftWaits) {
        MarkAsTaken(entry->itemId);
        if (auto book = Owner().GetUp<PictureBook>())
            book->UpdateRedPoint();
    }
    m_icon->SetPicture(PictureOf(entry->itemId));
    m_harvest->SetActive(entry->addShow == 1);
    UpdateState();
    ShowAmount();
}

// What collecting it gives, where the table says a number.
void TuJIanItem::ShowAmount() {
    static const std::map<std::string, const char*> kCurrencies{
        {FamilyIds::orbs, ItemIds::energy}, {FamilyIds::coins, ItemIds::coins}, {FamilyIds::gems, ItemIds::gems},
        {"2023", ItemIds::islandSpark}};
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(m_entry->itemId);
    auto currency = kCurrencies.find(item ? item->itemType : "");
    std::string amount = Texts::Of(ToInt(m_entry->name));
    // The number comes from the entry's name, so a name in words hides the amount, as does an item
    // of no listed currency or one not met yet.
    m_amount->SetActive(currency != kCurrencies.end() && IsInt(amount) && LookOf(*m_entry) != NotMet);
    if (!m_amount->Active())
        return;
    m_amount->At<Image>("icon").SetPicture(ItemRows::IconOf(currency->second));
    m_amount->At<Label>("num").SetText("x" + amount);
}

void TuJIanItem::UpdateState() {
    Look look = LookOf(*m_entry);
    m_icon->SetFlat(m_colour, look == NotMet ? 1 : 0);
    m_unknown->SetActive(look == NotMet);
    m_gift->SetActive(look == GiftWaits);
    m_gift->Find("coins")->SetActive(m_entry->coinReward > 0);
    m_gift->At<Label>("coins/num").SetText("+" + ToText(m_entry->coinReward));
    Object& icon = m_icon->Owner();
    // The endless pulse has to stop before the size is reset, or it would go on changing the icon
    // after the gift is taken.
    Tweens::Kill(&icon);
    icon.SetLocalScale(1);
    if (look == GiftWaits && Running())
        ScaleTo(&icon, 1.12f, 0.5f).SetEase(Ease::InOutSine).SetLoops(-1, Loop::BackAndForth);
}

void TuJIanItem::TakeGift() {
    std::vector<ItemReawrdInfo> coins{{ItemIds::kCoins, m_entry->coinReward}};
    Sounds::Play("open_gift_box");
    // Marked before the coins are granted and before UpdateState, which then finds the entry
    // collected; a further tap pays nothing.
    MarkAsTaken(m_entry->itemId);
    Rewards::Grant(coins);
    Rewards::Fly(coins, Owner().Position());
    UpdateState();
}

void TuJIanItem::ClickItem() {
    auto book = Owner().GetUp<PictureBook>();
    if (!book || book->Closing())
        return;
    if (LookOf(*m_entry) == GiftWaits)
        TakeGift();
    book->Show(m_entry);
    book->UpdateRedPoint();
}
