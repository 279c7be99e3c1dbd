#pragma once

#include "game/core/PlayInfo.h"
#include "game/ui/BaseDialog.h"

// The looks that the player owns for one of the map's sights. A tap puts one on at once.
class DecorateDlg : public BaseDialog {
public:
    void InitUI() override;
    void OnDestroy() override;

    int type = 0;
    std::function<void()> closed;

private:
    void AddRow(const Rec<AoxianDecorateInfo>& look);
    void Choose(const Rec<AoxianDecorateInfo>& look);
    void SetTitle(const std::string& path);
};
