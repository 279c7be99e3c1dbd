#pragma once

#include "game/land/ItemPrefaScript.h"

struct OrderFoodRewards;

// A meal that a friend has handed over. A tap shares it out onto free cells; what finds no room waits for the next one and
// goes where the meal goes.
class MealItem : public ItemPrefaScript {
public:
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    bool CanMerge() const override { return !m_rewards && ItemPrefaScript::CanMerge(); }
    bool NeedsRoom() const override { return true; }
    void GoBackWork() override;
    void ShareOut();

private:
    Rec<OrderFoodRewards> m_rewards;  // of one that has been tasted
};
