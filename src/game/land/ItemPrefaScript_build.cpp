/*
 * Takes a building site from waiting to finished. ShowCdUI opens the panel of a waiting site or
 * turns to the countdown of a running one. StartJianZao pays, sends a worker and starts the clock;
 * ClickStop sets the site back to waiting, and buildSuccess removes its record and hands out what
 * is due. The record in m_buildInfo is shared by all these steps, and its state decides which of
 * them may act. m_worker is the one who was sent, and FreeWorker lets him go.
 */
#include <algorithm>
#include <set>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/board/ItemPanel.h"
#include "game/core/CommonUtils.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Texts.h"
#include "game/land/ItemPrefaScript.h"
#include "game/land/Parachute.h"

static PlayInfoCtl& Player() { return GameData::Instance().playInfoCtl; }
static BuildModel& Sites() { return BuildModel::Instance(); }

// Event objects that build themselves, and one whose time nothing shortens.
static bool NeedsWorker(const ItemInfo& item) {
    static const std::set<std::string> kAlone{"67", "69", "74", "75", "81", "212", "213", "214"};
    return !kAlone.contains(item.itemType);
}
static int WorkTime(const ItemInfo& item, int seconds) {
    return NeedsWorker(item) && item.itemType != "83" ? GameData::Instance().GetBuildTime(seconds) : seconds;
}

// The record goes where the site goes.
void ItemPrefaScript::FollowSite() {
    // The worker's position has to change along with the record, since workers are looked up by
    // cell. A site that hasn't moved causes no save.
    if (m_buildInfo->localPos != m_tileInfo->localPos) {
        Player().MoveWorker(m_worker, m_tileInfo->localPos);
        m_buildInfo->localPos = m_tileInfo->localPos;
        Sites().m_buildList.SaveSoon();
    }
    // May be called for a site that already counts down, as ShowCountTime makes no second
    // countdown.
    if (m_buildInfo->state == BuildInfo::Running)
        ShowCountTime();
    UpdateRedIcon({});
    updateCompose();
}

bool ItemPrefaScript::OnlyRedWorkerIsFree() const {
    // A red worker only stands in when the site costs no stamina, its type needs a worker, no
    // ordinary worker is free and a red one has time.
    return m_itemInfo->needTiLi == 0 && NeedsWorker(*m_itemInfo) && Player().GetFreeWorkNum() == 0 && Player().GetRedWorkByTime(1);
}

// Over a site that waits stands who would come.
void ItemPrefaScript::UpdateRedIcon(const EventData&) {
    if (m_buildInfo && m_buildInfo->state == BuildInfo::Waiting)
        ShowBubble(OnlyRedWorkerIsFree() ? "itemIcon/2115" : "prop/hammer");
}

void ItemPrefaScript::DelayShowCdUI() {
    After(&Owner(), 0.6f, [this] { ShowCdUI(); });
}

void ItemPrefaScript::ShowCdUI() {
    // The record may have gone during the delay of DelayShowCdUI, if the building was finished
    // meanwhile.
    if (!m_buildInfo)
        return;
    if (m_buildInfo->state == BuildInfo::Waiting)
        CreateBuildUI();
    else if (m_countDown)
        m_countDown->ClickForFree();
}

void ItemPrefaScript::CreateBuildUI() {
    Object* panel = ItemPanel::Toggle("JianZaoUi", &Owner());
    if (!panel)
        return;
    // While a site waits, leftTime is still the full time. It is shortened here only for display,
    // and for good in StartJianZao.
    panel->Find("view/time")->Get<Label>()->SetText(TimeUtil::FormatTime(WorkTime(*m_itemInfo, m_buildInfo->leftTime)));
    bool costs = m_itemInfo->needTiLi > 0;
    bool red = OnlyRedWorkerIsFree();
    panel->Find("view/btn")->SetActive(!red);
    panel->Find("view/redBtn")->SetActive(red);
    panel->Find("view/btn/row/icon")->SetActive(costs);
    if (costs)
        panel->Find("view/btn/row/text")->Get<Label>()->SetText(ToText(m_itemInfo->needTiLi));
}

