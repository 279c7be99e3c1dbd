#pragma once

#include <functional>
#include <string>

#include "engine/core/Component.h"
#include "engine/input/Touch.h"
#include "engine/world/Grid.h"
#include "game/board/DragMarks.h"

// A picture in a panel that can be dragged onto the board, and is an item there as soon as it comes down on a free cell. From
// anywhere else it flies back.
class DragOut : public Component, public Touchable {
public:
    bool TakesDrags() const override { return !itemId.empty(); }
    void OnDragBegin(const Touch& touch) override;
    void OnDrag(const Touch& touch) override;
    void OnDragEnd(const Touch& touch) override;
    void OnHide() override;

    std::string itemId;
    // Whoever keeps it gives it away and saves that; false when it is no longer there.
    std::function<bool()> giveAway;
    std::function<bool(Cell)> mayDrop;       // only there, where somebody says so
    std::function<void()> begun, refused;
    std::function<void(Object& item)> done;  // it stands on the board

private:
    bool Fits(const Touch& touch) const;
    void PutBack();

    Ref<Object> m_flying;
    Ref<DragMarks> m_marks;
};
