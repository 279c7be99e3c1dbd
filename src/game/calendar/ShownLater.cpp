/*
 * Holds a list of rewards still to be shown: Keep adds to it, Fly shows some and takes them off,
 * and OnDestroy flies the rest from the middle of the view.
 */
#include "game/calendar/ShownLater.h"

#include <algorithm>

#include "engine/core/Object.h"
#include "engine/draw/View.h"
#include "game/ui/Rewards.h"

COMPONENT(ShownLater, Component);

void ShownLater::OnDestroy() {
    if (!m_rewards.empty())
        Rewards::Fly(m_rewards, View::ShownNow().Centre());
}

void ShownLater::Keep(const std::vector<ItemReawrdInfo>& rewards) { std::ranges::copy(rewards, std::back_inserter(m_rewards)); }

void ShownLater::Fly(const std::vector<ItemReawrdInfo>& rewards, Vec3 from) {
    for (const ItemReawrdInfo& reward : rewards) {
        // One entry goes for each reward shown, so two equal ones need two flights. A reward that
        // was never kept flies all the same.
        auto kept = std::ranges::find_if(m_rewards, [&](const auto& one) { return one.itemId == reward.itemId && one.itemNum == reward.itemNum; });
        if (kept != m_rewards.end())
            m_rewards.erase(kept);
    }
    Rewards::Fly(rewards, from);
}
