/*
 * Turns an object with one model cell into a scrolling grid by adding a content object, a mask, a
 * scroll view and a recycling list. The first count triggers this. After that, counts and
 * refreshes go to the list, which calls back for each cell it shows, and the listeners fill that
 * cell.
 */
#include "engine/widgets/ScrollGridVertical.h"

#include "engine/core/Log.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "engine/widgets/RecyclingList.h"
#include "engine/widgets/ScrollView.h"

COMPONENT(ScrollGridCell, Component);
COMPONENT(ScrollGridVertical, Component, SetCellCount, RefreshAllCells);

void ScrollGridCell::UpdatePos(int column, int row, int entry) {
    x = column;
    y = row;
    index = entry;
}

void ScrollGridVertical::Init() {
    if (!tempCell)
        tempCell = Owner().Find("cell");
    if (!tempCell)
        return LogWarn("tempCell不能为空！");
    // The scroll view looks for a child named "content" when it is created, and the list for a
    // scroll view, so they are made in this order.
    Object* content = Object::Create("content", &Owner());
    content->SetSize(Owner().Size());
    tempCell->SetName("cell");
    tempCell->SetParent(content);
    // An unseen picture takes the touches between the cells.
    if (!Owner().Get<Visual>())
        Owner().Add<Image>();
    Owner().Add<Mask>();
    Owner().Add<ScrollView>();
    m_list = &Owner().Add<RecyclingList>();
    // A grid 350 wide with cells of 100 gets 3 columns; a cell wider than the grid still gets one.
    m_list->columns = std::max(1, int(Owner().Size().x / tempCell->Size().x));
    m_list->fill = [this](int entry, Object& cell) { Fill(entry, cell); };
}

void ScrollGridVertical::Fill(int entry, Object& cell) {
    ScrollGridCell* shown = cell.Get<ScrollGridCell>().Get();
    if (!shown) {
        shown = &cell.Add<ScrollGridCell>();
        shown->SetObjIndex(m_made++);
    }
    // With 3 columns, entry 7 stands in column 1, row 2.
    shown->UpdatePos(entry % m_list->columns, entry / m_list->columns, entry);
    onCellUpdateList(*shown);
}

void ScrollGridVertical::SetCellCount(int count) {
    if (!m_list)
        Init();
    if (m_list)
        m_list->SetCount(count);
}

void ScrollGridVertical::AddCellListener(Living* owner, std::function<void(ScrollGridCell&)> callback) {
    onCellUpdateList.Listen(owner, std::move(callback));
    RefreshAllCells();
}

void ScrollGridVertical::RefreshAllCells() {
    if (m_list)
        m_list->Refresh();
}
