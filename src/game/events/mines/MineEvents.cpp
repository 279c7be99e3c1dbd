/*
 * Starts, places and ends the timed mines of the main map. A tick each second goes through the
 * mine ids: it first starts a new run where one is due, then places a mine that hasn't stood yet,
 * or ends the run of one that has gone from the map. The saved list holds the last run of each
 * mine, and a run finds its mine through the KanFaModel record with the same id and start time.
 * When a mine is worked out its run ends at once, and a little later the next may follow without
 * the usual wait.
 */
#include "game/events/mines/MineEvents.h"

#include <algorithm>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/input/Rest.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemPanel.h"
#include "game/calendar/EventItems.h"
#include "game/core/Calendar.h"
#include "game/core/CommonUtils.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/core/Unseen.h"
#include "game/core/rows/ItemRows.h"
#include "game/land/GridManager.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/producers/LivesFarmsModel.h"
#include "game/life/producers/StatueModel.h"
#include "game/ui/DialogManager.h"
#include "game/ui/Moment.h"
#include "game/ui/PopupQueue.h"
#include "game/ui/SideButtons.h"

constexpr int kLand = 8;  // mines are for those who have opened it
constexpr int kPopup = 700;
// The run that opens the day counts as 1, so stamina can raise the count up to 6 and no further.
constexpr int kStaminaToSpare = 100, kMostTimes = 6;

static const bool s_model = Models::Add<MineEvents>();

MineEvents& MineEvents::Instance() {
    static MineEvents events;
    return events;
}

MineEvents::MineEvents() {
    // Cleans the list after it is read, so that the lookups by mineId meet one run for each mine.
    mineInfoList.onRead.Add([this] {
        Unseen(mineInfoList).Sort(mineInfoList, [](const Run& run) {
            return Holds(all, run->mineId) && ItemRows::GetItemInfoById(ToText(run->itemId));
        });
        // Another may have begun while one wasn't known.
        const std::vector<Run> runs(mineInfoList.begin(), mineInfoList.end());
        // Of several runs with the same mineId the one with the latest starTime stays. The test
        // reads the copy, because erase_if moves the list's own elements while it is still asking.
        std::erase_if(mineInfoList, [&](const Run& run) {
            return std::ranges::any_of(runs, [&](const Run& other) { return other->mineId == run->mineId && other->starTime > run->starTime; });
        });
    });
    Hooks::eachSecond.Add(this, [this] { EachSecond(); });
    EventManager::addEventListener(EventType::INITMAINITEMCOMPLETE, {this, &MineEvents::OnBoard});
    // Hands out the saved object itself, so that what is changed through it reaches the list.
    // Without a match in id and start time the caller's run stays as it was.
    MineraItem::runOf.Add([this](int mineId, int64_t starTime, Run& run) {
        if (Run last = GetMineInfoById(mineId); last && last->starTime == starTime)
            run = last;
    });
    // Only a mine whose run is still open gets this help. The id is kept and not the run, so the
    // dialog looks up the current run when it is called.
    KanFaItem::explained.Add([this](const KanFaItem& item, std::function<void()>& help) {
        if (Run run = First(mineInfoList, [&](const Run& it) { return IsOpen(it) && MineOf(it) == &item.Owner(); }))
            help = [id = run->mineId] { DialogManager::Call("OpenSuperMineDlg", id); };
    });
    MineraItem::workedOut.Add([this](const Run& run) { WorkedOut(run); });
}

void MineEvents::OnBoard(const EventData&) {
    if (auto* board = ItemCreateManager::Instance())  // an island tells it, too
        m_board = &board->Owner();
}

MineEvents::Run MineEvents::GetMineInfoById(int mineId) const {
    return First(mineInfoList, [=](const Run& run) { return run->mineId == mineId; });
}

bool MineEvents::IsOpen(const Run& run) { return run && !run->isComplete && run->GetLeftTime() > 0; }

