#include "game/core/Stories.h"

#include <algorithm>

#include "engine/core/Strings.h"
#include "game/core/EventManager.h"
#include "game/core/GameData.h"
#include "game/core/GameModelManager.h"

template <class Fits>
static bool Begin(const char* code, Fits&& fits) {
    for (const auto& line : GameModelManager::Instance().listStory())
        if (line->apperaType == code && fits(line->apperaCanshu)) {
            EventManager::dispatchEvent(EventType::PLAYSTORY, line->id);
            return true;
        }
    return false;
}

void Stories::LandOpened(int mapType) {
    Begin("3", [=](const std::string& land) { return land == ToText(mapType); });
}

bool Stories::TaskDone(int taskId) {
    return Begin("2", [=](const std::string& task) { return task == ToText(taskId); });
}

// "LEVEL;[ITEM,ITEM]": one of the items, from that level on.
void Stories::ItemMade(const std::string& itemId) {
    Begin("6", [&](const std::string& when) {
        auto parts = Split(when, ';');
        if (parts.size() < 2 || ToInt(parts[0]) > GameData::Instance().playInfo->playerLevel)
            return false;
        auto items = Split(Replace(Replace(parts[1], "[", ""), "]", ""), ',');
        return std::find(items.begin(), items.end(), itemId) != items.end();
    });
}
