#pragma once

#include "game/ui/BaseDialog.h"
#include "game/ui/Rewards.h"

// Hands over what the player has won or bought. It is theirs from the moment the dialog is filled; closing it sends
// everything to its place, and a costume is tried on first.
class NewGetRewardDlg : public BaseDialog {
public:
    void InitRewardPanel(const std::vector<ItemReawrdInfo>& itemReawrdInfos, std::function<void()> closeback);
    void ScaleView() override;
    void OnResize() override;
    void DoMoveView() override;
    void ClickCloseEvent();

private:
    void Hang(Object& cells) const;
    void CallPlane(const Rec<FeiJiInfo>& delivery);

    std::vector<ItemReawrdInfo> _itemRewardInfos;
    int _dressid = 0;
    std::function<void()> clickClosecallback;
};
