#pragma once

#include "game/life/producers/FarmModel.h"
#include "game/life/producers/ProducerItem.h"

struct EventData;

// A field on the main map. It takes one cell and no part in what the large producers show: its own picture tells how it
// stands.
class FarmItem : public ProducerItem {
public:
    void OnCreate() override;
    int TapHint() const override;
    bool LacksWorker() const override;
    void GoBackWork();
    // What the orders ask for grows here: points at a ripe one.
    void ShowJianTouGuide();
    // Stamina and a worker to clear it away.
    void ClickCaiJi();

protected:
    const char* Ground() const override { return ""; }
    void ShowLook() override;
    void Follow() override;
    void ShowState() override;
    void Tapped() override;
    void Save() const override { FarmModel::Instance().Save(); }
    Job Work() const override { return FarmStateInfo::JobOf(m_stateInfo); }
    void WorkOver() override;
    bool TakesRedWorker() const override { return false; }
    bool TakesStamina() const override { return m_stateInfo && m_stateInfo->state == FarmStateInfo::Withered; }
    bool BuilderWorks() const override { return m_stateInfo->state == FarmStateInfo::Clearing; }

private:
    void ReduceTime(const EventData&);
    void OnFunctionOpen(const EventData&);
    void Harvest();
    void ShowChanChuUI();

    Rec<FarmStateInfo> m_stateInfo;
    Ref<Object> m_worker;  // who clears it away
};
