#pragma once

#include <functional>

#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/core/Signal.h"

class RecyclingList;

// Sits on every cell of a grid and knows which entry it shows now.
class ScrollGridCell : public Component {
public:
    void UpdatePos(int column, int row, int entry);
    void SetObjIndex(int made) { objIndex = made; }

    int x = 0, y = 0;  // column, and row from the top
    int index = 0;     // of the entry
    int objIndex = 0;  // the cell's own number
};

// A grid of equal cells that scrolls downwards. It builds itself, as many columns as fit, from its own size and its
// one child "cell", the model: code adds what fills a cell and tells how many entries there are.
class ScrollGridVertical : public Component {
public:
    void SetCellCount(int count);
    // Also fills the cells that are there already.
    void AddCellListener(Living* owner, std::function<void(ScrollGridCell&)> callback);
    void RemoveCellListener(const Living* owner) { onCellUpdateList.Forget(owner); }
    void RefreshAllCells();
    void Init();

    Ref<Object> tempCell;  // "cell", unless another is given

private:
    void Fill(int entry, Object& cell);

    Ref<RecyclingList> m_list;
    Signal<ScrollGridCell&> onCellUpdateList;
    int m_made = 0;
};
