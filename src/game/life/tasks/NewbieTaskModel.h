#pragma once

#include "game/core/Saved.h"
#include "game/core/rows/NewbieTaskInfo.h"
#include "game/life/tasks/Goals.h"

struct NewbieStateInfo {
    bool _taskAllComplete = false;  // the gift at the end has been taken
    std::vector<Rec<NewbieTaskInfo>> m_newbieTaskList;
    RECORD(NewbieStateInfo, _taskAllComplete, m_newbieTaskList);
};

// The tasks of the first levels: every one is there from the start, a page a level, and a gift waits behind them all.
class NewbieTaskModel : public Goals {
public:
    static constexpr int pages = 7;

    static NewbieTaskModel& Instance();

    Saved<Rec<NewbieStateInfo>> newbieStateInfo{
        "NewbieStateInfo", WhenMissing::CreateEmpty, {4, "newbieStateInfo", "", WhenAbsent::Clear}};

    // The gift counts too.
    int GetRewardNum() const override;
    int TextOf(const Goal& goal) const override;
    // What helps to do it
    static int HintOf(const Goal& goal);
    List Page(int level) const;
    bool taskAllComplete() const { return newbieStateInfo->_taskAllComplete; }
    bool GiftWaits() const;
    // True once, for whoever hands it over.
    bool SetTaskCom();
    void InitNewbieList();

private:
    NewbieTaskModel();
    List Tasks() const override;
    int ActionOf(const Goal& goal) const override;
    const std::map<int, Ways>& Places() const override;
    void Save() override { newbieStateInfo.SaveSoon(); }
};
