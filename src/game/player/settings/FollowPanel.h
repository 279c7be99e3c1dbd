#pragma once

#include "game/core/ProgressRecords.h"
#include "game/ui/BaseDialog.h"

// Invites to one of the pages where players meet, and thanks whoever follows it with a gift, once.
class FollowPanel : public BaseDialog {
public:
    void InitUI() override;
    void ClickFollow();
    void CickBtnCloseEvent();

    FollowType paneltype = FollowType::FB;

private:
    void ShowRewards();
    void Claim();

    bool m_thanksWait = false;  // and the button gives them
};
