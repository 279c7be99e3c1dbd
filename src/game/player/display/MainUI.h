#pragma once

#include "engine/draw/Label.h"
#include "game/player/display/BaseMainUI.h"
#include "game/story/Stories.h"
#include "game/ui/PopupQueue.h"

// The main map's display. While it is there, stamina comes back, a point at a time up to the player's limit. Its sources
// go by concern: life and buttons, _counters, _tick, _popups,
// _arrows.
class MainUI : public BaseMainUI {
public:
    // Popups of its own
    static constexpr int kStory = Stories::popup, kLevelUp = 3, kRewards = 101;

    void OnCreate() override;
    void OnFirstFrame() override;
    void OnShow() override;
    void OnHide() override;
    void ClickSettingBtn();
    void ClickAddTiLi();
    void OpenNengliangShow();
    void ClickAddNengliang();
    void ClickWorkers();
    void ClickAddWorker();
    // To the orders, which give most of the energy.
    void ShowJianTou();
    // What has come back while nobody counted.
    static void RefreshLeftTime();

protected:
    void UpdateCounters() override;
    void EachSecond() override;

private:
    void Hear(bool on);

    // Counters
    void ShowTiLi();
    void ShowWorkers();
    void UpdateWorkerBox();
    void ResetWorkState(const EventData&);
    void OpenTiliShowEvent(const EventData&);
    void OnUpdateOpenFun(const EventData& event);
    void UpdateOpenFun();

    // Once a second
    static int64_t UpdateTiLi();
    static int64_t UpdateInfiniteTiliTime();

    // Popups
    void OpenLevelUp();
    void ResumeStories();
    void PlayStoryEvent(const EventData& event);
    void OnCloseLevelUpEvent(const EventData&);

    // Arrows
    void ShowSoon(const char* button, float seconds);
    void ShowTiliTips(const EventData&);
    void ShowWhatLeadsOn();

    Ref<PopupQueue> m_popups;
    Ref<Object> workBox = Child("workbox");
    Ref<Label> workers = Child("workbox/num");
    Ref<Label> tili = Child("tilibox/num");
    Ref<Label> freshTiLi = Child("tilibox/fresh/time");
    Ref<Label> nengLiang = Child("powBox/num");
    Ref<Label> gold = Child("goldBox/num");
    Ref<Label> zuanShi = Child("zuanshi/num");
};
