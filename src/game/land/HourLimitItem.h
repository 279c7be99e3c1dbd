#pragma once

#include "game/land/DailyItem.h"
#include "game/land/LimitItemModel.h"

// A friendly thing from far away. Its row tells what it may give, and for how many days.
class HourLimitItem : public DailyItem {
protected:
    void Remember() override;
    bool Remembers() const override { return bool(_limitItemInfo); }
    void Forget() override { LimitItemModel::Instance().RemoveLimitInfo(std::exchange(_limitItemInfo, nullptr)); }
    std::string Present() const override;
    bool IsSpent() const override { return _limitItemInfo->changTimes >= _hourlimitInfo->lastsdays; }
    void Taken() override;
    void ShowPresents() const override;

private:
    Rec<LimitItemInfo> _limitItemInfo;
    Rec<HourLimiInfo> _hourlimitInfo;
};
