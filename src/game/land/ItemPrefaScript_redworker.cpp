/*
 * Shortens the wait at a building site by spending a red worker on it. A worker dropped on the
 * site (TakeIn) and one picked through the help dialog (ClickUseRedWork) both end in UseRedWorker.
 * That cuts the site's time, saves, sends the helper to work and starts RunDown, whose end either
 * completes the building or returns to the ordinary countdown. m_helper is held from then until
 * SendHelperBack.
 */
#include <algorithm>
#include <set>

#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/sound/Sounds.h"
#include "game/board/BaseMoveCtl.h"
#include "game/core/GameData.h"
#include "game/land/GuideDlg.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/ItemPrefaScript.h"
#include "game/land/RedWorkerItem.h"
#include "game/land/UseRedWorkerNotenough.h"

// What an event's players build themselves takes no help from outside, nor does some of what workers build for it.
bool ItemPrefaScript::WantsRedWorker() const {
    static const std::set<std::string> kNotHurried{"83", "222", "223", "224"};
    return m_buildInfo && NeedsWorker() && !kNotHurried.contains(m_itemInfo->itemType);
}

// The sites that would take the one in hand blink.
void ItemPrefaScript::SelectRedWorkEvent(bool held) {
    if (WantsRedWorker())
        Mark(held ? Look::Blink : Look::Normal);
}

bool ItemPrefaScript::TakesIn(const BaseMoveCtl& dropped) const {
    return WantsRedWorker() && dropped.Owner().Get<RedWorkerItem>();
}

void ItemPrefaScript::TakeIn(BaseMoveCtl& dropped) {
    if (!UseRedWorker(dropped.Owner().Get<RedWorkerItem>()->Record()))
        dropped.MoveToEndPos(true);
}

// What both lose is saved at once; then the clock runs down before everybody's eyes.
bool ItemPrefaScript::UseRedWorker(const Rec<RedWorkerInfo>& worker) {
    m_runDown.Complete();
    // Without a site record, a worker or an object on the worker's cell this gives up before the
    // site's record is touched, and TakeIn moves the dropped one back.
    Object* helper = m_buildInfo && worker ? ItemCreateManager::Instance()->GetItemByLocal(worker->localPos) : nullptr;
    if (!helper)
        return false;
    DestroyPanel();
    // A waiting site is started first, so that the time taken off below counts against a running
    // clock.
    if (m_buildInfo->state == BuildInfo::Waiting) {
        m_buildInfo->leftTime = BuildTime(m_buildInfo->leftTime);
        m_buildInfo->currentTime = Clock::Now();
        m_buildInfo->state = BuildInfo::Running;
    }
    int before = m_buildInfo->Left();
    // The old remainder was read above because RunDown starts from it. A leftTime of 600 and a
    // worker of 200 leave 400; a worker of 900 leaves 0, not -300.
    m_buildInfo->leftTime = std::max(0, m_buildInfo->leftTime - worker->leftTime);
    Board().Sites().Save();
    helper->Send("StartWorker", RedWorkerItem::Job{m_tileInfo->localPos, before});
    Sounds::Play("time_boost");
    m_helper = helper;
    RunDown(before);
    return true;
}

void ItemPrefaScript::ClickUseRedWork() {
    // The choice may come after the site has gone, hence the Ref that is checked before use.
    UseRedWorkerNotenough::SendHelp(BuildTime(m_buildInfo->leftTime), [self = Ref<ItemPrefaScript>(this)](const Rec<RedWorkerInfo>& worker) {
        if (self)
            self->UseRedWorker(worker);
    });
}

bool ItemPrefaScript::OnlyRedWorkerIsFree() const {
    const PlayInfoCtl& player = GameData::Instance().playInfoCtl;
    return SiteStamina() == 0 && NeedsWorker() && player.GetFreeWorkNum() == 0 && player.GetRedWorkByTime(1);
}

void ItemPrefaScript::ShowSitePanel(Object& panel) {
    bool red = OnlyRedWorkerIsFree();
    panel.Find("view/btn")->SetActive(!red);
    panel.Find("view/redBtn")->SetActive(red);
}

void ItemPrefaScript::ShowCountTime() {
    if (!m_runDown.Running())
        OrdinaryItem::ShowCountTime();
}

void ItemPrefaScript::GoBackWork() {
    SendHelperBack();
    OrdinaryItem::GoBackWork();
}

void ItemPrefaScript::RunDown(int before) {
    if (m_countDown)
        m_countDown->End();
    HideItemTips();
    m_runDown = CountTimeScript::RunDown(&Owner(), before, m_buildInfo->Left(), [this] {
        // This has to be emptied first, since ShowCountTime does nothing while a run-down is
        // running.
        m_runDown = {};
        if (m_buildInfo && m_buildInfo->Left() < 1)
            buildSuccess();
        else if (m_buildInfo)  // the finest frog may have finished it meanwhile
            ShowCountTime(), m_countDown->OfferFinishNow();
        GuideDlg::StepDone(GuideDlg::RedWorkers, 2);
        SendHelperBack();
    });
}

void ItemPrefaScript::SendHelperBack() {
    // Emptying m_helper here makes a second call, as from GoBackWork after the run-down, do
    // nothing.
    if (Ref<Object> helper = std::exchange(m_helper, nullptr)) {
        helper->SetActive(true);
        helper->Send("workComplete", Owner().Position());
    }
}
