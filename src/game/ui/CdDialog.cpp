#include "game/ui/CdDialog.h"

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"

COMPONENT(CdDialog, BaseDialog, ClickJiaSu, ClickStop);

void CdDialog::UpdateLeftTime(int leftTime) {
    m_leftTime = leftTime;
    Owner().Find("view/time")->Get<Label>()->SetText(TimeUtil::FormatTime(leftTime));
    int cost = CommonUtils::GetCostByTime(leftTime);
    Owner().Find("view/payBtn/row/icon")->SetActive(cost > 0);
    Owner().Find("view/payBtn/row/text")->Get<Label>()->SetText(cost > 0 ? ToText(cost) : CommonUtils::SetLanguageText(430));
    if (leftTime < 1 && !Closing())
        CloseAction();
}

void CdDialog::HideStopBtn() { Owner().Find("view/stopBtn")->SetActive(false); }

void CdDialog::ClickJiaSu() {
    if (Closing() || m_leftTime <= 0)
        return;
    auto& game = GameData::Instance();
    int cost = CommonUtils::GetCostByTime(m_leftTime);
    if (!game.playInfo->MoneyIsEngough(cost))
        return;
    if (cost > 0) {
        game.playInfoCtl.AddPlayInfoDiamond(-cost);
        game.playInfoCtl.AddDiamond(-cost);
    }
    if (callBackJiaSu)
        callBackJiaSu();
    CloseAction();
}

void CdDialog::ClickStop() {
    if (Closing() || m_leftTime <= 0)
        return;
    if (callBackStop)
        callBackStop();
    CloseAction();
}
