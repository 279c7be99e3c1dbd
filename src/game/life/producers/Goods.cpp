/*
 * Rolls the goods of a drop id and leaves it to hooks to add to them and to tell which are
 * outdated.
 */
#include "game/life/producers/Goods.h"

#include "game/core/CommonUtils.h"

Goods::List Goods::Roll(int dropId, int stamina) {
    List goods = CommonUtils::AddCreateItemToList(GameModelManager::Instance().GetDropItemList(dropId));
    // Work that cost no stamina, which is the default, gets no additions.
    if (stamina > 0)
        eventAdds(goods, stamina);
    return goods;
}

void Goods::RemoveOutdated(List& goods) {
    std::erase_if(goods, [](const std::string& id) { return isOutdated(id); });
}
