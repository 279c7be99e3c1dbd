#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/world/Grid.h"

// What the board shows while an item is carried over it: the cell on which it would come down, and the cells whose
// items would merge with it.
class DragMarks : public Component {
public:
    static DragMarks* Create(Object* board);

    enum class Drop { Home, Fits, Refused };
    void ShowCell(Cell cell, Drop drop);
    // The first is the target. From five on a bubble over it tells how many will merge.
    void ShowGroup(const std::vector<Cell>& cells, int count);
    void HideGroup();

private:
    Object* AddMark(Cell cell, Color tint);
    void ShowCount(Vec3 place, int count);

    Ref<Object> m_cell;
    std::vector<Ref<Object>> m_group;
};
