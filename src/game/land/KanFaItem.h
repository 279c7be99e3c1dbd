#pragma once

#include <vector>

#include "engine/anim/Figure.h"
#include "game/board/BaseItem.h"
#include "game/board/CountTimeScript.h"
#include "game/core/KanFaModel.h"
#include "game/core/PlayInfo.h"

// A tree or a rock. Each of its steps costs stamina and keeps a worker busy for a while, then gives what it has dropped;
// after the last one it leaves its cell, or leaves something behind.
class KanFaItem : public BaseItem {
public:
    void OnCreate() override;
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    void ClickPrefaItem() override;
    int TapHint() const override;
    // It leaves the board.
    void GoBackWork();
    void DestroyPanel();

    // Starts the next step.
    void ClickCaiJi();

private:
    // Rows and record
    void GetNexInfo();
    void UpdateKanfaInfo();
    int StepTime() const;
    bool IsLastStep() const { return m_kanFaSateInfo->step >= int(m_kanfaList.size()); }
    void Save() const { KanFaModel::Instance().kanFaList.SaveSoon(); }

    // Work
    void ShowCaiJITips();
    void RefreshLeftTime();
    void ShowWorker(const char* clip);
    void ShowTimeCount();
    void PlayAniOver();
    void ClickStop();
    void FreeWorker();

    // Harvest
    void createItems();
    void HarvestComplete();
    void YuanDifun();

    Rec<KanFaStateInfo> m_kanFaSateInfo;
    std::vector<Rec<KanFaInfo>> m_kanfaList;  // by step
    Rec<KanFaInfo> m_nextInfo;                // of the step to be worked next; after the last one its row stays
    Rec<WorkerInfo> m_worker;                 // who is busy with it
    Ref<Figure> workSpineAni;
    Ref<CountTimeScript> m_countTime;
};
