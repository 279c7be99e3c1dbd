/*
 * Holds the saved records of the two animal farms and moves them through their states. Parts on
 * the board wake a farm, AddPart fills it, Build and Complete lead to Built, and Complete makes
 * the stalls. From then on a stall goes round: TakeIn or Harvested puts an animal in, Harvested
 * counts its gifts until it is Spent, Clear pays stamina for its farewell goods, and the next
 * Harvested empties the stall. Animals without a stall are only a number, leftItemNum, which
 * Harvested draws from.
 */
#include "game/life/producers/LivesFarmsModel.h"

#include <algorithm>
#include <map>

#include "engine/core/Lists.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/Goods.h"
#include "game/core/BuildModel.h"
#include "game/core/Demand.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/ItemIds.h"
#include "game/core/Models.h"
#include "game/core/PlayerView.h"
#include "game/core/TaskModel.h"
#include "game/core/rows/ItemRows.h"
#include "game/core/rows/ProducerRows.h"
#include "game/life/producers/FarmModel.h"

using Farm = LivesFarmsModel::Farm;
using Stall = LivesFarmsModel::Stall;

static const bool s_model = Models::Add<LivesFarmsModel>();
// These answers are hooked up while the program starts, but the model is only asked when somebody
// calls them.
static const bool s_answers = [] {
    Demand::isMet.Add([](const ItemInfo& item) { return LivesFarmsModel::Instance().IsFull(item); });
    PlayerView::Now().farmState = [](int kindType) {
        constexpr int kCowParts = 9;
        // Any kind other than kCowParts is answered with the coop's state.
        const char* farm = kindType == kCowParts ? ItemIds::cowShed : ItemIds::coop;
        return LivesFarmsModel::Instance().GetLiveFarmSateInfoByItemId(farm)->state;
    };
    // With its builder it is whole.
    TaskModel::begun.Add([](const TaskInfo& task, int) {
        Farm farm = task.taskType == TaskInfo::BuildFarm ? LivesFarmsModel::Instance().GetLiveFarmSateInfoByItemId(task.canshu) : nullptr;
        // The builder counts as a fifth part: with all four parts in this gives 4 / 5 = 0.8. Tasks
        // of another type get 0.
        return farm ? float(farm->curItemNum) / float(LivesFarmsStateInfo::kParts + 1) : 0;
    });
    return true;
}();

LivesFarmsModel& LivesFarmsModel::Instance() {
    static LivesFarmsModel model;
    return model;
}

Rec<FarmInfo> LivesFramsInfo::Row() const { return ProducerRows::farmDic().Get(itemId); }

Job LivesFramsInfo::JobOf(const Stall& info) {
    // Each pointer shares ownership of the whole record, so a Job copied into a clock keeps the
    // stall alive and writes to the very fields that are saved.
    return {{info, &info->leftTime}, {info, &info->curTime}, {info, &info->watchTime}, [] { LivesFarmsModel::Instance().Save(); }};
}

Job LivesFarmsStateInfo::JobOf(const Farm& info) {
    return {{info, &info->letfTime}, {info, &info->curTime}, {info, &info->watchTime}, [] { LivesFarmsModel::Instance().Save(); }};
}

Stall LivesFarmsStateInfo::GetEmptyFarmInfo() const {
    return First(liveFarmsList, [](const auto& stall) { return stall->state == LivesFramsInfo::Empty; });
}

