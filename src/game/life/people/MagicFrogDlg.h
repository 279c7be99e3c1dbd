#pragma once

#include "game/life/people/LastFrogModel.h"
#include "game/ui/BaseDialog.h"

// What an enchanted frog or snail may turn into, and how long until it does so again. A tap on a meal tells what it gives.
class MagicFrogDlg : public BaseDialog {
public:
    void InitUI() override;

    Rec<LastFrogInfo> m_lastFrogInfo;

private:
    void InitItems();
    void ClickItemBtn(const SpecialOrderInfo& meal, Object* item);

    Ref<Object> rewardTips = Child("view/rewardTips");
};
