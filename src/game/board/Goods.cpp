/*
 * Rolls a row of the drop table into a list of item ids, which the hooks then change or thin out
 * in place.
 */
#include "game/board/Goods.h"

#include "game/core/CommonUtils.h"
#include "game/core/rows/DropRows.h"

Goods::List Goods::Roll(int dropId) {
    return CommonUtils::AddCreateItemToList(DropRows::GetDropItemList(dropId));
}

void Goods::AskEvents(List& goods, int stamina) {
    if (stamina > 0)
        eventAdds(goods, stamina);
    // Comes second, so what an event has just added can be bettered too.
    eventBetters(goods);
}

void Goods::RemoveOutdated(List& goods) {
    std::erase_if(goods, [](const std::string& id) { return isOutdated(id); });
}
