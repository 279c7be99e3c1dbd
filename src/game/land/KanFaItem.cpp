/*
 * Lets the player work off trees and rocks of the main map step by step. FellingItem drives the
 * work and calls the overrides here, which supply the steps, the time, the drops and the worker's
 * figure, and open each stage to events through hooks. The state lives in a KanFaStateInfo that
 * KanFaModel saves; RecordAt fetches or creates it, and RemoveRecord drops it. Items waiting in
 * the same cell are kept in that record, so whatever ends the item must copy them first and hand
 * them on through PassOn.
 */
#include "game/land/KanFaItem.h"

#include <algorithm>
#include <set>

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/sound/Sounds.h"
#include "game/board/ItemSprite.h"
#include "game/board/Workers.h"
#include "game/core/BezierUtils.h"
#include "game/core/CommonUtils.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/PlayerView.h"
#include "game/core/TaskModel.h"
#include "game/core/Texts.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ProducerRows.h"
#include "game/land/FirstLook.h"
#include "game/land/ItemCreateManager.h"
#include "game/land/LimitTime.h"
#include "game/story/Stories.h"
#include "game/ui/Moment.h"
#include "game/ui/Rewards.h"

COMPONENT(KanFaItem, FellingItem);

static const bool s_classes = ItemCreateManager::items.OfKind(ItemInfo::RichTree, Use<KanFaItem>) &&
                              ItemCreateManager::items.OfKind(ItemInfo::Felling, Use<KanFaItem>);

constexpr int kStepTimeBuff = 12030;

static KanFaModel& Model() { return KanFaModel::Instance(); }

// Rows and record

static std::vector<Rec<KanFaInfo>> RowsOf(const std::string& itemId) {
    auto rows = ProducerRows::GetKanFaInfoByItemId(itemId);
    // Row uses the number of steps taken as an index, so the order matters; rows with an equal
    // step stay in table order.
    std::ranges::stable_sort(rows, {}, [](const auto& row) { return row->step; });
    return rows;
}

Rec<KanFaInfo> KanFaItem::Row() const {
    // Marks are asked for before it has a record.
    int step = m_kanFaSateInfo ? m_kanFaSateInfo->StepsTaken() : 0;
    // With three rows, 0 steps taken give the first row, and 3 still give the last one instead of
    // reading past the end.
    return m_rows.empty() ? nullptr : m_rows[size_t(std::clamp(step, 0, int(m_rows.size()) - 1))];
}

bool KanFaItem::GivesNow() const {
    const PlayInfo& player = *GameData::Instance().playInfo;
    const bool hasStamina = player.infiniteTiliTime > 0 || player.tiLi >= Row()->needTiLi;
    // A Wait of 0 needs no stamina. At 1 the player must have the row's needTiLi or a running time
    // of infinite stamina; a higher value gives nothing now.
    return Wait() == 0 || (Wait() == 1 && hasStamina);
}

std::vector<FellingItem::Step> KanFaItem::Steps() const {
    std::vector<Step> steps;
    for (const auto& row : m_rows)
        steps.push_back({row->needTiLi, row->needTime, row->dropId, row->addExp, row->lastDropId});
    return steps;
}

FellingItem::Progress KanFaItem::RecordAt(const std::string& cell) {
    constexpr int kHalfAnHour = 1800;
    m_kanFaSateInfo = Model().GetKanFaStateInfo(cell);
    if (!m_kanFaSateInfo) {
        m_kanFaSateInfo = std::make_shared<KanFaStateInfo>();
        m_kanFaSateInfo->localplace = cell;
        // Limited ones get 1800 seconds. For the others both values stay 0, and updateItemSprite
        // then starts no stay for them.
        m_kanFaSateInfo->mineLeftTime = m_itemInfo->IsLimitKuang() ? kHalfAnHour : 0;
        m_kanFaSateInfo->createTime = m_kanFaSateInfo->mineLeftTime > 0 ? Clock::Now() : 0;
        Model().AddKanFaState(m_kanFaSateInfo);
    }
    const Rec<KanFaStateInfo>& info = m_kanFaSateInfo;
    // Each field is passed along with the record that owns it, so FellingItem works on the saved
    // record itself and not on a copy. That is why save needs nothing but the list.
    return {.cell = {info, &info->localplace},
            .step = {info, &info->step},
            .state = {info, &info->state},
            .seconds = {info, &info->leftTime},
            .began = {info, &info->curTime},
            .videos = {info, &info->watchTvTime},
            .drops = {info, &info->dropList},
            .save = [] { Model().kanFaList.SaveSoon(); }};
}

