/*
 * Sends a tap to the plain item's handling while usemagent is set and to the ripening one
 * otherwise, and offers a spent item for trade where one with presents left would explain them.
 */
#include "game/land/DailyItem.h"

#include "game/core/CommondInfo.h"

COMPONENT(DailyItem, ItemPrefaScript);

void DailyItem::ClickPrefaItem() {
    CommondInfo::usemagent ? ItemPrefaScript::ClickPrefaItem() : RipeningItem::ClickPrefaItem();
}

std::vector<std::string> DailyItem::Ripe() const {
    std::string present = Present();
    // An empty name means that nothing is ripe, so it must not get into the list.
    return present.empty() ? std::vector<std::string>() : std::vector{present};
}

void DailyItem::TappedAtRest() {
    if (IsSpent())
        SpentItem::Offer(*this, [this] { ExplainSpent(); });
    else
        ShowPresents();
}

// What one gets for it hangs over it, as its presents did.
void DailyItem::ShowRest() {
    if (IsSpent())
        ShowSuccessor(SpentItem::GivesWay(m_itemInfo->itemId));
}
