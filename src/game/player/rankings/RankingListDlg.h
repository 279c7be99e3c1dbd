#pragma once

#include "engine/widgets/RecyclingList.h"
#include "engine/widgets/Toggle.h"
#include "game/player/rankings/RankingListDataCtl.h"
#include "game/player/rankings/RankingListItem.h"
#include "game/ui/BaseDialog.h"

// How players compare: a tab for each ranking that the player has come to, its best players, and the player's own place
// pinned below them.
class RankingListDlg : public BaseDialog {
public:
    void AwakeUI() override;
    void PanelInit() override;
    void InitUI() override;
    void OnValueChanged(int value);
    void ClickRetry();
    void ClickHelp();

private:
    void Ask();
    void UpdatePanel();
    void ShowNote(int text);
    Rec<RankingListServerRankInfo> Own() const;

    int type = 0;
    Ref<Object> m_tabs = Child("view/tabs/column");
    Ref<RecyclingList> m_list = Child("view/list");
    Ref<RankingListItem> userItem = Child("view/userItem");
    Ref<Object> m_note = Child("view/note");
    Ref<Object> m_tips = Child("view/tips");
};
