/*
 * Holds the saved state of the statues and moves each one along: parts are counted on the board
 * and brought, a build runs, then producing, taking the goods and resting follow one another in a
 * circle. The callers drive these steps, and a refused part or production returns false without
 * changing anything. Lookups go through Statues(), which first adds missing records, or through
 * Sorted(), which also puts the shared list in order. Time is kept by a Job working on fields of
 * the record. The hooks registered at the top let tasks, notices and the player view ask without
 * knowing this class.
 */
#include "game/life/producers/StatueModel.h"

#include <algorithm>
#include <map>
#include <set>

#include "engine/core/Clock.h"
#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "engine/core/Strings.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/Goods.h"
#include "game/core/BuildModel.h"
#include "game/core/CommonUtils.h"
#include "game/core/Demand.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"
#include "game/core/Hooks.h"
#include "game/core/ItemIds.h"
#include "game/core/ListExtend.h"
#include "game/core/Models.h"
#include "game/core/PlayerView.h"
#include "game/core/TaskModel.h"
#include "game/core/Unseen.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ProducerRows.h"
#include "game/net/NetRecords.h"

using Statue = StatueModel::Statue;

static const bool s_model = Models::Add<StatueModel>();
// The lambdas fetch the model when they are asked, not while statics are being initialised, so
// registering them needs no statue data yet.
static const bool s_answers = [] {
    // Once no statue can gain a star, statue chests and items of the statues' families count as
    // met demands.
    Demand::isMet.Add([](const ItemInfo& item) {
        StatueModel& statues = StatueModel::Instance();
        return statues.AllHaveAllStars() && (item.itemType == FamilyIds::statueChests || statues.OfFamily(item.itemType));
    });
    PlayerView::Now().statueOpenLevel = [] { return StatueModel::Instance().GetHasOpenLevel(); };
    // With its builder it is whole.
    TaskModel::begun.Add([](const TaskInfo& task, int) {
        // Progress is counted in fifths: four parts of four give 4 / 5 = 0.8, and the last fifth
        // is left for the build. The parameter list must not be empty for such a task, since its
        // first entry is the statue's id.
        Statue statue = task.taskType == TaskInfo::WakeStatue ? StatueModel::Instance().GetStateInfoByType(Listed(task.canshu).front()) : nullptr;
        return statue ? float(statue->curItemNum) / float(StatueStateInfo::kParts + 1) : 0;
    });
    PlayerView::Now().statueActiveLevel = [] { return StatueModel::Instance().GetActiveLevel(); };
    NoticeDataInfo::fill.Add([](NoticeDataInfo& notice) {
        int left = StatueModel::Instance().GetLongTime();
        // The notice wants a point in time, not a duration, so the seconds left are added to the
        // present; 0 means that no statue rests.
        notice.fourth_status = left > 0;
        notice.fourth_time = left > 0 ? Clock::Now() + left : 0;
    });
    return true;
}();

StatueModel& StatueModel::Instance() {
    static StatueModel model;
    return model;
}

// Records

// Each is of the kind that its place among all of them says.
StatueModel::StatueModel() {
    statueList.onRead.Add([this] {
        const auto& ids = GameData::statueIds;
        Unseen(statueList).Sort(statueList, [&](const Statue& statue) { return Holds(ids, statue->itemId); });
        // The type is the one-based place of the id in statueIds, so the first id gets 1. It is
        // written anew after reading, whatever type the save held, because Row() looks its data up
        // by it.
        for (const Statue& statue : statueList)
            statue->statueType = int(std::ranges::find(ids, statue->itemId) - ids.begin()) + 1;
    });
}

// statueIds and statuePreList run in parallel: the same index gives a statue and its part. An
// unknown id gives an empty string.
static std::string PartOfStatue(const std::string& itemId) {
    const auto& ids = GameData::statueIds;
    auto at = std::find(ids.begin(), ids.end(), itemId);
    return at == ids.end() ? "" : GameData::statuePreList[size_t(at - ids.begin())];
}

void StatueStateInfo::AfterLoad() {
    preItemId = PartOfStatue(itemId);
    curStar = std::clamp(curStar, 1, kMostStars);
    // AddPart refuses a statue that already has four parts, so one saved as still waiting for them
    // would never get on. It is moved to the next state here.
    if (state == WAITOPEN && curItemNum >= kParts)
        state = WAITCREATE;
}

