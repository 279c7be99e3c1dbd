#pragma once

#include "game/maps/island/LandActivityInfo.h"
#include "game/ui/BaseDialog.h"

// A main task of an island is done. A tap takes what it gives, and its story goes on.
class LandMainTaskComplete : public BaseDialog {
public:
    static void Queue(const Rec<LandMainTaskState>& task);
    void InitUI() override;
    void ClickBtnEvent();

    Rec<LandMainTaskState> m_maintaskstate;
};
