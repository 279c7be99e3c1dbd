#pragma once

#include "engine/core/Component.h"
#include "engine/input/Touch.h"

// The shovel beside the map. Dragged onto an item that nobody needs any more, and after a question, it digs it out: the
// cell is free, and nothing comes back for it. A tap tells how it is used.
class RemoveItemCtl : public Component, public Touchable {
public:
    bool TakesDrags() const override { return true; }
    void OnDragBegin(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override;
    void OnHide() override;
    void ClickChanZi();

private:
    void SetDragPosition(const Touch& touch);
    void Ask();
    void Dig();
    void DestroyRemoveItem();

    Ref<Object> m_removeItem;  // the mark on the board
    Ref<Object> m_selectItem;  // the item under it that may go
    bool m_removeing = false;
};
