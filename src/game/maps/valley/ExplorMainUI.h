#pragma once

#include "engine/draw/Label.h"
#include "game/maps/valley/ExplorTables.h"
#include "game/player/display/BaseMainUI.h"

// The display over the valley: the explorers' stamina, coins, gems and keys, the tasks with their stories, and the buttons of the
// expedition. It sees to it that the end is told and nobody stays behind.
class ExplorMainUI : public BaseMainUI {
public:
    void OnFirstFrame() override;
    void OnShow() override;
    void OnHide() override;

    void ClickTask(int taskid);
    void ClickShowTaskEvent();
    void ClickTrack();
    void ClickSprintBtnEvent();
    void ClickTuJianEvent();
    void ClickSearchBtnEvent();
    void ClickTiLi() { OpenStrengthShop(); }
    void ClickYaoShi();
    void ClickJumpBtn();
    void OnClickedSetBtn();

protected:
    void UpdateCounters() override;

private:
    void Hear(bool on);
    void OnBookEvent(const EventData&) { UpdateCounters(); }
    void TaskIsComplete(const ExplorTaskConfig& task);
    void OpenStoryDlg(int storyid);
    void OpenAllaskComplete();
    void InitTaskList();
    void ShowTime(const char* path, int64_t end);
    Task TickTime();
    bool CheckGameIsOver();

    bool m_toldEnd = false;
    int m_search = 0;  // whom the search button shows next
    Ref<Text> tilitf = Child("tilibox/num"), tilifreshtf = Child("tilibox/fresh/time"), goldtf = Child("goldBox/num"),
              diamondtf = Child("zuanshi/num"), keytf = Child("lock/num");
};