// Stars count from 1 and the table from 0: star 3 reads index 2, which is 4 for animals and 8 for
// gifts. The clamp keeps a star such as 0 or 6 inside the table.
static int ByStar(int star, const int (&luck)[StatueStateInfo::kMostStars]) {
    return luck[std::clamp(star, 1, StatueStateInfo::kMostStars) - 1];
}
int StatueStateInfo::AnimalLuck(int star) { return ByStar(star, {1, 2, 4, 6, 8}); }
int StatueStateInfo::GiftLuck(int star) { return ByStar(star, {6, 7, 8, 8, 10}); }

Rec<StatueInfo> StatueStateInfo::Row() const { return ProducerRows::GetStatueInfoByStar(statueType, curStar); }

// The job gets the record's own fields, each with the record that owns it, so its times are those
// that are saved with the statue. Build, Produce and the countdown in the dialog share them this
// way.
Job StatueStateInfo::JobOf(const Statue& info) {
    return {{info, &info->cdTime}, {info, &info->curTime}, {info, &info->watchTime}, [] { StatueModel::Instance().Save(); }};
}

// A save from before a statue came doesn't know it, nor does one that somebody has tampered with.
std::vector<Statue>& StatueModel::Statues() {
    // Runs at each access, so every id in statueIds has a record afterwards. New ones go to the
    // end, which is why code that needs an order must use Sorted().
    const auto& ids = GameData::statueIds;
    for (size_t i = 0; i < ids.size(); ++i)
        if (!First(statueList, [&](const auto& statue) { return statue->itemId == ids[i]; }))
            statueList.push_back(std::make_shared<StatueStateInfo>(StatueStateInfo{
                .statueType = int(i) + 1, .itemId = ids[i], .preItemId = GameData::statuePreList[i]}));
    return statueList;
}

Statue StatueModel::GetStateInfoByType(const std::string& itemId) {
    return First(Statues(), [&](const auto& statue) { return statue->itemId == itemId; });
}

Statue StatueModel::GetStateInfoByPreItemId(const std::string& preItemId) {
    return First(Statues(), [&](const auto& statue) { return statue->preItemId == preItemId; });
}

// Compares with the family of the statue's own item, so each statue id needs an item row. Null
// when the family belongs to no statue, which the demand hook relies on.
Statue StatueModel::OfFamily(const std::string& itemType) {
    return First(Statues(), [&](const auto& statue) {
        return ItemRows::GetItemInfoById(statue->itemId)->itemType == itemType;
    });
}

bool StatueModel::StatueHasComplete(const std::string& itemId) {
    Statue statue = GetStateInfoByType(itemId);
    return statue && statue->Built();
}

// How far the player has come

std::vector<Statue>& StatueModel::Sorted() {
    // Reorders the shared list itself, not a copy, so places in it hold for this order. Ids are
    // compared as numbers, since as text "10" would come before "9".
    auto& statues = Statues();
    std::stable_sort(statues.begin(), statues.end(),
                     [](const auto& a, const auto& b) { return ToInt(a->itemId) < ToInt(b->itemId); });
    return statues;
}

int StatueModel::GetActiveLevel() {
    const auto& statues = Sorted();
    auto next = std::find_if(statues.begin(), statues.end(), [](const auto& statue) { return statue->state <= StatueStateInfo::WAITOPEN; });
    // With no statue left that wants parts, the search ends behind the list, and the minimum pulls
    // it back to the last one: 13 for fourteen statues.
    return int(std::min(next, statues.end() - 1) - statues.begin());
}

int StatueModel::GetCurActivityStatueId() { return ToInt(Sorted()[size_t(GetActiveLevel())]->itemId); }

// Gathers the families lying on tiles of open type 0 or 4, then walks back from the last statue to
// the first one whose part is of such a family and of use. The result 0 stands for the first
// statue as well as for no match.
int StatueModel::GetHasOpenLevel() {
    GameModelManager& tables = GameModelManager::Instance();
    std::set<std::string> families;
    for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic)
        if (Rec<ItemInfo> item = tables.GetItemInfoById(tile->itemId); item && (tile->openType == 0 || tile->openType == 4))
            families.insert(item->itemType);
    const auto& statues = Sorted();
    for (size_t i = statues.size(); i-- > 0;)  // many stand, and parts of them lie, on lands that open before they are of use
        if (Rec<ItemInfo> part = tables.GetItemInfoById(statues[i]->preItemId);
            part && families.contains(part->itemType) && CommonUtils::IsOfUse(*part))
            return int(i);
    return 0;
}

