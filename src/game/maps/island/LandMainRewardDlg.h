#pragma once

#include "game/ui/BaseDialog.h"

// For whoever has done all main tasks of an island: a gift, and a treasure ship for money. Who closes it takes the gift along.
class LandMainRewardDlg : public BaseDialog {
public:
    // With the last task. Islands that open part by part need no further praise; the others show what was done.
    static void QueueWhenAllDone();
    void InitUI() override;
    void PanelInit() override;
    void ClickGetBtn();
    void CickGrayGetBtn();
    void ClickBuyBtn();
    void ClickCloseEvent();

private:
    void UpdateBtn();
};
