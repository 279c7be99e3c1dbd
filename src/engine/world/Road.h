#pragma once

#include <string>
#include <vector>

#include "engine/draw/Visual.h"

// A way that curves over the land, whatever the cells below it. It lies on the ground: items stand on it, and clouds hide
// it. Its picture is a piece of it, seen from above and laid end to end.
//     <road way="0,0 2.5,-1 6,-1" width="0.8" picture="world/road"/>
// lays two: first "world/road_edge", then the road itself, so that roads run into each other without a seam. What stands
// above the water has a `drop`: so many cells lower lies its edge.
class Road : public Visual {
public:
    // Goes through these places, in cells, as smoothly as they allow. The width is that of the picture, in cells too.
    // "0,0 2.5,-1"
    static std::vector<Vec2> Places(const std::string& way);
    static Vec2 ToWorld(Vec2 place);
    void Lay(const std::vector<Vec2>& places, float width, const std::string& picture);

protected:
    void Paint(Painter& painter) override;
    Rect Reach() const override;

private:
    std::vector<Vec2> m_way;  // in cells, in short steps
    float m_width = 0;
    std::string m_picture;
};
