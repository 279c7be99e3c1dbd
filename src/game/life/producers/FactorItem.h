/*
 * Declares a producer that answers the questions of ProducerItem, such as who may come and what
 * work runs, from one record that CastleModel keeps and saves.
 */
#pragma once

#include "game/life/producers/CastleModel.h"
#include "game/life/producers/ProducerItem.h"

// A factory on the main map.
class FactorItem : public ProducerItem {
public:
    int TapHint() const override;
    // Starts to make something.
    void ClickCaiJi();

protected:
    const char* Ground() const override { return "yard"; }
    void Follow() override;
    void ShowState() override;
    void Tapped() override;
    void Save() const override { CastleModel::Instance().Save(); }
    Job Work() const override { return CastleStateInfo::JobOf(m_stateInfo); }
    void WorkOver() override;
    void WorkStopped() override;
    bool AwaitsBuilder() const override { return m_stateInfo->state == CastleStateInfo::NEEDJIANZAO; }
    int FullBuildTime() const override { return m_stateInfo->FullBuildTime(); }
    void BuildBegins() override;
    bool TakesRedWorker() const override;
    bool TakesStamina() const override { return true; }
    bool BuilderWorks() const override;

private:
    void ShowCaiJi();
    void Harvest();

    // Set by Follow(), which has to come first: BuilderWorks(), FullBuildTime() and others read it
    // without asking whether it is there.
    Rec<CastleStateInfo> m_stateInfo;
};
