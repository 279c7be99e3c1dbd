#include "game/events/WorkBrings.h"

#include "game/land/KanFaItem.h"
#include "game/life/producers/Goods.h"

void WorkBrings(const TimedEvent& event, const std::string& item, std::function<int(int stamina)> count) {
    const int order = event.GetPlan().order;
    auto add = [=](Goods::List& goods, int stamina) {
        if (stamina > 0)
            goods.insert(goods.end(), size_t(count(stamina)), item);
    };
    KanFaItem::rolled.Add(order, [=](const KanFaItem& felled, Goods::List& drops) {
        if (felled.Row()->roleType)
            add(drops, felled.Row()->needTiLi);
    });
    Goods::eventAdds.Add(order, add);
    Goods::isOutdated.Add(order, [&event, item](const std::string& id) { return id == item && !event.IsOpen(); });
}
