#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Season.h"
#include "engine/sound/Sounds.h"
#include "engine/world/TileMap.h"
#include "game/core/EventManager.h"

namespace {
// What stands on the main map in a week of the year that looks like no other: its ground, its trees and its houses are seen
// as others, and it has a tune of its own.
class FeastLook : public Component {
public:
    void OnCreate() override;
    void OnDestroy() override;

    std::string grounds;  // "grass snow moss drift": each is seen as the next one
    std::string season;   // of the pictures: HOUSE_snow for HOUSE
    std::string tune;

private:
    void OnLandOpen(const EventData&) { Cover(); }
    void Cover();
};
}
COMPONENT(FeastLook, Component);
SETTINGS(FeastLook, grounds, season, tune);

void FeastLook::OnCreate() {
    Season::now = season;
    Cover();
    EventManager::addEventListener(EventType::OPENYUNEVENT, {this, &FeastLook::OnLandOpen});
    Sounds::PlayMusic(tune);
}

void FeastLook::OnDestroy() {
    Season::now.clear();
    EventManager::removeEventListener(EventType::OPENYUNEVENT, {this, &FeastLook::OnLandOpen});
}

void FeastLook::Cover() {
    auto land = PartOf<TileMap>(Scene::Find("Grid/ground"));
    if (!land)
        return;
    auto pairs = Split(grounds, ' ');
    const auto tiles = land->Tiles();
    for (const auto& [cell, ground] : tiles)
        for (size_t i = 0; i + 1 < pairs.size(); i += 2)
            if (pairs[i] == ground)
                land->Set(cell, pairs[i + 1]);
}
