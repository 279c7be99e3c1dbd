#pragma once

#include "game/life/producers/StatueModel.h"
#include "game/ui/BaseDialog.h"

// A statue that rests: its stars, what it may give, and ways to wake it at once.
class StatueUpGradeDialog : public BaseDialog {
public:
    void InitUI() override;
    void UpdateState(const Rec<StatueStateInfo>& info) { m_stateInfo = info; }

    void OpenCostPanel();
    void CloseCostPanel();
    void ClickBtnEvent();
    void ClickRedBtn();
    void ClickRewardItem();
    void ClickHowtoUp();
    void ClickRewardDesc();
    void ClickGift(const std::string& itemId);

    std::function<void()> callBackClickEvent;     // it is paid for
    std::function<void()> callBackClickRedEvent;  // a red worker shall help

private:
    void ShowStars();
    void ShowGifts();
    void ShowNext();
    void ShowSleepers();
    void ShowLuck(const char* path, int text, int luck);
    void ShowFood();
    Task CountDown();
    void UpdateTimeTf(int leftTime);

    Rec<StatueStateInfo> m_stateInfo;
};
