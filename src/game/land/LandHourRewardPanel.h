#pragma once

#include "game/land/LimitItemModel.h"
#include "game/ui/BaseDialog.h"

// What an item may give today or another day, how many presents it still has, and when the next one comes.
class LandHourRewardPanel : public BaseDialog {
public:
    // Without a record it tells of an item that the player doesn't have yet.
    void SetLimitInfo(const Rec<HourLimiInfo>& row, const Rec<LimitItemInfo>& info);
};