int StatueModel::GetHasJianZaoStataue() {
    const auto& statues = Sorted();
    // Counts from WAITCREATE on, so a statue with all its parts is included before it is built.
    return int(std::ranges::count_if(statues, [](const auto& statue) { return statue->state > StatueStateInfo::WAITOPEN; }));
}

std::vector<Statue> StatueModel::RandomGetStatue(int count) {
    const auto& statues = Sorted();
    // Takes that many from the front of the sorted list, which picks the right ones as long as
    // statues get their parts in that order.
    std::vector<Statue> drawn(statues.begin(), statues.begin() + GetHasJianZaoStataue());
    return ListExtend::GetRandomChilds(std::move(drawn), count);
}

int StatueModel::GetLongTime() {
    int longest = 0;
    for (const Statue& statue : Statues())
        if (statue->state == StatueStateInfo::INCD)
            longest = std::max(longest, StatueStateInfo::JobOf(statue).Left());
    return longest;
}

// The shop

static std::string Growing() {
    const auto& built = GameData::Instance().playInfo->diaoXiangList;
    // Searches from the back, so the last entry with fewer than five stars wins. Empty when there
    // is none.
    auto latest = std::find_if(built.rbegin(), built.rend(), [](const std::string& id) {
        Statue statue = StatueModel::Instance().GetStateInfoByType(id);
        return statue && statue->curStar < StatueStateInfo::kMostStars;
    });
    return latest == built.rend() ? "" : *latest;
}

std::string StatueModel::ForSale() {
    GameData& game = GameData::Instance();
    if (game.playInfo->diaoXiangList.empty())
        return game.playInfoCtl.GetCurrentJiHuoStatueId();
    // The first statue that isn't active decides alone. If its part is not of use yet, later ones
    // are not tried, and the shop falls back to Growing().
    for (size_t i = 0; i < GameData::statueIds.size(); ++i)
        if (const std::string& id = GameData::statueIds[i]; !game.playInfoCtl.StatuesIsActive(id))
            return CommonUtils::IsOfUse(*ItemRows::GetItemInfoById(GameData::statuePreList[i])) ? id : Growing();
    return Growing();
}

bool StatueModel::AllHaveAllStars() {
    // The sizes have to be compared too, because Growing() is also empty when nothing has been
    // built.
    return GameData::Instance().playInfo->diaoXiangList.size() == GameData::statueIds.size() && Growing().empty();
}

// Parts

// Those that are still to be built don't count.
void StatueModel::UpdateAllPreItem() {
    std::map<std::string, int> lying;
    for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic)
        if (Holds(GameData::statuePreList, tile->itemId) && BuildModel::Instance().MayGive(*tile))
            ++lying[tile->itemId];
    for (const Statue& statue : Statues()) {
        // A part that no longer lies anywhere has no entry in the map, and the lookup then yields
        // 0, so the count also falls back to nothing.
        int before = std::exchange(statue->preItemNum, lying[statue->preItemId]);
        bool wakes = statue->state == StatueStateInfo::NOOPEN && statue->preItemNum > 0;
        if (wakes)
            statue->state = StatueStateInfo::WAITOPEN;
        // A statue that wakes is reported even if its count is the same, say 2 before and 2 now,
        // because its state has changed.
        if (!wakes && before == statue->preItemNum)
            continue;
        Save();
        EventManager::dispatchEvent(EventType::UPDATESTATUEPRENUM, statue);
    }
}

bool StatueModel::AddPart(const Statue& statue) {
    if (statue->state != StatueStateInfo::WAITOPEN || statue->curItemNum >= StatueStateInfo::kParts)
        return false;
    // The fourth part changes the state, so a fifth is refused above. The tasks are told last, as
    // their progress is read from curItemNum.
    if (++statue->curItemNum == StatueStateInfo::kParts)
        statue->state = StatueStateInfo::WAITCREATE;
    Save();
    TaskModel::comesFurther();
    return true;
}

// Building

void StatueModel::Build(const Statue& statue) {
    // The state is set before the job begins, so a save made at that moment already shows the
    // build.
    statue->state = StatueStateInfo::INCREATE;
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(statue->itemId);
    StatueStateInfo::JobOf(statue).Begin(GameData::Instance().GetBuildTime(item->needTime));
}

