#pragma once

#include <string>
#include <unordered_map>
#include <vector>

#include "engine/draw/Visual.h"
#include "game/board/LandAreas.h"

// How the home of a family looks: a row of zoo/placeList.csv. Its ground is that of its cells.
struct ZooPlaceInfo {
    int maptype = 0;
    std::string fence, tint;  // pictures "zoo/fence_…"
    std::string landmark;     // stands at the back,
    int height = 0;           // so high, in canvas units,
    std::vector<std::string> plants;  // and these beside it
    std::vector<std::string> yard;    // lies on its ground, one thing more with each level of the house
    RECORD(ZooPlaceInfo, maptype, fence, tint, landmark, height, plants, yard);
};

// A fence along some sides of cells, painted at once.
class ZooFence : public Visual {
public:
    struct Side {
        Cell cell;
        bool right;  // its lower right one, else the lower left
    };
    void Show(const ZooPlaceInfo& place, std::vector<Side> sides);
    // Its pictures are there.
    bool IsWhole() const;

protected:
    void Paint(Painter& painter) override;
    Rect Reach() const override { return m_reach; }

private:
    void FindEnds();

    std::string m_picture;
    Color m_color;
    std::vector<Side> m_sides;
    std::vector<Cell> m_ends;  // lower corners of cells, at which a hedge has a bush
    Rect m_reach;
};

// Fences and plants of the areas that are open.
class ZooPlaces {
public:
    // Each once
    static void Show(const std::vector<int>& types, const LandAreas::Areas& land, Object& grid);

private:
    using AreaOf = std::unordered_map<Cell, int>;

    // Its way in, from the oldest neighbour
    static Vec2 AddFence(const ZooPlaceInfo& place, const std::vector<Cell>& cells, const AreaOf& areas, Object& home);
    static void AddPlants(const ZooPlaceInfo& place, const std::vector<Cell>& cells, const AreaOf& areas, Object& home);
};
