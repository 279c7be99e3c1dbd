#pragma once

#include "engine/widgets/RecyclingList.h"
#include "game/life/book/PictureBook.h"
#include "game/life/book/TuJianTypeItem.h"

// The picture book of the coast that is being built: what is merged for it, line by line.
class SeaboardBookPanel : public PictureBook {
public:
    void InitUI() override;
    void Show(const Rec<TuJianInfo>& entry) override;
    void UpdateRedPoint() override;

    static bool GiftWaits();

private:
    static Lookups::List<TuJianInfo> Entries();

    Lookups::Groups<TuJianInfo> m_families;
    Ref<RecyclingList> m_list = Child("view/families");
};