// The member is already empty when the model drops the record. RemoveKanfaItem and the callbacks
// of ShowStay take an empty member as a sign that the item is leaving.
void KanFaItem::RemoveRecord() { Model().RemoveKanFa(std::exchange(m_kanFaSateInfo, nullptr)); }

int KanFaItem::StepTime(const Step& step) const {
    // What doesn't stand on a cell takes the plain time from the table, without pets or events.
    if (!StandsOnCell())
        return step.seconds;
    float buff = Hooks::petBuff(kStepTimeBuff);
    // The buff is the share that is saved, and fractions are cut off: 0.25 turns 50 seconds into
    // 37. The event hook comes afterwards and so has the last word.
    int seconds = buff == 0 ? step.seconds : int((1 - buff) * float(step.seconds));
    stepTime(*this, seconds);
    return seconds;
}

std::function<void()> KanFaItem::Help() const {
    // Stays empty unless an event fills it in.
    std::function<void()> help;
    if (StandsOnCell())
        explained(*this, help);
    return help;
}

// A level may still be missing for the next statue, or it doesn't take part here yet: until then one before has its turn.
static std::string PartFor(int statue, const DropInfo& drops) {
    const std::string id = Split(EntryAt(drops.diaoXiangCaiLiaos, statue), ',')[0];
    if (FellingItem::Falls(id) && Holds(DropRows::DropMaterials(drops.dropId), id))
        return id;
    // If the entry for statue 2 doesn't fit, 1 is tried and then 0; after that the result is
    // empty.
    return statue > 0 ? PartFor(statue - 1, drops) : "";
}

static std::string FamilyOf(const std::string& itemId) {
    const Rec<ItemInfo> item = ItemRows::GetItemInfoById(itemId);
    return item ? item->itemType : "";
}

// The families of which the player's tasks ask for something
static std::set<std::string> Wished() {
    constexpr int kItems = 1;
    std::set<std::string> families;
    // Just unfinished tasks that ask for items count. Their descStr may name several ids, and two
    // ids of one family make one wish.
    for (const auto& [taskId, task] : TaskModel::Instance().taskStateDic)
        if (Rec<TaskInfo> row = TaskModel::RowOf(taskId); row && row->descType == kItems && !TaskModel::Instance().IsComplete(*task))
            for (const std::string& id : Split(row->descStr, ','))
                families.insert(FamilyOf(id));
    return families;
}

// Something for the next friend comes first. Then one part of each family for which a task leads here, or else one of the statue
// for which this player collects.
std::vector<std::string> KanFaItem::MayGive(const Step& step) const {
    std::vector<std::string> ids;
    if (Rec<DropInfo> drops = DropRows::GetDropInfo(step.dropId)) {
        std::set<std::string> wished = Wished();
        const int friends = GameData::Instance().playInfo->roleLevel;
        // roleLevel serves as the index of the next friend. With five entries and a level of 5
        // there is no next one, and the text stays empty.
        const std::string next = friends < int(drops->roleCaiLiaos.size()) ? Split(drops->roleCaiLiaos[size_t(friends)], ',')[0] : "";
        if (Falls(next)) {
            ids.push_back(next);
            // The friend's part also meets a wish for its family, so no second part of that family
            // is added for a task.
            wished.erase(FamilyOf(next));
        }
        // Measured after the friend's part, so that just a part found for a task keeps the
        // statue's part out.
        const size_t own = ids.size();
        for (const std::string& id : DropRows::DropMaterials(step.dropId))
            if (Falls(id) && wished.erase(FamilyOf(id)))
                ids.push_back(id);
        if (const std::string part = PartFor(PlayerView::Now().statueActiveLevel(), *drops); ids.size() == own && !part.empty())
            ids.push_back(part);
    }
    // The ordinary candidates follow at the end, and the order tells which matter more. They
    // aren't compared with those above, so an id can occur twice.
    for (const std::string& id : FellingItem::MayGive(step))
        ids.push_back(id);
    return ids;
}

void KanFaItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    bool first = !m_tileInfo;
    // Must be replaced before the base class runs, because Steps and Row read from it.
    m_rows = RowsOf(tileInfo->itemId);
    FellingItem::updateItemSprite(tileInfo);
    if (first)
        ShowLook();  // what its record tells is known only now
    // Done at the first call alone, so a later change of the tile doesn't set up a second clock.
    if (first && tileInfo->IsOpen() && m_kanFaSateInfo->createTime != 0)
        ShowStay();
}

void KanFaItem::ShowLook() {
    FellingItem::ShowLook();
    std::string picture;
    if (m_kanFaSateInfo)
        looks(*this, picture);
    if (!picture.empty())
        Owner().Get<ItemSprite>()->SetPicture("itemIcon/" + picture);
}

void KanFaItem::StayFor(int seconds) {
    m_kanFaSateInfo->createTime = Clock::Now();
    // With seenTime at 0 the full time remains until the player has seen the item; ShowStay then
    // waits for that look.
    m_kanFaSateInfo->seenTime = 0;
    m_kanFaSateInfo->mineLeftTime = seconds;
    Model().kanFaList.Save();
    ShowLook();
    ShowStay();
}

void KanFaItem::ShowStay() {
    // The clock can outlive the record, so left and busy check for it. Any state but Idle counts
    // as busy, which covers drops that still wait to be placed.
    LimitTime::Show(&Owner(), {
        .left = [this] { return m_kanFaSateInfo ? m_kanFaSateInfo->GetLeftLimitTime() : 0; },
        .busy = [this] { return m_kanFaSateInfo && m_kanFaSateInfo->state != KanFaStateInfo::Idle; },
        .over = [this] { RemoveKanfaItem(); },
    });
    if (m_kanFaSateInfo->seenTime == 0)
        FirstLook::Await(&Owner(), [this] {
            m_kanFaSateInfo->seenTime = Clock::Now();
            Model().kanFaList.Save();
        });
}

// Work

// The magnet has no use for it, and as long as it is in use a tap does nothing else.
void KanFaItem::ClickPrefaItem() {
    if (!CommondInfo::usemagent)
        FellingItem::ClickPrefaItem();
}

// The tutorial waits for somebody to be sent to work. Its arrows at trees and rocks may have outlived the lesson. Those at other
// things, such as a first order, tell of what is still to be done.
static void GoOnWithTutorial(const ItemCreateFactory& board) {
    constexpr float kFirstBlows = 2.5f;
    GameData& game = GameData::Instance();
    // Just lessons 3 and 9 are waiting for this; they move on to 4 and 10, and the new number is
    // stored at once.
    if (game.guidId == 3 || game.guidId == 9) {
        Store::SetInt("GuideId", ++game.guidId);
        LookOn(kFirstBlows);
    }
    // Done at every start of work, whatever the lesson.
    for (Object* work : board.GetItemListByKindType(ItemInfo::Felling))
        work->Send("HideJianTou");
}

void KanFaItem::Begun(const Step& step) {
    FirstLook::Had(Owner());
    m_kanFaSateInfo->lastTime = m_kanFaSateInfo->curTime;
    // Kept in the record so that ShowWork can show the same worker again after the game has been
    // reloaded.
    m_kanFaSateInfo->workerId = m_worker->workerId;
    if (!StandsOnCell())
        return;
    PetBuffBackCoin(step.stamina);
    PetBuffBackMainTili(step.stamina);
    GoOnWithTutorial(Board());
}

