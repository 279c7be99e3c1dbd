/*
 * Lays out the book of meals and turns its cards. OnFirstFrame makes a card for each order row and
 * gives its button the row's index, by which OnClickEvent finds the card again. The needs are
 * filled in at the start, so a tap only has to show or hide them.
 */
#include "game/life/people/CookBookPanel.h"

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "engine/widgets/Button.h"
#include "engine/widgets/FillRow.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/TaskRows.h"
#include "game/life/people/OrderItem.h"

COMPONENT(CookBookPanel, Component, OnClickEvent);

constexpr int kFromLevel = 80;

void CookBookPanel::OnFirstFrame() {
    const int level = GameData::Instance().playInfo->playerLevel;
    FillRow(At<Object>("meals/content"), TaskRows::listOrder(), [=](Object& meal, const auto& row, int index) {
        // A meal whose level equals the player's is already known. Those above it are grey, tell
        // their level in place of their name and don't take taps.
        bool known = row->level <= level;
        Rec<ItemInfo> item = ItemRows::GetItemInfoById(row->iconId);
        meal.At<Image>("icon").SetPicture(ItemRows::IconOf(row->iconId));
        meal.At<Image>("icon").SetLook(known ? Look::Normal : Look::Grey);
        meal.Find("name")->SetActive(known);
        meal.At<Label>("name").SetText(Texts::Of(ToInt(item->itemName)));
        meal.Find("dengji")->SetActive(!known);
        meal.At<Label>("dengji").SetText(Replace(Texts::Of(kFromLevel), "|level|", ToText(row->level)));
        meal.Get<Button>()->argument = ToText(index);
        meal.Get<Button>()->SetInteractive(known);
        OrderItem::ShowNeeds(*meal.Find("needs"), *row, false);
    });
}

// Turns the card over; the one that was open turns back.
void CookBookPanel::OnClickEvent(int index) {
    Sounds::Play("object_tap");
    Object* meal = Owner().Find("meals/content")->ChildAt(index);
    Object* before = selectTrans;
    selectTrans = meal == before ? nullptr : meal;
    // On the first tap there is no card before. A second tap on the open card leaves selectTrans
    // null, so both rounds close that same card.
    for (Object* card : {before, meal})
        if (card) {
            bool open = card == selectTrans;
            card->Find("needs")->SetActive(open);
            card->Find("icon")->SetAlpha(open ? 0.25f : 1);
            card->Find("name")->SetActive(!open);
        }
}
