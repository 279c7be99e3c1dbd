#pragma once

#include "engine/widgets/RecyclingList.h"
#include "engine/widgets/Toggle.h"
#include "game/core/Hooks.h"
#include "game/life/book/PictureBook.h"
#include "game/life/book/TuJianTypeItem.h"

// The picture book: everything that the player has met, family by family, with coins for each first meeting. It opens
// where a gift waits.
class TuJianDialog : public PictureBook {
public:
    void InitUI() override;
    void OnValueChanged(int tab);
    void Show(const Rec<TuJianInfo>& entry) override;
    void UpdateRedPoint() override;

    static Lookups::List<TuJianInfo> EntriesOf(int bigType);
    static bool GiftWaits(int bigType);
    static bool AnyGiftWaits();
    static constexpr int kTabs = 7;
    // Whether one waits in a book that opens from this one.
    static inline Hook<bool()> waitsInOtherBook;

private:
    Object* Tab(int bigType) const;
    Task OpenWhereAGiftWaits();
    void ScrollToGift();
    // Friends stand there in person.
    void ShowFriend(const TuJianInfo& entry, bool met);
    void ShowMerge(const std::string& itemId);

    Lookups::Groups<TuJianInfo> typeList;  // the families of the open tab
    int m_tab = 0;
    Ref<RecyclingList> m_list = Child("view/families");
    Ref<Object> m_page = Child("view/page");
};
