#pragma once

#include "engine/widgets/RecyclingList.h"
#include "engine/widgets/Toggle.h"
#include "game/book/TuJianTypeItem.h"
#include "game/core/Hooks.h"
#include "game/ui/BaseDialog.h"

// The picture book: everything that the player has met, family by family, with coins for each first meeting. It opens
// where a gift waits.
class TuJianDialog : public BaseDialog {
public:
    void InitUI() override;
    void ScaleView() override;
    void OnValueChanged(int tab);
    // Opens an entry on the right page.
    void Show(const Rec<TuJianInfo>& entry);
    void UpdateRedPoint();

    static GameModelManager::List<TuJianInfo> EntriesOf(int bigType);
    static bool GiftWaits(int bigType);
    static bool AnyGiftWaits();
    static constexpr int kTabs = 7;
    // What the zoo and the islands know of an item: 1 a gift waits, 2 it has been taken.
    static inline Hook<int(const std::string& itemId)> otherBooks;

private:
    Object* Tab(int bigType) const;
    Task OpenWhereAGiftWaits();
    void ScrollToGift();
    // Friends stand there in person.
    void ShowFriend(const TuJianInfo& entry, bool met);
    void ShowMerge(const std::string& itemId);

    GameModelManager::Groups<TuJianInfo> typeList;  // the families of the open tab
    int m_tab = 0;
    Ref<RecyclingList> m_list = Child("view/families");
    Ref<Object> m_page = Child("view/page");
};
