#pragma once

#include <vector>

#include "game/maps/valley/ExplorGround.h"
#include "game/maps/valley/ExplorTables.h"

// What only makes it a valley: far views, landmarks, water, lamps. Some of it comes when something is done.
class ExplorSights : public Component {
public:
    void OnCreate() override;
    void WanderOn();

    // People go round the water of a part.
    static void SpareWater(ExplorGround& ground, int part);

private:
    std::vector<Object*> PlaceDue();

    std::vector<Rec<ExplorScenery>> m_later = ExplorConfigManager::Scenery();
};
