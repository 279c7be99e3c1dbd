#pragma once

#include <string>
#include <vector>

#include "game/core/Saved.h"
#include "game/core/rows/SpecialOrderInfo.h"

// What a meal on the board still has to give: an entry for each piece, and what stays on its cell in the end.
struct OrderFoodRewards {
    std::string localPos;
    std::vector<std::string> rewardList;
    std::string lastItemId;
    RECORD(OrderFoodRewards, localPos, rewardList, lastItemId);
};

// The meals that have been tasted, by their cells. A full board lets one give only a part at a time.
class OrderRewardModel {
public:
    static OrderRewardModel& Instance();

    Saved<std::vector<Rec<OrderFoodRewards>>> foodRewards{
        "OrderFoodRewards", WhenMissing::CreateEmpty, {10, "orderRewardList", "", WhenAbsent::Clear}};

    Rec<OrderFoodRewards> GetFoodRewards(const std::string& localPos) const;
    void AddToRewardList(const Rec<OrderFoodRewards>& info);
    void RemoveFromList(const Rec<OrderFoodRewards>& info);

    // The meals that magic makes
    static const std::vector<Rec<SpecialOrderInfo>>& SpecialOrders();
    // All that a meal gives, untouched.
    static Rec<OrderFoodRewards> Fresh(const std::string& mealId);
};
