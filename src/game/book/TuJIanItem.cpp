/*
 * One cell of the picture book: it shows an entry as unknown, as a waiting gift or as collected,
 * and pays the gift when tapped. UpdateItem gives it an entry and must come before a tap or
 * UpdateState, which both read it. The look is worked out afresh from the saved record each time.
 */
#include "game/book/TuJIanItem.h"

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/book/TuJianDialog.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/ui/Rewards.h"

COMPONENT(TuJIanItem, Component, ClickItem);

TuJIanItem::Look TuJIanItem::LookOf(const TuJianInfo& entry) {
    Rec<TuJianRewardInfo> record = GameData::Instance().GetTuJianRewardInfo(entry.itemId);
    // The further of the two states counts: with 1 in the record and 2 from the other books the
    // result is Collected. Without a record the own state is 0.
    int state = std::max(record ? record->state : 0, TuJianDialog::otherBooks(entry.itemId));
    return state == 0 ? NotMet : state == 1 ? GiftWaits : Collected;
}

void TuJIanItem::UpdateItem(const Rec<TuJianInfo>& entry, Color colour) {
    m_entry = entry;
    m_colour = colour;
    m_icon->SetPicture(GameModelManager::Instance().IconOf(entry->itemId));
    UpdateState();
}

void TuJIanItem::UpdateState() {
    Look look = LookOf(*m_entry);
    m_icon->SetFlat(m_colour, look == NotMet ? 1 : 0);
    m_unknown->SetActive(look == NotMet);
    m_gift->SetActive(look == GiftWaits);
    m_gift->Find("coins/num")->Get<Text>()->SetText("+" + ToText(m_entry->coinReward));
    Object& icon = m_icon->Owner();
    // The pulse has no end of its own, so it is stopped before the scale is reset; otherwise it
    // would run on under an entry that has no gift.
    Tweens::Kill(&icon);
    icon.SetLocalScale(1);
    if (look == GiftWaits && Running())
        ScaleTo(&icon, 1.12f, 0.5f).SetEase(Ease::InOutSine).SetLoops(-1, Loop::BackAndForth);
}

void TuJIanItem::TakeGift() {
    std::vector<ItemReawrdInfo> coins{{ToInt(ItemIds::coins), m_entry->coinReward}};
    Sounds::Play("open_gift_box");
    // State 2 is what LookOf reads as Collected, so the UpdateState below hides the gift and ends
    // the pulse.
    GameData::Instance().updateTuJianReward(m_entry->itemId, 2, {});
    Rewards::Grant(coins);
    Rewards::Fly(coins, Owner().Position());
    UpdateState();
}

void TuJIanItem::ClickItem() {
    auto* book = Owner().GetUp<TuJianDialog>();
    if (!book || book->Closing())
        return;
    // Taken before the page and the red point are drawn, so both find the gift already collected.
    if (LookOf(*m_entry) == GiftWaits)
        TakeGift();
    book->Show(m_entry);
    book->UpdateRedPoint();
}
