#include "game/land/UnderClouds.h"

#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/View.h"
#include "game/board/ItemPanel.h"
#include "game/core/EventManager.h"
#include "game/core/rows/LandRows.h"
#include "game/land/GridManager.h"
#include "game/ui/Moment.h"

// None on other maps, and where the player can't do anything yet
static Object* SignOf(int mapType) {
    return GridManager::IsOpen(mapType) ? nullptr : Scene::Find("Grid/level" + ToText(mapType)).Get();
}

// Tips make room for what is in the middle of the screen.
static void Show(int mapType, Object& sign) {
    constexpr float kPriceAndArrow = 107 * View::unit;  // above the middle of the land
    constexpr float kPointed = 5;
    LookOn(kPointed);
    ItemPanel::CloseAny();  // it would call the map back to itself
    EventManager::dispatchEvent(EventType::MOVECAMERA, GridManager::MiddleOf(mapType) + Vec3(0, kPriceAndArrow));
    sign.Send("ShowJianTou", kPointed);
}

void UnderClouds::LeadTo(int mapType) {
    if (Object* sign = SignOf(mapType))
        Show(mapType, *sign);
    else
        LeadToNext();
}

void UnderClouds::LeadToNext() {
    for (const auto& land : LandRows::mainUnLockList())
        if (Object* sign = SignOf(land->mapType))
            return Show(land->mapType, *sign);
}
