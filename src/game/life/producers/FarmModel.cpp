/*
 * Keeps the records of all fields and moves them from state to state. Create() starts one ripe;
 * Harvested() sets it growing or lets it wither, and Ripen() fills it with goods again. Clear()
 * takes stamina and starts the clearing, and Cleared() rolls the parting gift. The caller has to
 * bring Ripen() and Cleared() at the right moment, as neither checks the state.
 */
#include "game/life/producers/FarmModel.h"

#include <algorithm>

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/board/Goods.h"
#include "game/core/GameData.h"
#include "game/core/Hooks.h"
#include "game/core/Models.h"
#include "game/core/rows/DropRows.h"
#include "game/core/rows/ProducerRows.h"

using Farm = FarmModel::Farm;

static const bool s_model = Models::Add<FarmModel>();

FarmModel& FarmModel::Instance() {
    static FarmModel model;
    return model;
}

Rec<FarmInfo> FarmStateInfo::Row() const {
    // An unknown item gets an empty row instead of null, so callers can read it without asking.
    Rec<FarmInfo> row = ProducerRows::farmDic().Get(itemId);
    return row ? row : std::make_shared<FarmInfo>();
}

Job FarmStateInfo::JobOf(const Farm& info) {
    // Each pair joins the record to one of its own fields, so the job works on the field's times
    // themselves.
    return {{info, &info->leftTime}, {info, &info->curTime}, {info, &info->watchTvTime}, [] { FarmModel::Instance().Save(); }};
}

Farm FarmModel::GetFarmStateInfo(const std::string& localPos) const {
    return First(farmStateList, [&](const auto& farm) { return farm->localplace == localPos; });
}

int FarmModel::LeftOf(const FarmInfo& row, int harvests, const std::vector<std::string>& ready) {
    const int least = ToInt(Split(DropRows::GetDropInfo(row.dropId1)->randomDropNum, ',').front());
    // Goods that lie ready count as they are, and their harvest isn't counted again. With num 5, 2
    // harvests, 2 goods ready and at least 3 a time: 2 + 2 * 3 = 8.
    const int coming = row.num - harvests - (ready.empty() ? 0 : 1);
    return int(ready.size()) + coming * least;
}

int FarmModel::StillGives(const std::string& goods) const {
    int left = 0;
    // Relies on the order of the states: Ripe and Growing come first, and later ones give no more
    // crops.
    for (const Farm& farm : farmStateList)
        if (farm->state <= FarmStateInfo::Growing && farm->Row()->chanChuId == goods)
            left += LeftOf(*farm->Row(), farm->clickTime, farm->itemList);
    return left;
}

Farm FarmModel::Create(const std::string& itemId, const std::string& localPos) {
    auto farm = std::make_shared<FarmStateInfo>(FarmStateInfo{.itemId = itemId, .localplace = localPos});
    farmStateList.push_back(farm);
    // Also saves, so the field has to be in the list by now.
    Ripen(farm);
    return farm;
}

void FarmModel::Move(const Farm& farm, const std::string& localPos) {
    farm->localplace = localPos;
    Save();
}

void FarmModel::Remove(const Farm& farm) {
    std::erase(farmStateList, farm);
    Save();
}

int FarmModel::GrowingTime(int seconds) {
    constexpr int kFarmBuff = 12033;
    // Halved first, then cut by the buff: 601 seconds become 300, and with a buff of 0.25, 225.
    if (GameData::Instance().isOpenFastFarming == 1)
        seconds /= 2;
    return int((1 - Hooks::petBuff(kFarmBuff)) * float(seconds));
}

void FarmModel::Ripen(const Farm& farm) {
    farm->state = FarmStateInfo::Ripe;
    farm->leftTime = 0;
    farm->itemList = Goods::Roll(farm->Row()->dropId1);
    Save();
}

void FarmModel::Harvested(const Farm& farm) {
    Rec<FarmInfo> row = farm->Row();
    // This harvest is counted before the comparison: with num 3, the first two start new growth
    // and the third withers the field.
    bool withers = ++farm->clickTime >= row->num;
    farm->state = withers ? FarmStateInfo::Withered : FarmStateInfo::Growing;
    farm->buffList.clear();
    if (!withers)
        FarmStateInfo::JobOf(farm).Begin(GrowingTime(row->needTime1));
    Save();
}

bool FarmModel::Clear(const Farm& farm) {
    Rec<FarmInfo> row = farm->Row();
    PlayInfoCtl& player = GameData::Instance().playInfoCtl;
    // Both checks come before any change, so after a refusal the state and the stamina are as
    // before.
    if (farm->state != FarmStateInfo::Withered || !player.GetTiLiIsEnough(row->needTiLi))
        return false;
    farm->state = FarmStateInfo::Clearing;
    FarmStateInfo::JobOf(farm).Begin(row->needTime2);
    player.CostTiLi(row->needTiLi);
    return true;
}

void FarmModel::Cleared(const Farm& farm) {
    farm->state = FarmStateInfo::Cleared;
    farm->itemList = Goods::Roll(farm->Row()->dropId2);
    Goods::AskEvents(farm->itemList);
    Save();
}
