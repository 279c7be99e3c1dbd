#pragma once

#include "engine/core/Object.h"
#include "engine/draw/Image.h"
#include "game/core/Hook.h"
#include "game/core/rows/TuJianInfo.h"

// An entry in the picture book: a shape with a question mark until its item has been met, then the item with a gift,
// and for good without it. A tap takes the gift and opens the entry on the right page.
class TuJIanItem : public Component {
public:
    enum Look { NotMet, GiftWaits, Collected };
    // What the player's records say, those of other maps included.
    static Look LookOf(const TuJianInfo& entry);
    // Friends stand there from head to foot.
    static std::string PictureOf(const std::string& itemId);

    // What the zoo and the islands know of an item: 1 a gift waits, 2 it has been taken.
    static inline Hook<int(const std::string& itemId)> otherBooks;
    // Takes a gift that waits there; false when it is the main map's.
    static inline Hook<bool(const std::string& itemId)> takeFromOtherBook;

    void UpdateItem(const Rec<TuJianInfo>& entry, Color colour);
    void ClickItem();

private:
    void UpdateState();
    void ShowAmount();
    void TakeGift();

    Rec<TuJianInfo> m_entry;
    Color m_colour;
    Ref<Image> m_icon = Child("icon");
    Ref<Object> m_gift = Child("gift"), m_unknown = Child("unknown"), m_amount = Child("amount");
    Ref<Object> m_harvest = Child("harvest");
};
