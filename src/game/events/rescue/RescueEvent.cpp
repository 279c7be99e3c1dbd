/*
 * Runs two rescues with one class, the dragon's and the whales', which differ by their row in
 * kKinds and by their tables. A thing that arrives on the board can turn a Pending task into a
 * Done one, and claiming it adds its points to the run. Beside this, wished things are swapped for
 * gifts, one wish after the other, until the last task is done. The constructor ties each rescue
 * to the board, the stories and the dialogs, and what those call works on the one saved run. The
 * run's tasks have to be made, by Prepare or after reading, before anything asks for them.
 */
#include "game/events/rescue/RescueEvent.h"

#include <algorithm>

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/board/BaseItem.h"
#include "game/board/GameMapInfoManager.h"
#include "game/calendar/EventFigure.h"
#include "game/calendar/EventItems.h"
#include "game/calendar/Trade.h"
#include "game/calendar/Wish.h"
#include "game/core/Models.h"
#include "game/core/Tables.h"
#include "game/core/rows/ItemRows.h"
#include "game/events/WhatHelps.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/KanFaItem.h"
#include "game/land/SpentItem.h"
#include "game/story/Stories.h"
#include "game/ui/DialogManager.h"

// The values go by position, so they must keep the order of the fields in Kind. The list of points
// also sets the number of tasks: eight for the dragon, nine for the whales.
static const RescueEvent::Kind kKinds[] = {
    {RescueEvent::kDragon, "savedragoninfo", "saveDragonInfo", 49, 10221, 701, 92900, {10, 30, 50, 60, 100, 200, 300, 500}, "10210", "68",
     "69", "10216", "rescue/wanted", "OpenSaveDragonDlg", "SaveDragon", "SaveDragonShowDlg", "savedragonbtn", "huolong", 26, 3570, 3580, 3590, EventType::OPENSAVEDRAGONEVENT,
     EventType::CLOSESAVEDRAGONEVENT},
    {RescueEvent::kWhales, "savewhalesinfo", "saveWhalesInfo", 52, 10421, 721, 92901, {10, 20, 50, 70, 100, 200, 300, 500, 1000}, "10410",
     "80", "81", "10416", "whale/wanted", "OpenSaveWhalesDlg", "SaveWhales", "SaveWhalesShowDlg", "savewhalesbtn", "whales", 30, 3591, 3592, 3593,
     EventType::OPENSAVEWHALESEVENT, EventType::CLOSESAVEWHALESEVENT}};

static Table<GiftRow> s_dragonGifts("saveDragonLevelList", "acitivtyExcel"), s_whaleGifts("saveWhalesLevelList", "acitivtyExcel");
static Table<WishRow> s_dragonWishes("saveDragonTaskList", "acitivtyExcel"),
    s_whaleWishes("saveWhalesTaskList", "acitivtyExcel");

RescueEvent& RescueEvent::Of(int id) {
    // Both are made at the first call, whichever is asked for, and any id but that of the whales
    // gets the dragon. That is why registering the dragon below is enough for the two.
    static RescueEvent dragon(kKinds[0]), whales(kKinds[1]);
    return id == kWhales ? whales : dragon;
}

static const bool s_model = Models::Register([] { RescueEvent::Of(RescueEvent::kDragon); });

// What thankful friends leave behind can be traded.
static const bool s_keepsakes = ItemCreateManager::taps.OfIds({"10228", "10429"}, [](BaseItem& keepsake) {
    // These ids are the last things of the two rescues, which Begun looks for as well: eight from
    // 10221 on end at 10228, nine from 10421 on at 10429.
    SpentItem::Offer(keepsake, [&keepsake] { SpentItem::Explain(keepsake); });
    return true;
});

