#pragma once

#include <vector>

#include "engine/world/TileMap.h"
#include "game/maps/valley/ExplorGround.h"
#include "game/maps/valley/ExplorTables.h"

// What only makes it a valley: far views, landmarks, water, lamps. Some of it comes when something is done.
class ExplorSights : public Component {
public:
    void OnCreate() override;
    void WanderOn();

    // People go round the water of a part, and up no wall.
    static void Spare(ExplorGround& ground, int part, const TileMap& land);

private:
    std::vector<Object*> PlaceDue();

    std::vector<Rec<ExplorScenery>> m_later = ExplorConfigManager::Scenery();
};
