#include "game/land/PointAt.h"

#include "game/board/BaseItem.h"
#include "game/board/ItemPanel.h"
#include "game/core/EventManager.h"
#include "game/land/ItemInfoBar.h"

void PointAt(Object& thing) {
    ItemPanel::CloseAny();  // it would call the map back to itself
    thing.Send("ShowJianTou", 3.f);
    EventManager::dispatchEvent(EventType::MOVECAMERA, thing.Position());
    ItemInfoBar::Tell(PartOf<BaseItem>(&thing));
}
