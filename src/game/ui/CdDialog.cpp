#include "game/ui/CdDialog.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/net/AdManager.h"

COMPONENT(CdDialog, BaseDialog, ClickJiaSu, ClickVideo, ClickFinishNow, ClickStop);

constexpr int kWatchVideo = 1030, kBuyPack = 1185, kFree = 430;
constexpr int kCoinsForGem = 5;

// On some days coins end a wait too.
static bool CoinsCount() { return GameData::Instance().isOpenGoldAct == 1; }

static int CostOf(int leftTime) { return CommonUtils::GetCostByTime(leftTime) * (CoinsCount() ? kCoinsForGem : 1); }

void CdDialog::InitUI() {
    Owner().Find("view/goldjs")->SetActive(CoinsCount());
    Owner().Find("view/ways/payBtn/row/icon")->Get<Image>()->SetPicture(CoinsCount() ? "itemIcon/2015" : "itemIcon/2075");
    // The sand runs down, then the glass is turned.
    Object* glass = Owner().Find("view/shalou");
    Sequence turn = Sequence::On(glass);
    turn.Append(RotateTo(glass, -180, 0.8f).SetEase(Ease::InOutCubic)).Wait(2.2f).SetLoops(-1);
}

void CdDialog::UpdateLeftTime(int leftTime, bool showWathTv) {
    m_leftTime = leftTime;
    TextAt("view/time")->SetText(TimeUtil::FormatTime(leftTime));
    bool pack = leftTime > kLongWait && m_finishid != 0, video = !pack && showWathTv && leftTime >= kLeastForVideo;
    Owner().Find("view/ways/finishnowBtn")->SetActive(pack);
    Owner().Find("view/ways/videoBtn")->SetActive(video);
    Owner().Find("view/desc2")->SetActive(pack || video);
    TextAt("view/desc2")->SetText(CommonUtils::SetLanguageText(pack ? kBuyPack : kWatchVideo));
    int cost = CostOf(leftTime);
    Owner().Find("view/ways/payBtn/row/icon")->SetActive(cost > 0);
    TextAt("view/ways/payBtn/row/text")->SetText(cost > 0 ? ToText(cost) : CommonUtils::SetLanguageText(kFree));
    if (leftTime < 1 && !Closing())
        CloseAction();
}

void CdDialog::HideStopBtn() { Owner().Find("view/ways/stopBtn")->SetActive(false); }

void CdDialog::ClickJiaSu() {
    if (Closing() || m_leftTime <= 0)
        return;
    const PlayInfo& player = *GameData::Instance().playInfo;
    int cost = CostOf(m_leftTime);
    auto pay = [self = Ref<CdDialog>(this), cost, coins = CoinsCount()] {
        if (self && !self->Closing())
            self->Pay(cost, coins);
    };
    if (CoinsCount() ? player.CoinIsEngough(cost, pay) : player.MoneyIsEngough(cost))
        pay();
}

void CdDialog::Pay(int cost, bool coins) {
    auto& game = GameData::Instance();
    if (coins) {
        game.playInfo->gold -= cost;
        game.playInfo.Save();
        game.playInfoCtl.AddCoin(-cost);
    } else if (cost > 0) {
        game.playInfoCtl.AddPlayInfoDiamond(-cost);
        game.playInfoCtl.AddDiamond(-cost);
    }
    Sounds::Play("time_boost");
    if (callBackJiaSu)
        callBackJiaSu();
    CloseAction();
}

void CdDialog::ClickVideo() {
    if (Closing())
        return;
    AdManager::playRewardAds([watched = callBackVideo] {
        if (watched)
            watched();
        AdManager::GameBuryingPoint("959");
    }, {});
    CloseAction();
}

void CdDialog::ClickFinishNow() {
    if (!Closing() && callFinishNow)
        callFinishNow();
}

void CdDialog::ClickStop() {
    if (Closing() || m_leftTime <= 0)
        return;
    if (callBackStop)
        callBackStop();
    CloseAction();
}
