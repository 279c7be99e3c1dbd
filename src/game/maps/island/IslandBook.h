#pragma once

#include "engine/widgets/RecyclingList.h"
#include "game/core/Tables.h"
#include "game/life/book/PictureBook.h"

// The picture book of an island, with the prize for a full one.
class IsolaAtlasPanel : public PictureBook {
public:
    static void Open(int island);
    static int NameOf(int island) { return 100000 + island; }  // a text
    void InitUI() override;
    void Show(const Rec<TuJianInfo>& entry) override;
    void UpdateRedPoint() override { ShowProgress(); }

    int activityId = 0;  // none: of this island

protected:
    using Rows = Lookups::List<TuJianInfo>;
    void UpdatePanel(const Rows& rows);
    void ShowProgress();

private:
    Lookups::Groups<TuJianInfo> m_families;
    Ref<RecyclingList> m_list = Child("view/families");
};