// Rebuilds the list by position, 0 to 3, and can be run again on a list that is already right. The
// first record found for a place is kept with its progress; null entries, second records for a
// place and positions out of range drop out.
void LivesFarmsStateInfo::MakeStalls() {
    std::vector<Stall> stalls;
    for (int place = 0; place < kStalls; ++place) {
        Stall stall = First(liveFarmsList, [=](const auto& known) { return known && known->position == place; });
        if (!stall)
            stall = std::make_shared<LivesFramsInfo>(LivesFramsInfo{.position = place});
        // Set before the goods are rolled below, because Row looks up the animal by this id.
        stall->itemId = LivesFarmsModel::AnimalOf(itemId);
        // Comes before the check for goods, so that a stall saved while Clearing gets its farewell
        // goods in the same pass.
        if (stall->state == LivesFramsInfo::Clearing)
            stall->state = LivesFramsInfo::Cleared;
        bool isReady = stall->state == LivesFramsInfo::Ready, hasCleared = stall->state == LivesFramsInfo::Cleared;
        // Only an empty list is rolled. Goods that are still waiting stay as they are, so loading
        // again doesn't change them.
        if ((isReady || hasCleared) && stall->RewardList.empty())
            stall->RewardList = Goods::Roll(isReady ? stall->Row()->dropId1 : stall->Row()->dropId2);
        stalls.push_back(stall);
    }
    liveFarmsList = std::move(stalls);
}

void LivesFarmsStateInfo::AfterLoad() {
    if (state == Collecting && curItemNum >= kParts)
        state = Assembled;
    if (state == Built)
        MakeStalls();
}

// Never returns null: a farm that isn't known yet is created Asleep and put into the list. Any id
// but the coop's gets the shed's part id.
Farm LivesFarmsModel::GetLiveFarmSateInfoByItemId(const std::string& itemId) {
    if (Farm farm = First(liveFarmsStateList, [&](const auto& farm) { return farm->itemId == itemId; }))
        return farm;
    auto farm = std::make_shared<LivesFarmsStateInfo>(
        LivesFarmsStateInfo{.itemId = itemId, .preItemId = itemId == ItemIds::coop ? "1220" : "1110"});
    liveFarmsStateList.push_back(farm);
    return farm;
}

// Goes through the getter above, so both records exist afterwards. Null means that the id is a
// part of neither farm.
Farm LivesFarmsModel::GetStateInfoByPreItemId(const std::string& preItemId) {
    for (const char* id : {ItemIds::cowShed, ItemIds::coop})
        if (Farm farm = GetLiveFarmSateInfoByItemId(id); farm->preItemId == preItemId)
            return farm;
    return nullptr;
}

int LivesFarmsModel::StillGives(const std::string& goods) const {
    int left = 0;
    for (const Farm& farm : liveFarmsStateList) {
        const FarmInfo& animal = *ProducerRows::farmDic().Get(AnimalOf(farm->itemId));
        if (farm->state != LivesFarmsStateInfo::Built || animal.chanChuId != goods)
            continue;
        // Waiting animals have given nothing yet, so each counts with its whole yield. Those in
        // stalls count by what they have given and what still lies ready; Spent and Cleared ones
        // add nothing.
        left += farm->leftItemNum * FarmModel::LeftOf(animal, 0, {});
        for (const Stall& stall : farm->liveFarmsList)
            if (stall->state == LivesFramsInfo::Ready || stall->state == LivesFramsInfo::Growing)
                left += FarmModel::LeftOf(animal, stall->pickTime, stall->RewardList);
    }
    return left;
}

bool LivesFarmsModel::IsFull(const ItemInfo& young) const {
    return std::ranges::any_of(liveFarmsStateList, [&](const Farm& farm) {
        // Compares item types, not ids. Three waiting animals still leave the farm open to more;
        // the fourth makes it full.
        return farm->leftItemNum >= LivesFarmsStateInfo::kStalls &&
               ItemRows::GetItemInfoById(AnimalOf(farm->itemId))->itemType == young.itemType;
    });
}

// Building

void LivesFarmsModel::CountParts() {
    std::map<std::string, int> lying;
    for (const auto& [key, tile] : GlobalManager::mainMapCtl().m_openDic)
        if (BuildModel::Instance().MayGive(*tile))
            ++lying[tile->itemId];
    for (const char* id : {ItemIds::cowShed, ItemIds::coop}) {
        Farm farm = GetLiveFarmSateInfoByItemId(id);
        // A part id that wasn't met on the board reads as 0 from the map, so a farm whose last
        // loose part is gone is noticed too.
        int before = std::exchange(farm->preItemNum, lying[farm->preItemId]);
        // Waking goes one way: a count that falls back to 0 doesn't put the farm to sleep again.
        if (farm->state == LivesFarmsStateInfo::Asleep && farm->preItemNum > 0)
            farm->state = LivesFarmsStateInfo::Collecting;
        if (before == farm->preItemNum)
            continue;
        Save();
        EventManager::dispatchEvent(EventType::ACTIVELIVEFARMS, farm);
    }
}

