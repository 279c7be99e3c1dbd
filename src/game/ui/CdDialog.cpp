/*
 * Shows the time left of a work and the ways out of it: pay, video, pack or stop. UpdateLeftTime
 * stores the seconds and decides anew each time which of video and pack is on offer. The Click
 * methods check Lasts() before they act, and paying and stopping also check that stored time is
 * left. What follows is up to the callbacks, which the dialog's opener sets and which may be
 * empty.
 */
#include "game/ui/CdDialog.h"

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "game/core/Texts.h"
#include "game/core/TimeUtil.h"
#include "game/net/AdManager.h"
#include "game/ui/QuestionDlg.h"
#include "game/ui/WaitPrice.h"

COMPONENT(CdDialog, BaseDialog, ClickJiaSu, ClickVideo, ClickFinishNow, ClickStop);

constexpr int kWatchVideo = 1030, kBuyPack = 1185, kFinishNow = 1011, kCoinsWillDo = 4056;
constexpr int kVideoTakes = 1200;

void CdDialog::InitUI() {
    At<Label>("view/goldjs").SetText(Texts::WithSprites(kCoinsWillDo));
}

void CdDialog::UpdateLeftTime(int leftTime, bool showWathTv) {
    m_leftTime = leftTime;
    At<Label>("view/words/time").SetText(TimeUtil::FormatTime(leftTime));
    // At most one of the two shows: with a pack set, 5401 seconds offer the pack and 5400 the
    // video, provided that one is allowed and the time reaches leastForVideo.
    bool pack = leftTime > kLongWait && m_finishid != 0, video = !pack && showWathTv && leftTime >= leastForVideo;
    Owner().Find("view/ways/finishnowBtn")->SetActive(pack);
    Owner().Find("view/ways/videoBtn")->SetActive(video);
    // From 1200 seconds up the button promises 20 minutes less; below that, as at 1199, it shows
    // kFinishNow instead.
    At<Label>("view/ways/videoBtn/row/text").SetText(leftTime < kVideoTakes ? Texts::Of(kFinishNow) : "-20m");
    Owner().Find("view/words/desc2")->SetActive(pack || video);
    At<Label>("view/words/desc2").SetText(Texts::Of(pack ? kBuyPack : kWatchVideo));
    int cost = WaitPrice::Of(leftTime);
    Owner().Find("view/goldjs")->SetActive(WaitPrice::InCoins());
    At<Image>("view/ways/payBtn/row/icon").SetPicture(WaitPrice::Icon());  // the day on which coins will do may end meanwhile
    Owner().Find("view/ways/payBtn/row/icon")->SetActive(cost > 0);
    At<Label>("view/ways/payBtn/row/text").SetText(cost > 0 ? ToText(cost) : Texts::Of(Texts::free));
    if (leftTime < 1 && !Closing())
        CloseAction();
}

void CdDialog::HideStopBtn() {
    for (const char* part : {"view/ways/stopBtn", "view/stopTf"})
        Owner().Find(part)->SetActive(false);
}

void CdDialog::ShowWork(const std::string& picture) { At<Image>("view/work").SetPicture(picture); }

void CdDialog::SetTitle(int text) { At<Label>("view/caitiao/title").SetText(Texts::Of(text)); }

void CdDialog::ShowStars(int stars) {
    Owner().Find("view/stars")->SetActive(stars > 0);
    At<Label>("view/stars/row/num").SetText("+" + ToText(stars));
}

void CdDialog::ClickJiaSu() {
    if (!Lasts() || m_leftTime <= 0)
        return;
    WaitPrice::Pay(*this, m_leftTime, [this] {
        if (callBackJiaSu)
            callBackJiaSu();
        CloseAction();
    });
}

void CdDialog::ClickVideo() {
    if (!Lasts())
        return;
    // The callback is copied, since the dialog closes below and may be gone when the video ends.
    AdManager::playRewardAds([watched = callBackVideo] {
        if (watched)
            watched();
        AdManager::GameBuryingPoint("959");
    }, {});
    CloseAction();
}

void CdDialog::ClickFinishNow() {
    // The dialog stays open here: it goes when the callback closes it or the time reported falls
    // below 1.
    if (Lasts() && callFinishNow)
        callFinishNow();
}

void CdDialog::ClickStop() {
    constexpr int kStartsOver = 92950, kStop = 1020;
    if (!Lasts() || m_leftTime <= 0)
        return;
    // The question may outlast the dialog or the work, so it holds a Ref and checks everything
    // again once it is answered.
    auto stop = [self = Ref<CdDialog>(this)] {
        if (!self || !self->Lasts() || self->m_leftTime <= 0)
            return;
        if (self->callBackStop)
            self->callBackStop();
        self->CloseAction();
    };
    QuestionDlg::Warn(Texts::areYouSure, Texts::Of(kStartsOver), Texts::back, kStop, stop);
}