static Rec<KanFaStateInfo> RecordOf(const MineEvents::Run& run) {
    // The start time has to match as well, or the record of an earlier run of the same mine would
    // pass for this one.
    return First(KanFaModel::Instance().kanFaList, [&](const Rec<KanFaStateInfo>& info) {
        return info->mineId == run->mineId && info->mineStartTime == run->starTime;
    });
}

bool MineEvents::HasBegun(const Run& run) {
    const auto record = RecordOf(run);
    return record && (record->step > 0 || record->state != KanFaStateInfo::Idle);
}

Object* MineEvents::MineOf(const Run& run) {
    const auto record = RecordOf(run);
    // Null when there is no record yet, and also when nothing stands at its place any more. Only
    // hasStood tells these cases apart.
    return record ? ItemCreateManager::Instance()->GetItemByLocal(record->localplace) : nullptr;
}

void MineEvents::LeadTo(const Run& run) {
    if (Object* mine = MineOf(run))
        EventItems::LeadTo(mine);
    else if (IsOpen(run) && !run->hasStood)
        Instance().Bring(run);
}

void MineEvents::EachSecond() {
    if (!m_board || !GridManager::IsOpen(kLand))
        return;
    for (int mineId : all) {
        // This may replace the run in the list, so the run is fetched only afterwards.
        UpdateMineInfo(mineId);
        Run run = GetMineInfoById(mineId);
        if (!IsOpen(run))
            continue;
        if (const Object* mine = MineOf(run); !mine)
            run->hasStood ? End(run) : ShowMine(run);
        else if (ItemPanel::IsOpen(mine))
            PopupQueue::DropFromList({kPopup, mineId});  // the player has found it
    }
}

// Whoever digs it up has had enough of it for this hour.
void MineEvents::End(const Run& run) {
    // The finished run stays in the list: its start time and its count decide when the next one
    // may begin.
    run->isComplete = true;
    mineInfoList.Save();
    PopupQueue::DropFromList({kPopup, run->mineId});  // neither this one nor the next is news
    SideButtons::Update();
}

// The next one waits until what the last one has given is taken.
void MineEvents::UpdateMineInfo(int mineId) {
    Run last = GetMineInfoById(mineId);
    // A mine that still stands holds back the next run even when its time is up, and so does a map
    // without a free tile.
    if (IsOpen(last) || (last && MineOf(last)) || !GlobalManager::mainMapCtl().hasIdleTile())
        return;
    if (last && CommonUtils::IsToday(last->starTime)) {
        // With a circulateTime of 3600, a run begun at 1000 is followed at 4601. The count is
        // passed on unchanged, as waiting costs none of the extra turns.
        if (Clock::Now() - last->starTime > last->circulateTime)
            ReStarMineActivity(mineId, last->resetOpenTime);
        // The calendar is asked only for the first run of a day. Without this return a new run
        // would start as soon as the last one closed.
        return;
    }
    Rec<ActivityServerInfo> entry = Calendar::Find(mineId);
    if (!entry || std::ranges::none_of(Calendar::Starts(*entry), CommonUtils::IsToday))
        return;
    ReStarMineActivity(mineId, 1);
    // Only the day's first run is announced, and the announcement lapses together with it. Without
    // a queue the run has begun all the same.
    if (auto queue = Scene::Find<PopupQueue>())
        queue->AddDlgToList({kPopup, mineId}, Clock::Now() + GetMineInfoById(mineId)->GetLeftTime());
}

// Whoever has worked it out may have more at once, some times a day.
void MineEvents::OpenMineAgain(int mineId) {
    Run last = GetMineInfoById(mineId);
    if (!last || IsOpen(last) || !CommonUtils::IsToday(last->starTime) || !GlobalManager::mainMapCtl().hasIdleTile())
        return;
    // The wait is counted from the end of the full time: with a totalTime of 1800 and a
    // circulateTime of 3600, more than 5400 must have passed since the start.
    bool rested = Clock::Now() - last->starTime - last->totalTime > last->circulateTime;
    // A rested mine comes whatever the count is. Otherwise it takes 100 stamina and a count below
    // 6; if that fails, too, the tick brings the next run later.
    if (rested || (GameData::Instance().playInfo->tiLi >= kStaminaToSpare && last->resetOpenTime < kMostTimes))
        ReStarMineActivity(mineId, last->resetOpenTime + 1);
}

