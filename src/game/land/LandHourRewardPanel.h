#pragma once

#include "game/land/LimitItemModel.h"
#include "game/ui/BaseDialog.h"

// What an item may give today or another day, how many presents it still has, and when the next one comes.
class LandHourRewardPanel : public BaseDialog {
public:
    void SetLimitInfo(const Rec<HourLimiInfo>& row, const Rec<LimitItemInfo>& info);
};
