#pragma once

#include "engine/widgets/RecyclingList.h"
#include "game/book/PictureBook.h"
#include "game/core/GameModelManager.h"

// The picture book of an island, with the prize for a full one.
class IsolaAtlasPanel : public PictureBook {
public:
    // The dialog that opens it is shown again afterwards.
    static void Open(int island, const std::string& enterDlgPath = "");
    void InitUI() override;
    void Show(const Rec<TuJianInfo>& entry) override;
    void UpdateRedPoint() override { ShowProgress(); }

    int activityId = 0;  // none: of this island
    std::string enterDlgPath;

protected:
    using Rows = GameModelManager::List<TuJianInfo>;
    void UpdatePanel(const Rows& rows);
    void ShowProgress();
    static bool Waits(const Rec<TuJianInfo>& entry);

private:
    GameModelManager::Groups<TuJianInfo> m_families;
    Ref<RecyclingList> m_list = Child("view/families");
};