// What is added here keeps a bare pointer to this object and is never taken back. That holds
// because the only two are statics in Of.
RescueEvent::RescueEvent(const Kind& kind)
    : GoalEvent({.order = kind.id, .ids = {kind.id}, .length = Clock::kDay, .window = 75600, .needsCell = true, .notDuring = {kFire},
                 .dialog = kind.dialog, .popup = kind.popup, .help = kind.help, .story = kind.opens, .button = kind.button, .place = kind.id,
                 .figure = kind.figure, .removed = {kind.sources}, .changed = {kind.things}, .begins = kind.begins,
                 .ends = kind.ends},
                kind.key, {kind.place, kind.member}),
      m_kind(kind) {
    // A saved run keeps its progress, but its tasks are built anew from the kind. If the promised
    // gift is no longer among the items, the next wish takes its place.
    run.onRead.Add([this] {
        if (!run)
            return;
        MakeTasks();
        if (!ItemRows::GetItemInfoById(run->curTaskReward))
            SetSaveDragonCurTask();
    });
    DialogManager::Add(kind.dialog, {.layout = kind.layout, .again = DialogManager::Again::Nothing, .sound = "popup_tabs"});
    ItemCreateManager::arrived.Add(kind.id, kNew, [this](const ItemInfo& info, Object* item) {
        // IsNew comes last on purpose: asking uses the hint up, and a chest that arrives outside
        // the event must not do that.
        if (info.itemId == m_kind.chest && IsOpen() && IsNew(&SaveDragonInfo::baoxiangJt))
            item->Send("ShowJianTou", 8.f);
        if (info.itemType == m_kind.things)
            CheckTaskRewardState();
        if (HasRun() && Wants(info))
            LookForWish();
    });
    Stories::isPast.Add([this](int story) { return story == m_kind.helps && !IsOpen(); });
    // What the first help brings waits to be claimed there, and the last one.
    for (int story : {kind.helps, kind.saved})
        Stories::AddSequel(story, [this, last = story == kind.saved] {
            // The story may be over only after the event has closed, and then there is nothing to
            // show.
            if (!IsOpen())
                return;
            auto* board = ItemCreateManager::Instance();
            // Looked for only after the last story. After the first help the figure stays null,
            // and the dialog opens at once.
            EventFigure* figure = last && board ? EventFigure::Of(*this) : nullptr;
            if (!figure)
                return void(Open());
            // With a figure there is a board, too, so the wait can hang on it. The player sees the
            // farewell for three seconds before the dialog covers it.
            constexpr float kWaves = 3;
            figure->Owner().Send("Leave");
            After(&board->Owner(), kWaves, [this] { ShowNow(); });
        });
    // Its source is used up, but not its need.
    KanFaItem::usedUp.Add(kind.id, [this](const KanFaItem& item, std::string& next) {
        if (item.Info()->itemType == m_kind.sources && IsOpen())
            next = m_kind.source;
    });
    BaseItem::marks.Add(kind.id, MapKind::Main, [this](const BaseItem& item, std::vector<std::string>& pictures) {
        // Asks for a run, not for an open event, so the marks can outlast the time for helping.
        if (HasRun() && Wants(*item.Info()))
            pictures.push_back(m_kind.wanted);
    });
}

void RescueEvent::Prepare(const ActivityServerInfo&) {
    MakeTasks();
    SetSaveDragonCurTask();
}

// Each in its place. What has been done stays done.
void RescueEvent::MakeTasks() {
    std::vector<Rec<SaveDragonRewardInfo>> tasks;
    for (size_t i = 0; i < m_kind.points.size(); ++i) {
        int at = int(i);
        // The third task, at = 2, gets the id 30, the third thing and 50 points, in both rescues.
        auto task = std::make_shared<SaveDragonRewardInfo>(SaveDragonRewardInfo{
            .id = 10 * (at + 1), .icon = ToText(m_kind.firstThing + at), .jifen = m_kind.points[i], .desc = m_kind.firstText + at});
        // Only the state is carried over, found by the id. Ids must therefore stay the same
        // between versions of the list, while points, pictures and texts may change.
        if (auto known = First(run->rewardList, [&](const auto& one) { return one->id == task->id; }))
            task->state = known->state;
        tasks.push_back(std::move(task));
    }
    // The old tasks are replaced, not altered: whoever still holds one from before no longer
    // changes the run with it.
    run->rewardList = std::move(tasks);
}

std::vector<GiftTrack::Gift> RescueEvent::OwnGifts() const {
    return GiftsOf((m_kind.id == kDragon ? s_dragonGifts : s_whaleGifts).Rows());
}

bool RescueEvent::HasReward() const {
    // Besides the gifts of the track, a task that is done but not claimed counts as well.
    return GoalEvent::HasReward() || (run && std::any_of(Tasks().begin(), Tasks().end(), [](const auto& task) {
        return task->state == SaveDragonRewardInfo::Done;
    }));
}

// What the last one has left behind would count as help already: it gives way to what it is worth.
void RescueEvent::Begun() {
    const std::string& keepsake = Tasks().back()->icon;
    auto& map = GlobalManager::mainMapCtl();
    auto* board = ItemCreateManager::Instance();
    for (const auto& [cell, tile] : map.m_openDic) {
        if (tile->itemId != keepsake)
            continue;
        // An item that stands on the board is changed through it, so that what is seen and what is
        // stored stay together.
        if (Object* item = board ? board->GetItemByLocal(cell) : nullptr) {
            board->ChangeItem(item, SpentItem::GivesWay(keepsake));
        } else {  // it isn't shown yet
            tile->itemId = SpentItem::GivesWay(keepsake);
            map.UpdateOpenMapDic(tile);
        }
    }
}

void RescueEvent::LeadIn() { EventItems::LeadBackTo(m_kind.source); }
void RescueEvent::BoardStands() {
    EventItems::Restore(m_kind.source);
    LookForWish();
}

bool RescueEvent::IsNew(int SaveDragonInfo::*hint) {
    // Answers true just once for each hint, as the question itself sets it. Callers put it behind
    // all their other conditions, and there must be a run.
    if (std::exchange((*run).*hint, 1))
        return false;
    run.Save();
    return true;
}

// Helping

int RescueEvent::TaskCompState() const {
    // Claimed tasks count as well as done ones: with two claimed and one done it is 3. Claiming
    // therefore doesn't change the number by which the figure grows.
    return int(std::count_if(Tasks().begin(), Tasks().end(), [](const auto& task) { return task->state != SaveDragonRewardInfo::Pending; }));
}

