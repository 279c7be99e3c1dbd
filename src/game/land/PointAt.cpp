#include "game/land/PointAt.h"

#include "game/board/BaseItem.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/ItemPanel.h"
#include "game/core/EventManager.h"
#include "game/land/ItemInfoBar.h"
#include "game/ui/Moment.h"

// It may still be on its way there.
static Vec3 PlaceOf(Object& thing) {
    const auto item = PartOf<BaseMoveCtl>(&thing);
    return item ? item->Home() : thing.Position();
}

void PointAt(Object& thing) {
    constexpr float kPointed = 3;
    LookOn(kPointed);
    ItemPanel::CloseAny();  // it would call the map back to itself
    thing.Send("ShowJianTou", kPointed);
    EventManager::dispatchEvent(EventType::MOVECAMERA, PlaceOf(thing));
    ItemInfoBar::Tell(PartOf<BaseItem>(&thing));
}
