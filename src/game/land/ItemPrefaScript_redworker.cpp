#include <algorithm>
#include <set>

#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/land/GuideDlg.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemPrefaScript.h"
#include "game/land/RedWorkerItem.h"
#include "game/ui/UseRedWorkerNotenough.h"

// Event objects that build themselves take no help.
static bool TakesRedWorker(const ItemInfo& item) {
    static const std::set<std::string> kAlone{"67", "69", "74", "75", "81"};
    return !kAlone.contains(item.itemType);
}

// The sites that would take the one in hand blink.
void ItemPrefaScript::SelectRedWorkEvent(bool held) {
    if (m_buildInfo && TakesRedWorker(*m_itemInfo))
        Mark(held ? Look::Blink : Look::Normal);
}

// What both lose is saved at once; then the clock runs down before everybody's eyes.
bool ItemPrefaScript::UseRedWorker(const Rec<RedWorkerInfo>& worker) {
    Object* helper = m_buildInfo && worker ? ItemCreateManager::Instance()->GetItemByLocal(worker->localPos) : nullptr;
    if (!helper || !TakesRedWorker(*m_itemInfo))
        return false;
    DestroyPanel();
    if (m_buildInfo->state == BuildInfo::Waiting) {
        m_buildInfo->leftTime = GameData::Instance().GetBuildTime(m_buildInfo->leftTime);
        m_buildInfo->currentTime = Clock::Now();
        m_buildInfo->state = BuildInfo::Running;
    }
    int before = m_buildInfo->Left();
    m_buildInfo->leftTime = std::max(0, m_buildInfo->leftTime - worker->leftTime);
    BuildModel::Instance().m_buildList.SaveSoon();
    helper->Send("StartWorker", RedWorkerItem::Job{m_tileInfo->localPos, before});
    Sounds::Play("time_boost");
    RunDown(before, helper);
    return true;
}

void ItemPrefaScript::ClickUseRedWork() {
    int time = GameData::Instance().GetBuildTime(m_buildInfo->leftTime);
    if (auto worker = GameData::Instance().playInfoCtl.GetRedWorkByTime(time)) {
        UseRedWorker(worker);
        return;
    }
    auto* question = DialogManager::Open<UseRedWorkerNotenough>("UseRedWorkerNotenough");
    if (!question)
        return;
    question->UpdateTime(time);
    question->callBackClickEvent = [self = Ref<ItemPrefaScript>(this)] {
        if (self)
            self->UseRedWorker(GameData::Instance().playInfoCtl.GetRedWorkLongTime());
    };
}

void ItemPrefaScript::RunDown(int before, Ref<Object> helper) {
    if (m_countDown)
        m_countDown->End();
    HideItemTips();
    CountTimeScript::RunDown(&Owner(), before, m_buildInfo->Left(), [this, helper] {
        if (m_buildInfo->Left() < 1)
            buildSuccess();
        else
            ShowCountTime();
        GuideDlg::StepDone(GuideDlg::RedWorkers, 2);
        if (helper) {
            helper->SetActive(true);
            helper->Send("workComplete", Owner().Position());
        }
    });
}
