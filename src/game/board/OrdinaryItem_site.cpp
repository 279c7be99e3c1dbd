/*
 * Takes a site from waiting through running to built. A panel, opened by a tap or by the delayed
 * question, leads to StartJianZao, which sends a worker and starts the countdown; its end calls
 * buildSuccess, and ClickStop leads back to waiting. The record m_buildInfo carries state and time
 * and is saved after changes, while the worker and the countdown run beside it and have to be
 * ended with it. FollowSite brings the display back in line with the record when the item is
 * updated.
 */
#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "engine/input/Rest.h"
#include "engine/sound/Sounds.h"
#include "game/board/Feast.h"
#include "game/board/ItemPanel.h"
#include "game/board/ItemSceneTips.h"
#include "game/board/OrdinaryItem.h"
#include "game/board/Workers.h"
#include "game/core/EventManager.h"
#include "game/core/Texts.h"
#include "game/ui/FlyingReward.h"
#include "game/ui/PopupQueue.h"

// The record goes where the site goes.
void OrdinaryItem::FollowSite() {
    if (m_buildInfo->localPos != m_tileInfo->localPos) {
        Board().Staff().Move(m_worker, m_tileInfo->localPos);
        m_buildInfo->localPos = m_tileInfo->localPos;
        Board().Sites().Save();
    }
    // A site that is already running gets its countdown here, since StartJianZao isn't called for
    // it again.
    if (m_buildInfo->state == BuildInfo::Running)
        ShowCountTime();
    ShowWhoComes({});
    updateCompose();
}

bool OrdinaryItem::WaitsForWorker() const {
    // A building time of 1 or less takes no worker; StartJianZao finishes a time of exactly 1 on
    // the spot.
    return m_buildInfo && m_buildInfo->state == BuildInfo::Waiting && NeedsWorker() && m_itemInfo->needTime > 1;
}

bool OrdinaryItem::LacksWorker() const { return WaitsForWorker() && !Board().Staff().AnyFree(); }

void OrdinaryItem::ShowWhoComes(const EventData&) {
    // This also answers an event, which may arrive while the site is running or after it is built.
    if (!m_buildInfo || m_buildInfo->state != BuildInfo::Waiting)
        return;
    // Asked before the bubble is shown, so that only a new one has its calls turned off and a
    // refresh leaves them alone.
    const bool isNew = !HasItemTips();
    ShowBubble(WhoComes());
    if (isNew && Board().Staff().Exist() && WaitsForWorker())  // somebody may have to be free before it calls
        At<ItemSceneTips>("ItemSceneTips").SetCalls(false);
}

static TaskRef s_asks;  // the newest site

void OrdinaryItem::DelayShowCdUI() {
    // The task is shared by all sites, so a new merge silences the question of an earlier one.
    s_asks.Stop();
    s_asks = Start(AskForWorker());
}

// As soon as one has seen what was merged. To a hand that has gone on it comes in the next rest, if that is soon, and the map stays
// where it is.
Task OrdinaryItem::AskForWorker() {
    constexpr float kSeen = 0.6f;
    constexpr double kIdle = 0.5, kRest = 1, kSoon = 3;
    auto isFree = [](double seconds) { return FingersRestFor() >= seconds && !PopupQueue::MapCovered() && !PopupQueue::isBusy(); };
    auto isLate = [merged = Clock::Time()] { return Clock::Time() - merged > kSoon; };
    co_await Seconds(kSeen);
    // If the hand is resting after 0.6 seconds, the panel comes at once. Otherwise a full second
    // of rest is needed within 3 seconds of the start: a finger lifted at 1.2 brings it at 2.2,
    // one lifted at 2.5 would be too late.
    const bool goesOn = !isFree(kIdle);
    if (goesOn)
        co_await Until([=] { return isFree(kRest) || isLate(); });
    // During the waits the site may have been started, built or taken away.
    if (isLate() || !m_buildInfo || m_buildInfo->state != BuildInfo::Waiting)
        co_return;
    if (Object* panel = CreateBuildUI())
        panel->Get<ItemPanel>()->mapStays = goesOn;
}

void OrdinaryItem::ShowCdUI() {
    if (!m_buildInfo)
        return;
    if (m_buildInfo->state == BuildInfo::Waiting)
        CreateBuildUI();
    else if (m_countDown)
        m_countDown->ClickForFree();
}