// He takes up his tool, works on until the time is over, and is glad.
void KanFaItem::ShowWork() {
    static const char* const kWorkers[] = {"gong1", "gong2"};
    // One figure at a time: a repeated call leaves the running animation alone.
    if (workSpineAni)
        return;
    int id = m_kanFaSateInfo->workerId;
    Object* worker = Object::Create("worker", &Owner());
    worker->SetLocalPosition({0.62f, -0.3f});
    workSpineAni = &worker->Add<Figure>();
    Figure* figure = workSpineAni;
    figure->SetHeight(56);
    // Ids 0 and 1 have a figure of their own; any other, such as the -1 that FreeWorker leaves,
    // gets the common one.
    figure->SetData(id == 0 || id == 1 ? kWorkers[id] : "gong0");
    // A step begun in this very second starts with work1. One taken up later goes straight into
    // the work2 loop, and one whose time has run out plays work4 once.
    bool begins = m_kanFaSateInfo->curTime == Clock::Now(), atOnce = Work().Left() < 1;
    figure->Play(0, atOnce ? "work4" : begins ? "work1" : "work2", !atOnce && !begins);
    // The time is looked at when a clip ends, not when it runs out. So work2 finishes its round,
    // work3 follows, and its end calls EndStep. TimeIsUp does nothing for this reason, and a step
    // lasts a little longer than its seconds.
    figure->OnClipEnd(this, [this, figure](const std::string& ended) {
        if (!Work().cell)
            return;  // it has left the board in this very frame
        if (ended == "work3" || ended == "work4")
            EndStep();
        else if (Work().Left() < 1)
            figure->Play(0, "work3", false);
        else if (ended == "work1")
            figure->Play(0, "work2", true);
    });
    // Gives the new figure its layer and order, which it would otherwise get at the next sorting.
    UpdateSortOrder(0);
    Sounds::Play("sound_collecting");
}

// He stands before what he works on.
void KanFaItem::UpdateSortOrder(int index) {
    FellingItem::UpdateSortOrder(index);
    if (!workSpineAni)
        return;
    auto sprite = Owner().Get<Sprite>();
    workSpineAni->SetLayer(sprite->GetLayer());
    workSpineAni->SetOrder(sprite->Order() + 1);
}

void KanFaItem::FreeWorker() {
    if (workSpineAni)
        Workers::Leave(&std::exchange(workSpineAni, nullptr)->Owner());
    m_kanFaSateInfo->workerId = -1;
    FellingItem::FreeWorker();
}

void KanFaItem::Rolled(std::vector<std::string>& drops) {
    Hooks::dailyTask(9, 1);
    Hooks::newbieTask(9, 1);
    if (m_itemInfo->kindType == ItemInfo::RichTree)
        Hooks::newbieTask(23, 1);
    // Comes last, so events see the final list and may still change it.
    rolled(*this, drops);
}

void KanFaItem::StepDone(const Step& step) {
    Rewards::Earn(ItemIds::kExperience, step.exp, Owner().Position());
    ShowAddItem(ItemIds::experience, step.exp);
    Hooks::mainTask(7, m_itemInfo->itemId);
    TaskModel::comesFurther();
    stepDone(*this);
}

std::string KanFaItem::UsedUp(const Step& last) {
    const auto& waiting = m_kanFaSateInfo->overlayids;
    // The first one waiting goes before what the last step leaves behind. The hook then sees this
    // choice and may replace it.
    std::string next = waiting.empty() ? last.leaves : waiting.front();
    usedUp(*this, next);
    Hooks::mainTask(6, m_itemInfo->itemId);
    Hooks::newbieTask(5, 1);
    Stories::Felled(m_itemInfo->itemId);
    return next;
}

// Several in one place

