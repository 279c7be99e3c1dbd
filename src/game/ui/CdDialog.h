#pragma once

#include <functional>

#include "game/ui/BaseDialog.h"

// Ways out of a long wait: pay, watch a video, buy a pack, or give the work up. It takes the price itself; the work's
// owner does the rest.
class CdDialog : public BaseDialog {
public:
    static constexpr int kLeastForVideo = 120, kLongWait = 5400;  // seconds
    int leastForVideo = kLeastForVideo;

    void InitUI() override;
    // Again with every second while it is open. A video is on offer as long as the work and its map allow one.
    void UpdateLeftTime(int leftTime, bool showWathTv = false);
    // The pack that finishes this work at once; it takes the video's place while the wait is very long.
    void SetFinishId(int finishid) { m_finishid = finishid; }
    void HideStopBtn();
    // What it is about
    void ShowWork(const std::string& picture);
    // Instead of offering help: words before the time
    void SetTitle(int text);
    // What the work will bring, when there is an event for that
    void ShowStars(int stars);

    void ClickJiaSu();
    void ClickVideo();
    void ClickFinishNow();
    void ClickStop();

    std::function<void()> callBackJiaSu;  // the wait is paid for
    std::function<void()> callBackVideo;  // a video was watched; the dialog is gone by then
    std::function<void()> callBackStop;
    std::function<void()> callFinishNow;

private:
    int m_leftTime = 0;
    int m_finishid = 0;
};
