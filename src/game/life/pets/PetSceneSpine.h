#pragma once

#include <string>
#include <vector>

#include "engine/core/Object.h"
#include "engine/core/Math.h"
#include "game/life/pets/PetSystemData.h"

struct EventData;

// A way for a pet across the main map, as roads have it: "0,0 2.5,-1". The scene has one for each.
class PetLine : public Component {
public:
    std::string way;
};

// A pet on a walk: to the end of its line and back again, with a trick at every point.
class PetSceneSpine : public Component {
public:
    // Whoever is to walk comes to the map, and whoever isn't goes.
    static void Follow(const PetData& pet);
    static void FollowAll();
    // One of the three clips in which a pet does what it likes best
    static std::string AnyTrick();

    void OnCreate() override;
    void OnUpdate() override;
    void InitPetLines(int index, int id);

private:
    void StarChanged(const EventData&);
    void LoadStar();
    void NextLeg();

    std::vector<Vec3> m_line;
    int m_petid = 0, m_star = 0;
    int m_at = 0, m_next = 0, m_way = 1;
    double m_started = 0;
    bool m_walks = false;
};