Object* OrdinaryItem::CreateBuildUI() {
    s_asks.Stop();
    Object* panel = ItemPanel::Toggle("JianZaoUi", &Owner());
    if (!panel)
        return nullptr;
    int stamina = SiteStamina();
    panel->Find("view/redBtn")->SetActive(false);
    panel->Find("view/btn/row/icon")->SetActive(stamina > 0);
    if (stamina > 0)
        panel->At<Label>("view/btn/row/text").SetText(ToText(stamina));
    // The callback reads the record afresh and without a check, so it counts on m_buildInfo being
    // set while the panel shows.
    ItemPanel::Keep(*panel, [this](Object& open) {
        ItemPanel::ShowTime(open, BuildTime(m_buildInfo->leftTime), m_buildInfo->leftTime);
        ShowSitePanel(open);
    });
    return panel;
}

// Stamina is only spent when a worker can go.
void OrdinaryItem::StartJianZao() {
    if (!m_buildInfo || m_buildInfo->state != BuildInfo::Waiting)
        return;
    bool needsWorker = NeedsWorker() && m_itemInfo->needTime > 1;
    if (needsWorker && !Board().Staff().AnyFree())
        return Hooks::showTip(Texts::workersAreBusy);
    if (int stamina = SiteStamina(); stamina > 0) {
        if (!Board().HasStamina(stamina))
            return;
        Board().SpendStamina(stamina, Owner().Position());
        UserTiLiScore(stamina);
    }
    DestroyPanel();
    // Stamina has been paid by now, but neither worker nor countdown is needed.
    if (m_itemInfo->needTime == 1)
        return buildSuccess();
    m_buildInfo->leftTime = BuildTime(m_buildInfo->leftTime);
    m_buildInfo->currentTime = Clock::Now();
    m_buildInfo->state = BuildInfo::Running;
    if (needsWorker)
        m_worker = Board().Staff().Send(m_tileInfo->localPos, m_buildInfo->leftTime);
    if (m_worker)
        m_buildInfo->workerId = m_worker->workerId;
    // Saved once state, time and worker are all set, so the stored record fits together.
    Board().Sites().Save();
    Sounds::Play("build_main");
    ShowCountTime();
    m_countDown->OfferFinishNow();
}

void OrdinaryItem::ShowCountTime() {
    HideItemTips();
    if (m_countDown)
        return;
    // The lambdas share the record itself, so `left` and `hurry` work without this item and even
    // after m_buildInfo has been cleared.
    Rec<BuildInfo> site = m_buildInfo;
    m_countDown = CountTimeScript::Create(&Owner(), {
        .itemId = site->itemId,
        .left = [site] { return site->Left(); },
        // The list is there also when its map has left the screen.
        .hurry = [site, &sites = Board().Sites()](int seconds) {
            // Never below zero: 60 seconds off a remaining 30 leave 0.
            site->leftTime = std::max(0, site->leftTime - seconds);
            sites.Save();
        },
        .videos = {site, &site->watchTvTime},
        .stop = [this] { ClickStop(); },
        .over = [this] { buildSuccess(); },
        .building = m_itemInfo->needTime,
    });
}

void OrdinaryItem::ClickStop() {
    // The state comes first, because ShowWhoComes below does nothing unless the site is waiting.
    m_buildInfo->state = BuildInfo::Waiting;
    // Back to the full time, whatever had passed: StartJianZao puts it through BuildTime again,
    // which would otherwise be applied twice.
    m_buildInfo->leftTime = m_itemInfo->needTime;
    Board().Sites().Save();
    FreeWorker();
    m_countDown->End();
    ShowWhoComes({});
}

void OrdinaryItem::FreeWorker() {
    // The member is emptied before the release, so a second call lets nobody go twice.
    if (auto worker = std::exchange(m_worker, nullptr))
        Board().Staff().Release(worker);
}

// What a merge would have paid comes now.
void OrdinaryItem::buildSuccess() {
    const bool wasAwaited = m_itemInfo->needTime > 1;
    // Named so that it lives until the method ends, and so still covers HasCome and Built.
    const FlyingReward::Later later(wasAwaited ? kFeast : FlyingReward::Later::Seconds());
    if (m_countDown)
        m_countDown->End();
    // The panel has to go before the record, which its callback reads.
    DestroyPanel();  // nobody needs to be sent there any more
    FreeWorker();
    // Cleared before updateCompose and HasCome, so that CanMerge no longer refuses the item for
    // being a site.
    Board().Sites().RemoveBuildInfo(std::exchange(m_buildInfo, nullptr));
    HideItemTips();
    ShowLook();
    wasAwaited ? Celebrate(*this) : PlayComoseEffect();
    Sounds::Play("time_get");
    updateCompose();
    Board().HasCome(&Owner(), Came::Built);
    Built();
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
}
