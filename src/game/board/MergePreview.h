#pragma once

#include <utility>
#include <vector>

#include "engine/core/Component.h"

class BaseMoveCtl;
class DragMarks;

// Shows what would merge if the item in hand were dropped now: all of it shines, and those around the target lean towards it
// again and again.
class MergePreview {
public:
    using Group = std::vector<Ref<BaseMoveCtl>>;

    // What lies under the finger, or nothing, and what would merge there
    void Show(BaseMoveCtl* target, Group group, DragMarks* marks);
    void End() { Show(nullptr, {}, nullptr); }
    const BaseMoveCtl* Target() const { return targetItem; }
    // The group is about to go: nobody steps back to a cell any more.
    Group Take() { return std::exchange(isCheck, {}); }

    Group isCheck;  // the target and what is joined to it; never the item in hand

private:
    void LeanTowards(const BaseMoveCtl& target) const;

    Ref<BaseMoveCtl> targetItem;
    Ref<DragMarks> m_marks;
};
