#pragma once

#include "game/life/producers/ProducerItem.h"
#include "game/life/producers/StatueModel.h"

class StatueUpGradeDialog;

// A statue on the main map. Four parts are brought to it, a worker builds it, and from then on it gives presents every few
// hours; whatever of its family is dropped on it makes it shine brighter.
class DiaoXiangItem : public ProducerItem {
public:
    void OnCreate() override;
    int TapHint() const override;
    bool NeedsRoom() const override { return m_info->state == StatueStateInfo::INREWARD; }  // its presents wait in it at first
    bool Wants(const ItemInfo& food) const override;
    bool Swallow(BaseMoveCtl& item) override;

    // While one is still under clouds, whoever has a part for it hears so.
    static bool TellOfClouds(const std::string& statueId);
    // Makes it give its presents.
    void ClickCaiJi();

protected:
    void Follow() override;
    void ShowState() override;
    void Tapped() override;
    Job Work() const override { return StatueStateInfo::JobOf(m_info); }
    void Save() const override { StatueModel::Instance().Save(); }
    bool TakesRedWorker() const override;
    bool TakesStamina() const override;
    bool BuilderWorks() const override { return m_info->state == StatueStateInfo::INCREATE; }
    void WorkOver() override;
    void WorkStopped() override;
    bool AwaitsBuilder() const override { return m_info->state == StatueStateInfo::WAITCREATE; }
    void BuildBegins() override { StatueModel::Instance().Build(m_info); }
    const char* Ground() const override { return "plinth"; }

private:
    void OnPartsChanged(const struct EventData&);
    void ShowCollecting();
    std::string CostText() const;
    bool TakePart(BaseMoveCtl& item);
    void Eat(const ItemInfo& food);
    void BuildComplete();
    void ShowCaiJi();
    void Harvest();
    void CdComplete(bool isPaid = false);
    Task LeadHere(bool atOnce);
    void ShowUpgrade();
    void SendAnimals();

    Rec<StatueStateInfo> m_info;
    Ref<StatueUpGradeDialog> m_upgrade;
};
