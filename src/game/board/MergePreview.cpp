/*
 * Keeps one preview at a time: each Show first sends the old group home and hides its marks, then
 * takes over the new group, which is why End is a Show with nothing. After Take there are no
 * members left to send home, but the next Show still hides the marks.
 */
#include "game/board/MergePreview.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/draw/Image.h"
#include "game/board/BaseMoveCtl.h"
#include "game/board/DragMarks.h"

void MergePreview::Show(BaseMoveCtl* target, Group group, DragMarks* marks) {
    for (BaseMoveCtl* member : Take())
        if (member) {
            member->MoveToEndPos(false);
            member->Owner().Get<Sprite>()->SetLook(Look::Normal);
        }
    if (m_marks)
        m_marks->HideGroup();
    targetItem = target;
    m_marks = marks;
    isCheck = std::move(group);
    if (isCheck.empty())
        return;
    std::vector<Cell> cells;
    for (const BaseMoveCtl* member : isCheck)
        cells.push_back(Cell::Of(member->Tile()->localPos));
    // The item in hand isn't in the group, so it is counted on top: four cells make five.
    m_marks->ShowGroup(cells, int(cells.size()) + 1);
    LeanTowards(*target);
}

void MergePreview::LeanTowards(const BaseMoveCtl& target) const {
    for (BaseMoveCtl* member : isCheck) {
        Object* item = &member->Owner();
        item->Get<Sprite>()->SetLook(Look::Glow);
        // The target's way to itself has length zero, which the next step would divide by.
        if (member == &target)
            continue;
        Vec3 way = target.Home() - member->Home();
        // Dividing by the length makes the lean 0.15 long, however far apart the cells are.
        Tween lean = MoveTo(item, member->Home() + way * (0.15f / way.Length()), 0.3f);
        lean.SetEase(Ease::InQuad).SetLoops(-1, Loop::BackAndForth).SetId("board", item);
    }
}