bool LivesFarmsModel::AddPart(const Farm& farm) {
    if (farm->state != LivesFarmsStateInfo::Collecting)
        return false;
    // The fourth part makes the count reach kParts and changes the state, so a fifth is turned
    // away by the check above.
    if (++farm->curItemNum >= LivesFarmsStateInfo::kParts)
        farm->state = LivesFarmsStateInfo::Assembled;
    Save();
    TaskModel::comesFurther();
    return true;
}

void LivesFarmsModel::Build(const Farm& farm) {
    farm->state = LivesFarmsStateInfo::Building;
    Rec<ItemInfo> item = ItemRows::GetItemInfoById(farm->itemId);
    LivesFarmsStateInfo::JobOf(farm).Begin(GameData::Instance().GetBuildTime(item->needTime));
}

// The parts stay in, as curItemNum isn't touched, so the farm can be built again without new ones.
// Time already worked is lost: Build begins with the full time.
void LivesFarmsModel::Stop(const Farm& farm) {
    farm->state = LivesFarmsStateInfo::Assembled;
    farm->letfTime = 0;
    Save();
}

void LivesFarmsModel::Complete(const Farm& farm) {
    farm->state = LivesFarmsStateInfo::Built;
    farm->finishid = 0;
    farm->MakeStalls();
    Save();
}

// Animals

void LivesFarmsModel::TakeIn(const Farm& farm) {
    // A newcomer with a free stall skips growing and has its first goods at once.
    if (Stall stall = farm->GetEmptyFarmInfo())
        Grown(stall);
    else
        ++farm->leftItemNum;
    Save();
}

// The first time it has something with it.
void LivesFarmsModel::Grown(const Stall& stall) {
    stall->state = LivesFramsInfo::Ready;
    stall->RewardList = Goods::Roll(stall->Row()->dropId1);
    Save();
}

// Call it when the stall's goods have been taken; the state it finds tells which goods they were.
// After Ready the animal grows again or is spent, after Cleared it leaves.
int LivesFarmsModel::Harvested(const Farm& farm, const Stall& stall) {
    Rec<FarmInfo> row = stall->Row();
    // Remembered here because the state is overwritten below, while the experience at the end
    // depends on it.
    bool leaves = stall->state == LivesFramsInfo::Cleared;
    stall->buffList.clear();
    if (leaves) {
        stall->state = LivesFramsInfo::Empty;
        // Back to 0 before the next animal moves in, or that one would start with its forerunner's
        // count and be spent too early.
        stall->pickTime = 0;
        if (farm->leftItemNum > 0) {
            --farm->leftItemNum;
            Grown(stall);
        }
    } else if (++stall->pickTime < row->num) {
        stall->state = LivesFramsInfo::Growing;
        LivesFramsInfo::JobOf(stall).Begin(FarmModel::GrowingTime(row->needTime1));
    } else {
        stall->state = LivesFramsInfo::Spent;
    }
    Save();
    return leaves ? row->addExp2 : 0;
}

bool LivesFarmsModel::Clear(const Stall& stall) {
    Rec<FarmInfo> row = stall->Row();
    PlayInfoCtl& player = GameData::Instance().playInfoCtl;
    // Both conditions are checked before anything changes, so a refusal costs nothing. A stall in
    // any other state is refused as well.
    if (stall->state != LivesFramsInfo::Spent || !player.GetTiLiIsEnough(row->needTiLi))
        return false;
    // From here a second call is refused, so the stamina is paid once. The stall isn't Empty yet:
    // TakeIn passes it by until Harvested has run.
    stall->state = LivesFramsInfo::Cleared;
    stall->RewardList = Goods::Roll(row->dropId2);
    Goods::AskEvents(stall->RewardList);
    Save();
    player.CostTiLi(row->needTiLi);
    return true;
}