// One at a time, the first that can be done. What was built while the player was away helps also when time is up by now.
void RescueEvent::CheckTaskRewardState() {
    auto* board = ItemCreateManager::Instance();
    if (!HasRun() || !board)
        return;
    // Leaves after the first match, so that a single call starts one story at most. Further ones
    // are found when the next thing arrives.
    for (const auto& task : Tasks())
        if (task->state == SaveDragonRewardInfo::Pending && board->GetBuildCompleteObj(task->icon)) {
            task->state = SaveDragonRewardInfo::Done;
            SaveTrack();
            // The end goes first: whoever completes the list gets the last story, never the one
            // for the first help. That one plays once in a run.
            if (AllHelped())
                Helped(m_kind.saved);
            else if (!std::exchange(run->isPlayRewardStory, 1))
                Helped(m_kind.helps);
            return;
        }
}

// First everybody sees how glad it is. Who has looked at the list by then needn't be told of it.
void RescueEvent::Helped(int story) {
    constexpr float kRejoices = 2.5f;
    // The dialog sets this to true when it opens, which tells the delayed call below whether the
    // player has looked meanwhile.
    listSeen = false;
    Stories::Await(story);
    // Counts on a board being there; CheckTaskRewardState has made sure of it.
    auto& board = ItemCreateManager::Instance()->Owner();
    if (const EventFigure* figure = EventFigure::Of(*this))
        EventItems::PointOut(figure->Owner().Position());
    After(&board, kRejoices, [this, story] {
        // The last story plays in any case, as the figure's farewell follows from it.
        if (listSeen && story != m_kind.saved)
            Stories::Drop(story);
        else
            Stories::Play(story);
    });
}

void RescueEvent::ClaimTask(SaveDragonRewardInfo& task) {
    // Lets a task pay once only, however often it is claimed. The dragon's first three bring 10 +
    // 30 + 50 = 90 points.
    if (task.state != SaveDragonRewardInfo::Done)
        return;
    task.state = SaveDragonRewardInfo::Claimed;
    run->jifenSum += task.jifen;
    SaveTrack();
}

// Towards the last thing, too: the source seldom gives the first ones.
void RescueEvent::Find(const SaveDragonRewardInfo& task) {
    WhatHelps{.asked = {{ToInt(run->curTaskItem), 1}}, .missing = {task.icon, Tasks().back()->icon}, .stand = m_kind.source}.Find();
}

void RescueEvent::PayRest() {
    // Done tasks are claimed first, because their points may reach gifts that PayAll then has to
    // pay.
    for (const auto& task : Tasks())
        if (task->state == SaveDragonRewardInfo::Done)
            ClaimTask(*task);
    PayAll();
}

// Swapping

bool RescueEvent::Swaps() const { return IsOpen() && Tasks().back()->state == SaveDragonRewardInfo::Pending; }

void RescueEvent::SetSaveDragonCurTask() {
    const auto& rows = (m_kind.id == kDragon ? s_dragonWishes : s_whaleWishes).Rows();
    // Each call moves one row on and stays at the last: with five rows the index goes up to 4, and
    // every later wish is drawn for row 4 again. There has to be at least one row.
    run->curTaskIndex = std::clamp(run->curTaskIndex + 1, 0, int(rows.size()) - 1);
    Wish wish = Wish::Draw(rows, run->curTaskIndex);
    run->curTaskItem = wish.item;
    run->curTaskReward = wish.gift;
    // Gives the new wish its own chance to open the dialog by itself.
    run->isOpenDlg = 0;
}

// The dialog comes by itself once for each wish that can be met.
void RescueEvent::LookForWish() {
    constexpr float kLooks = 0.5f;
    changed();
    // The hint is used up only when the wish can really be met; otherwise the dialog wouldn't come
    // once the thing is there.
    if (Swaps() && Held() > 0 && IsNew(&SaveDragonInfo::isOpenDlg))
        After(&ItemCreateManager::Instance()->Owner(), kLooks, [this] { ShowNow(); });
}

int RescueEvent::Held() const { return Trade::Held(ToInt(run->curTaskItem)); }

void RescueEvent::FindWished() { WhatHelps{.asked = {{ToInt(run->curTaskItem), 1}}, .stand = m_kind.source}.Find(); }

// Everybody sees it on the map.
bool RescueEvent::Swap() {
    // Null when swapping is over or nothing fitting is found. The dialog then leads the player to
    // where the thing can be had.
    Object* given = Swaps() ? EventFigure::Nearest(*this, run->curTaskItem) : nullptr;
    if (!given)
        return false;
    // Has to come before the next wish is drawn, which overwrites the promised gift. Saving
    // follows after both, so the run is stored with its new wish.
    EventFigure::Swap(*this, {given}, run->curTaskReward);
    SetSaveDragonCurTask();
    SaveTrack();
    // The tidy-up week's dialog and button hear this event as well and draw themselves anew.
    EventManager::dispatchEvent(EventType::RECYCLETASKFRESH);
    return true;
}
