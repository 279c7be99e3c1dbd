/*
 * Hooks an event's own things into the drops of felled trees and rocks and into what other work
 * gives, and marks them as outdated once the event isn't open.
 */
#include "game/events/WorkBrings.h"

#include "engine/core/Lists.h"
#include "engine/core/Random.h"
#include "game/board/Goods.h"
#include "game/land/KanFaItem.h"

void WorkBrings(const TimedEvent& event, const std::vector<std::string>& items, std::function<int(int stamina)> count) {
    const int order = event.GetPlan().order;
    auto add = [=](Goods::List& goods, int stamina) {
        // The count is asked once, before the loop; no stamina means nothing is added. A count
        // above zero needs at least one item in the list.
        for (int left = stamina > 0 ? count(stamina) : 0; left > 0; --left)
            goods.push_back(items[size_t(Random::Range(0, int(items.size())))]);
    };
    KanFaItem::rolled.Add(order, [=](const KanFaItem& felled, Goods::List& drops) {
        if (felled.Row()->roleType)
            add(drops, felled.Row()->needTiLi);
    });
    Goods::eventAdds.Add(order, add);
    // The event is held by reference, so it has to outlive this handler; the items are copied.
    Goods::isOutdated.Add(order, [&event, items](const std::string& id) { return Holds(items, id) && !event.IsOpen(); });
}
