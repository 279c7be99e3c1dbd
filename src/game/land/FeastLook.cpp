#include "engine/core/Lists.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "engine/world/TileMap.h"
#include "game/core/EventManager.h"

namespace {
// What stands on the main map in a week of the year that looks like no other: its ground and its trees are seen as others,
// and it has a tune of its own.
class FeastLook : public Component {
public:
    void OnCreate() override;
    void OnDestroy() override { EventManager::removeEventListener(EventType::OPENYUNEVENT, {this, &FeastLook::OnLandOpen}); }

    std::string grounds, pictures;  // "grass snow moss drift": each is seen as the next one
    std::string tune;

private:
    static std::string SeenAs(const std::vector<std::string>& pairs, const std::string& name);
    void OnLandOpen(const EventData&) { Cover(); }
    void Cover();
};
}
COMPONENT(FeastLook, Component);
SETTINGS(FeastLook, grounds, pictures, tune);

void FeastLook::OnCreate() {
    Cover();
    EventManager::addEventListener(EventType::OPENYUNEVENT, {this, &FeastLook::OnLandOpen});
    auto pairs = Split(pictures, ' ');
    for (Sprite* sprite : Owner().AllDown<Sprite>(true))
        if (std::string seen = SeenAs(pairs, sprite->PictureName()); !seen.empty())
            sprite->SetPicture(seen);
    Sounds::PlayMusic(tune);
}

std::string FeastLook::SeenAs(const std::vector<std::string>& pairs, const std::string& name) {
    for (size_t i = 0; i + 1 < pairs.size(); i += 2)
        if (pairs[i] == name)
            return pairs[i + 1];
    return "";
}

void FeastLook::Cover() {
    auto land = PartOf<TileMap>(Scene::Find("Grid/ground"));
    if (!land)
        return;
    auto pairs = Split(grounds, ' ');
    const auto tiles = land->Tiles();
    for (const auto& [cell, ground] : tiles)
        if (std::string seen = SeenAs(pairs, ground); !seen.empty())
            land->Set(cell, seen);
}
