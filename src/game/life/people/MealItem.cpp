/*
 * Ties meals, the items of kind 7, to this component and lets a tap share out their rewards.
 * ShareOut goes on with the record of a meal already begun, or takes a fresh one. What finds no
 * room stays in rewardList, and the record is saved with it; once the list is empty, the meal
 * gives its stars and is destroyed. updateItemSprite keeps the record on the meal's cell, and
 * GoBackWork drops it.
 */
#include "game/life/people/MealItem.h"

#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/data/Store.h"
#include "engine/sound/Sounds.h"
#include "game/core/Texts.h"
#include "game/core/rows/StarRows.h"
#include "game/land/ItemCreateManager.h"
#include "game/life/people/OrderRewardModel.h"
#include "game/life/people/Orders.h"
#include "game/net/AdManager.h"
#include "game/ui/Moment.h"

COMPONENT(MealItem, ItemPrefaScript);

constexpr int kMeal = 7;

static const bool s_class = ItemCreateManager::items.OfKind(kMeal, Use<MealItem>);
static const bool s_tap = ItemCreateManager::taps.OfKind(kMeal, [](BaseItem& meal) {
    meal.Owner().Get<MealItem>()->ShareOut();
    return true;
}, Texts::tapToCollect);

static OrderRewardModel& Model() { return OrderRewardModel::Instance(); }

// The record goes where the meal goes. At first the cell tells whether there is one; later it may still have that of another
// meal that is just changing places with this one.
void MealItem::updateItemSprite(const Rec<MapTileInfo>& tileInfo) {
    // Has to come before the base call, after which m_tileInfo may no longer be null.
    if (!m_tileInfo)
        m_rewards = Model().GetFoodRewards(tileInfo->localPos);
    ItemPrefaScript::updateItemSprite(tileInfo);
    if (m_rewards && m_rewards->localPos != tileInfo->localPos) {
        m_rewards->localPos = tileInfo->localPos;
        Model().foodRewards.Save();
    }
}

void MealItem::GoBackWork() {
    // The member is emptied first, so a second call finds nothing to remove.
    if (auto rewards = std::exchange(m_rewards, nullptr))
        Model().RemoveFromList(rewards);
    ItemPrefaScript::GoBackWork();
}

// The first reward for a meal that this player opens
static void CountFirst(const std::string& itemId) {
    if (itemId != "2150" || Store::Has("buryingPoint"))
        return;
    AdManager::GameBuryingPoint("20307");
    Store::SetInt("buryingPoint", 1);
}

void MealItem::ShareOut() {
    constexpr float kFallsOut = 1.2f;
    auto rewards = m_rewards ? m_rewards : OrderRewardModel::Fresh(m_itemInfo->itemId);
    if (rewards->rewardList.empty())
        return;
    rewards->localPos = m_tileInfo->localPos;
    // When this fails, nothing is kept or saved: an untasted meal stays untasted.
    if (!Board().CreateItemByList(rewards->rewardList, rewards->localPos, Owner().Position()))
        return;
    LookOn(kFallsOut);
    Sounds::Play("chest_open");
    CountFirst(m_itemInfo->itemId);
    if (!rewards->rewardList.empty()) {
        // A null former record means the first taste. Only then does the record join the list;
        // later taps just save what is left.
        if (!std::exchange(m_rewards, rewards))
            Model().AddToRewardList(rewards);
        Model().foodRewards.Save();
        return updateCompose();
    }
    Orders::stars(StarRows::GetOrderActStarById(ToInt(m_itemInfo->itemId)), Owner().Position());
    PlayEffect("ItemBursts");
    // Fetched before the meal is destroyed, because the last item is created afterwards, on the
    // cell that the record still names.
    ItemCreateFactory& board = Board();
    Owner().Send("DestroyItem");
    if (!rewards->lastItemId.empty())
        board.CreateItemByIdLocal(rewards->lastItemId, rewards->localPos);
}