void StatueModel::Complete(const Statue& statue) {
    // This is the state from which Produce starts, and to which Rested returns.
    statue->state = StatueStateInfo::CREATECOMPLETE;
    statue->finishid = 0;
    GameData::Instance().playInfoCtl.JihuoDiaoXiang(statue->itemId);
    Save();
}

// Producing

int StatueModel::CostOf(const StatueStateInfo& statue) const {
    // productionTime counts the productions begun so far, so 0 means the free first one.
    return statue.productionTime == 0 ? 0 : statue.Row()->needTiLi;
}

// Animals take a way of their own. Those that still wait are joined by the new ones.
static void PartAnimals(StatueStateInfo& statue) {
    auto isAnimal = [](const std::string& id) { return ItemRows::GetItemInfoById(id)->isZoo == 1; };
    // Animals are appended to those still waiting before they are erased from the goods; the other
    // way round they would be lost.
    std::copy_if(statue.rewardList.begin(), statue.rewardList.end(), std::back_inserter(statue.animalList), isAnimal);
    std::erase_if(statue.rewardList, isAnimal);
}

static void PerhapsARareOne(StatueStateInfo& statue, const StatueInfo& row) {
    const auto& rare = row.redAnimalList;
    // The chance is a fraction: 0.05 gives 5, which beats the draws 0 to 4, so 5 in 100. The
    // strict comparison keeps a chance of 0 from ever winning.
    if (!rare.empty() && row.redDopPro * 100 > float(Random::Range(0, 100)))
        statue.animalList.push_back(rare[size_t(Random::Range(0, int(rare.size())))]);
}

bool StatueModel::Produce(const Statue& statue) {
    constexpr int kHour = 3600, kEventsFrom = 2;
    Rec<StatueInfo> row = statue->Row();
    // Reckoned before productionTime goes up, or the first production would cost stamina.
    int cost = CostOf(*statue);
    if (statue->state != StatueStateInfo::CREATECOMPLETE || !GameData::Instance().playInfoCtl.GetTiLiIsEnough(cost))
        return false;
    statue->rewardList = Goods::Roll(row->dropId);
    PartAnimals(*statue);
    // The count is still that of earlier productions, so the first two pass a cost of 0 and the
    // third is the first to pass its own. Animals have already been taken out of the list.
    Goods::AskEvents(statue->rewardList, statue->productionTime >= kEventsFrom ? cost : 0);
    PerhapsARareOne(*statue, *row);
    ++statue->productionTime;
    statue->state = StatueStateInfo::INREWARD;
    // The rest is timed from here, in hours turned to seconds (2 become 7200), though INCD begins
    // when the goods have been taken. Time spent on taking them therefore counts as rest.
    StatueStateInfo::JobOf(statue).Begin(row->cdTime * kHour);
    if (cost > 0)
        GameData::Instance().playInfoCtl.CostTiLi(cost);
    return true;
}

// Doesn't look whether goods are left; the caller must call it after the last one.
int StatueModel::Harvested(const Statue& statue) {
    int exp = statue->Row()->addExp;
    statue->state = StatueStateInfo::INCD;
    statue->buffList.clear();
    Save();
    auto& profile = GameData::Instance().playInfo;
    profile->curExp += exp;
    profile.Save();
    return exp;
}

void StatueModel::Rested(const Statue& statue) {
    statue->state = StatueStateInfo::CREATECOMPLETE;
    Save();
}

// Beyond the fifth star every full measure earns a treat.
bool StatueModel::Feed(const Statue& statue, const std::string& itemId) {
    bool full = statue->curStar >= StatueStateInfo::kMostStars;
    // The lower bound of 1 keeps a row without needed experience from causing a division by zero.
    int needed = full ? StatueStateInfo::kOverflow : std::max(1, statue->Row()->needExp);
    statue->curExp += ItemRows::GetItemInfoById(itemId)->eatExp;
    int reached = statue->curExp / needed;
    if (full)
        statue->rewardNum += reached;
    else if (reached > 0)
        ++statue->curStar;
    // A meal gives at most one star and the rest is kept: 230 of 100 needed gives one star and
    // leaves 130. With five stars all full measures are used up: 2100 gives two treats and leaves
    // 100.
    statue->curExp -= needed * (full ? reached : std::min(reached, 1));
    Save();
    return reached > 0 && !full;
}