// Stamina is only spent when a worker can go.
void ItemPrefaScript::StartJianZao() {
    if (!m_buildInfo || m_buildInfo->state != BuildInfo::Waiting)
        return;
    int stamina = m_itemInfo->needTiLi;
    // A needTime of 1 means built at once, so it takes no worker even for a type that otherwise
    // does.
    bool needsWorker = NeedsWorker(*m_itemInfo) && m_itemInfo->needTime > 1;
    if (needsWorker && Player().GetFreeWorkNum() == 0)
        return Hooks::showTip(Texts::workersAreBusy);
    if (stamina > 0) {
        if (!Player().GetTiLiIsEnough(stamina))
            return;
        Player().CostTiLi(stamina);
        UserTiLiScore(stamina);
    }
    DestroyPanel();
    // Leaves before the state becomes Running, so there is neither a countdown nor a worker to
    // clean up.
    if (m_itemInfo->needTime == 1)
        return buildSuccess();
    // Must come before the worker is sent, because he is given the same shortened time.
    m_buildInfo->leftTime = WorkTime(*m_itemInfo, m_buildInfo->leftTime);
    m_buildInfo->currentTime = Clock::Now();
    m_buildInfo->state = BuildInfo::Running;
    if (needsWorker) {
        m_worker = Player().GetFreeTimeWorker();
        m_worker->position = m_tileInfo->localPos;
        m_worker->state = 1;
        m_worker->leftTime = m_buildInfo->leftTime;
        m_buildInfo->workerId = m_worker->workerId;
        GameData::Instance().playInfo.Save();
        EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
    }
    Sites().m_buildList.SaveSoon();
    Sounds::Play("build_main");
    ShowCountTime();
    // ShowCountTime has to come first, since it creates m_countDown.
    m_countDown->OfferFinishNow();
}

void ItemPrefaScript::ShowCountTime() {
    HideItemTips();
    // While m_runDown takes time off the work, no countdown is created beside it.
    if (m_countDown || m_runDown.Running())
        return;
    // The callbacks hold the record itself, because m_buildInfo is emptied when the building is
    // finished.
    Rec<BuildInfo> site = m_buildInfo;
    m_countDown = CountTimeScript::Create(&Owner(), {
        .itemId = site->itemId,
        .left = [site] { return site->Left(); },
        .hurry = [site](int seconds) {
            // Never falls below zero: with 30 seconds left, hurrying by 60 gives 0 and not -30.
            site->leftTime = std::max(0, site->leftTime - seconds);
            Sites().m_buildList.SaveSoon();
        },
        .videos = {site, &site->watchTvTime},
        .stop = [this] { ClickStop(); },
        .over = [this] { buildSuccess(); },
    });
}

void ItemPrefaScript::ClickStop() {
    m_buildInfo->state = BuildInfo::Waiting;
    // The full time goes back, because StartJianZao shortens leftTime again; the shortened value
    // would shrink a second time. The work done so far is lost, and the stamina isn't returned.
    m_buildInfo->leftTime = m_itemInfo->needTime;
    Sites().m_buildList.SaveSoon();
    FreeWorker();
    m_countDown->End();
    UpdateRedIcon({});
}

void ItemPrefaScript::FreeWorker() {
    // m_worker is emptied before anything else happens, so a second call does nothing.
    if (auto worker = std::exchange(m_worker, nullptr)) {
        Player().ResetWorkerState(worker->workerId);
        EventManager::dispatchEvent(EventType::UPDATEPLAYLEVELEXP);
    }
}

// What a merge would have paid comes now.
void ItemPrefaScript::buildSuccess() {
    Parachute::Built(m_itemInfo->itemId, m_tileInfo->localPos, Owner().Position());
    FreeWorker();
    // From here on m_buildInfo is null, which is how ShowCdUI, UpdateRedIcon and StartJianZao know
    // that there is no site any more.
    Sites().RemoveBuildInfo(std::exchange(m_buildInfo, nullptr));
    HideItemTips();
    ShowLook();
    GameData::Instance().updateTuJianReward(m_itemInfo->itemId, 1, Owner().Position());
    Hooks::mainTask(1, m_itemInfo->itemId);
    Hooks::mainTask(16, m_itemInfo->itemId);
    Hooks::newbieTask(15, 1);
    PlayComoseEffect();
    Sounds::Play("time_get");
    PlayAddItem();
    Board().Pay(*m_itemInfo, Owner().Position());
    updateCompose();
    built(*this);
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
}
