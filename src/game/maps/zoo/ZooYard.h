#pragma once

#include <string>
#include <vector>

#include "engine/core/Component.h"
#include "engine/world/Grid.h"

struct EventData;

// What a family has made of its home, one thing more with each level of its house: first a path from the gate to the door. All of it
// lies flat below the items. Some who have grown up there walk about.
class ZooYard : public Component {
public:
    void OnShow() override;
    void OnHide() override;
    void Plan(int maptype, const std::vector<Cell>& cells, Vec2 gate, std::vector<std::string> things);

private:
    void Grow(const EventData&);
    void LayPath();
    void Put(const std::string& thing, Vec2 place);
    void LetOut(Vec2 from, Vec2 to);

    std::string m_house, m_animal;
    std::vector<std::string> m_things;  // pictures "zoo/…"
    Vec2 m_gate, m_door, m_left, m_right;  // in cells
    int m_level = 0, m_family = 0;
};
