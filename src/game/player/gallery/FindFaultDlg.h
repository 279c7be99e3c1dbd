#pragma once

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/widgets/ScrollView.h"
#include "game/core/EventManager.h"
#include "game/player/gallery/GalleryScreen.h"

// The gallery: on its wall hang the chapters of one picture game, and three tabs lead from game to game. A chapter's
// painting gets its colours as stars are won.
class FindFaultDlg : public GalleryScreen {
public:
    void OnShow() override;
    void OnHide() override;
    void OnFirstFrame() override;
    void OnResize() override;

    void ChosePanel(int type);
    void ClickChapterItem(int chapter);
    void ClickBox(int chapter);  // the chest of a chapter
    void ClickView();
    void ClickHome();

    int curPanel = 1;

private:
    void ShowCoins(const EventData& = {});
    void LeaveRoom();
    void UpdateRedPoint();
    void InitPanel();
    void UpdateChapterItem(Object& card, int chapter);
    void ShowLock(Object& card, int chapter);
    void ShowBox(Object& card, int chapter);
    void CreateWaitItem();
    void ShowKeepsakes();
    void ShowTips(Object& box, int chapter);
    void GetReward(int chapter);
    void EnterToLevelPanel(int chapter);
    void HangCards();
    void SettleOn(float offset);
    void ShowGuideStep();
    int FirstSight() const;

    Ref<Object> m_model, m_content = Child("view/content");
    Ref<ScrollView> m_wall = Child("view");
    Ref<Object> m_tips = Child("rewardTips");
};
