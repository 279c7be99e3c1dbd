/*
 * Keeps what partly eaten meals still have to give, one record for each cell, and works out the
 * full rewards of a new one. Fresh only builds a record; the caller fills in localPos and stores
 * it with AddToRewardList. Adding and removing save the list at once.
 */
#include "game/life/people/OrderRewardModel.h"

#include "engine/core/Lists.h"
#include "engine/core/Strings.h"
#include "game/core/Models.h"
#include "game/core/ProgressRecords.h"
#include "game/core/Tables.h"
#include "game/core/rows/TaskRows.h"

static const bool s_model = Models::Add<OrderRewardModel>();

static Table<SpecialOrderInfo> s_special("specialOrderList", "acitivtyExcel");

const std::vector<Rec<SpecialOrderInfo>>& OrderRewardModel::SpecialOrders() { return s_special.Rows(); }

OrderRewardModel& OrderRewardModel::Instance() {
    static OrderRewardModel model;
    return model;
}

Rec<OrderFoodRewards> OrderRewardModel::GetFoodRewards(const std::string& localPos) const {
    return First(foodRewards, [&](const auto& info) { return info->localPos == localPos; });
}

void OrderRewardModel::AddToRewardList(const Rec<OrderFoodRewards>& info) {
    foodRewards.push_back(info);
    foodRewards.Save();
}

void OrderRewardModel::RemoveFromList(const Rec<OrderFoodRewards>& info) {
    // Compares pointers, not contents, so it takes the record that GetFoodRewards returned, not an
    // equal copy.
    std::erase(foodRewards, info);
    foodRewards.Save();
}

// One entry for each piece: a count of 3 adds the id three times. A negative count adds none
// instead of turning into a huge size_t.
static void Add(std::vector<std::string>& list, const std::string& itemId, const std::string& count) {
    list.insert(list.end(), size_t(std::max(0, ToInt(count))), itemId);
}

Rec<OrderFoodRewards> OrderRewardModel::Fresh(const std::string& mealId) {
    auto info = std::make_shared<OrderFoodRewards>();
    for (const auto& special : s_special.Rows())
        if (special->itemId == mealId)
            for (const std::string& entry : Split(special->drop, ';'))
                if (auto pair = Split(entry, ','); pair.size() == 2)
                    Add(info->rewardList, pair[0], pair[1]);
    // The menu counts only if the special rows gave nothing, and only then is lastItemId set.
    if (Rec<OrderInfo> order = TaskRows::GetOrderInfoByItemId(mealId); order && info->rewardList.empty()) {
        for (size_t i = 0; i < order->rewardList.size(); ++i)
            Add(info->rewardList, order->rewardList[i], order->rewardNumList[i]);
        info->lastItemId = order->yuandiId;
    }
    return info;
}