// Chooses the item once, when a run starts. The run keeps it, so a statue that rises meanwhile
// changes only the next mine.
static int MineFor(int mineId) {
    constexpr int kCrystal = 1754, kGold = 1755, kMoon = 1756, kStar = 1757, kFirstWonder = 2261, kLastWonder = 2274;
    auto stars = [] {
        auto coop = LivesFarmsModel::Instance().GetLiveFarmSateInfoByItemId(ItemIds::coop);
        return coop && coop->state == LivesFarmsStateInfo::Built && Random::Range(0, 100) < 51;
    };
    switch (mineId) {
        case MineEvents::Crystal: return kCrystal;
        // Level 0 gives 2261, level 5 gives 2266, and from level 13 on it stays at 2274.
        case MineEvents::Wonder: return std::clamp(kFirstWonder + StatueModel::Instance().GetActiveLevel(), kFirstWonder, kLastWonder);
        case MineEvents::Gold: return kGold;
        // The star mine needs a built coop, and then comes about half the time.
        default: return stars() ? kStar : kMoon;
    }
}

void MineEvents::ReStarMineActivity(int mineId, int times) {
    if (Run last = GetMineInfoById(mineId)) {
        // Listeners get the old run while it is still in the list; the local pointer keeps it
        // alive beyond the erase.
        EventManager::dispatchEvent(EventType::REMOVESUPERMINEEVENT, last);
        std::erase(mineInfoList, last);
    }
    auto run = std::make_shared<MineActiviTyInfo>();
    run->mineId = mineId;
    run->starTime = Clock::Now();
    run->itemId = MineFor(mineId);
    run->resetOpenTime = times;
    mineInfoList.push_back(run);
    mineInfoList.Save();
    // Comes after the run is in the list, because the buttons look there to see whether they are
    // shown.
    SideButtons::Update();
}

// It comes down from the sky when the player can see it, after the dialog that tells of it. If that finds no turn, it comes alone. The
// view goes there, so no finger may be at work.
void MineEvents::ShowMine(const Run& run) {
    constexpr int kTurn = 120;  // seconds
    constexpr double kRest = 2.5;
    auto queue = Scene::Find<PopupQueue>();
    // Up to 119 seconds after the start a queued announcement goes first; from 120 on the mine no
    // longer waits for it.
    const bool isTold = queue && queue->IsInDlg(kPopup, run->mineId) && Clock::Since(run->starTime) < kTurn;
    // Nothing is lost by leaving here, since the next tick tries again.
    if (isTold || PopupQueue::MapCovered() || FingersRestFor() < kRest || PopupQueue::isBusy())
        return;
    PopupQueue::DropFromList({kPopup, run->mineId});
    Bring(run);
}

void MineEvents::Bring(const Run& run) {
    Object* mine = MineraItem::Place(run);
    // hasStood stays false when no mine could be placed, so a later tick can try once more.
    if (!mine)
        return;
    // From now on a missing mine means that it was dug up. It is saved, so that this still holds
    // after a restart.
    run->hasStood = true;
    mineInfoList.Save();
    EventItems::Unveil(mine);
    LookOn(3);  // nothing that comes by itself takes the camera away again
}

void MineEvents::WorkedOut(const Run& run) {
    constexpr float kBreath = 0.5f;
    // Has to come first, for OpenMineAgain turns away a run that is still open.
    End(run);
    // Takes the id along and not the run, which the tick may have replaced by then; if the new one
    // is open, OpenMineAgain does nothing.
    After(m_board, kBreath, [this, mineId = run->mineId] { OpenMineAgain(mineId); });
}
