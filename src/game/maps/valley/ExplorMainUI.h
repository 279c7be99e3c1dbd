#pragma once

#include "engine/draw/Label.h"
#include "game/maps/valley/ExplorSceneItem.h"
#include "game/player/display/BaseMainUI.h"

// The display over the valley: the explorers' stamina, coins, gems and keys, the tasks with their stories, and the buttons of the
// expedition. It sees to it that the end is told and nobody stays behind.
class ExplorMainUI : public BaseMainUI {
public:
    void OnFirstFrame() override;
    void OnShow() override;
    void OnHide() override;
    void OnUpdate() override;

    void ClickTask(int taskid);
    void ClickShowTaskEvent();
    void ClickTrack();
    void ClickSprintBtnEvent();
    void ClickTuJianEvent();
    void ClickSearchBtnEvent();
    void ClickTiLi() { OpenStrengthShop(); }
    void ClickYaoShi();
    void ClickJumpBtn();
    void ClickTaskFlag();
    void OnClickedSetBtn();

protected:
    void UpdateCounters() override;
    void EachSecond() override;

private:
    void Hear(bool on);
    void OnBookEvent(const EventData&) { UpdateCounters(); }
    void OnEventEnds(const EventData& event);
    void TaskIsComplete(const ExplorTaskConfig& task);
    void OpenStoryDlg(int storyid);
    void OpenAllaskComplete();
    void InitTaskList();
    // An arrow leads to a thing for which everything is there. It stays for some seconds.
    void PointAt(ExplorSceneItem& thing);
    void TurnArrow();
    void ShowKeys();  // won in many ways, each of which pays at a moment of its own
    void ShowTime(const char* path, int64_t end);
    Task LeaveInTime();
    bool CheckGameIsOver();

    bool m_toldEnd = false;
    Ref<ExplorSceneItem> m_wanted;  // at which the arrow points
    int m_search = 0;  // whom the search button shows next
    TaskRef m_leaving;
    Ref<Object> m_flag = Child("taskflag");
    Ref<Label> tilitf = Child("tilibox/num"), tilifreshtf = Child("tilibox/fresh/time"), goldtf = Child("goldBox/num"),
              diamondtf = Child("zuanshi/num"), keytf = Child("lock/num");
};