// What an event hands out one after another joins the one that stands there already.
static bool JoinsAnother(const ItemInfo& info, Vec3 from) {
    auto& board = *ItemCreateManager::Instance();
    // Without the overlay mark, or with none of the family on the board, nothing is changed and
    // the answer is false.
    Object* first = info.IsOverLayKuang() ? board.GetItemByItemType(info.itemType) : nullptr;
    auto item = PartOf<KanFaItem>(first);
    if (!item)
        return false;
    item->AddOverIds(info.itemId);
    Object* ghost = first->CopyLook(&board.Owner());
    ghost->SetPosition(from);
    ghost->SetLocalScale(0.3f);
    // The flight below takes 0.5 seconds and the growing 0.6, so the copy has arrived before it is
    // destroyed.
    ScaleTo(ghost, 1, 0.6f).OnEnd([ghost = Ref<Object>(ghost)] { ghost->Destroy(); });
    Vec3 bend = CommonUtils::CalcControlPosUp(from, first->Position(), 2, {0, 1});
    PathTo(ghost, BezierUtils::GetBeizerPointList(from, bend, first->Position(), 12), 0.5f, false).SetEase(Ease::Linear);
    return true;
}
// The comma drops the result of Add; the variable exists to have this registered at startup.
static const bool s_joins = (ItemCreateManager::taken.Add(JoinsAnother), true);

void KanFaItem::AddOverIds(const std::string& itemId) {
    m_kanFaSateInfo->AddIdToOverlayList(itemId);
    Model().kanFaList.SaveSoon();
    ShowWaiting();
}

void KanFaItem::ShowWaiting() {
    size_t waiting = m_kanFaSateInfo->overlayids.size();
    if (waiting > 0 && !m_waiting)
        m_waiting = Layouts::Create("ItemStack", &Owner());
    if (!m_waiting)
        return;
    m_waiting->SetActive(waiting > 0);
    // The one that stands there is counted too: two waiting show as ×3.
    m_waiting->At<Label>("leftNum/text").SetText("×" + ToText(int(waiting) + 1));
}

void KanFaItem::ShowState() {
    FellingItem::ShowState();
    ShowWaiting();
    ShowBadge();
    // Comes after the two calls above, which may have created the stack and the badge.
    LimitTime::Arrange(Owner());
}

// What costs nothing says so.
void KanFaItem::ShowBadge() {
    bool isFree = StandsOnCell() && Row() && Row()->needTiLi == 0;
    // Being free goes before whatever events want to say; their hook isn't even asked then.
    std::string text = isFree ? Texts::Of(Texts::free) : badge(*this);
    if (!text.empty() && !m_badge)
        m_badge = Layouts::Create("ItemBadge", &Owner());
    if (!m_badge)
        return;
    m_badge->SetActive(!text.empty());
    m_badge->At<Label>("plate/text").SetText(text);
}

void KanFaItem::YuanDifun() {
    ItemCreateFactory& board = Board();
    // Cell, list and board are taken before the base class runs, since the record and this object
    // may be gone afterwards. PassOn is static for the same reason.
    std::string cell = m_kanFaSateInfo->localplace;
    std::vector<std::string> waiting = m_kanFaSateInfo->overlayids;
    FellingItem::YuanDifun();
    PassOn(board, cell, waiting);
}

// Unless it is just leaving anyway
void KanFaItem::RemoveKanfaItem() {
    if (!m_kanFaSateInfo)
        return;
    ItemCreateFactory& board = Board();
    std::string cell = m_kanFaSateInfo->localplace;
    std::vector<std::string> waiting = m_kanFaSateInfo->overlayids;
    Owner().Send("DestroyItem");
    // The first one waiting is put on the cell here, as PassOn expects; it adds just the others.
    if (!waiting.empty())
        board.CreateItemByIdLocal(waiting.front(), cell);
    PassOn(board, cell, waiting);
}

// The first of them has come up, and the others wait behind it.
void KanFaItem::PassOn(const ItemCreateFactory& board, const std::string& cell, const std::vector<std::string>& waiting) {
    // An event may have put something else on the cell. If that is no KanFaItem, nothing is handed
    // on.
    auto next = waiting.empty() ? nullptr : PartOf<KanFaItem>(board.GetItemByLocal(cell));
    // Begins at 1 because entry 0 is the one that came up. Of A, B and C, A now stands there and
    // gets B and C in their old order.
    for (size_t i = 1; next && i < waiting.size(); ++i)
        next->AddOverIds(waiting[i]);
}
