/*
 * Draws the marks on the ground while an item is dragged. ShowCell keeps one pulsing mark that
 * glides along and takes its tint from the Drop value, while ShowGroup replaces it with a mark on
 * each cell of a possible merge. HideGroup clears those and brings the single mark back.
 */
#include "game/board/DragMarks.h"

#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/draw/View.h"

COMPONENT(DragMarks, Component);

constexpr int kAboveGround = 950;  // and above the light that falls on it
static const Color kHome = Color::Hex("#FFFFFF"), kFits = Color::Hex("#FFF7A8"), kRefused = Color::Hex("#FF4B3A"),
                   kMerges = Color::Hex("#FFC400");

DragMarks* DragMarks::Create(Object* board) { return &Object::Create("dragMarks", board)->Add<DragMarks>(); }

Object* DragMarks::AddMark(Cell cell, Color tint) {
    Object* mark = Object::Create("mark", &Owner());
    mark->SetPosition(Grid::Centre(cell));
    Sprite& sprite = mark->Add<Sprite>();
    sprite.SetPicture("world/drop_cell");
    sprite.SetLayer(Layer::zuidiceng);
    sprite.SetOrder(kAboveGround);
    sprite.SetTint(tint);
    return mark;
}

void DragMarks::ShowCell(Cell cell, Drop drop) {
    // Made on the first call and reused afterwards, so the endless fade is started only once.
    if (!m_cell) {
        m_cell = AddMark(cell, kHome);
        FadeTo(m_cell, 0.5f, 0.3f).SetLoops(-1, Loop::BackAndForth);
    }
    m_cell->Get<Sprite>()->SetTint(drop == Drop::Home ? kHome : drop == Drop::Fits ? kFits : kRefused);
    // Ends the glide still under way, or two movements would pull the mark to different cells.
    Tweens::KillId("glide", m_cell);
    MoveTo(m_cell, Grid::Centre(cell), 0.08f).SetId("glide", m_cell);
}

void DragMarks::ShowGroup(const std::vector<Cell>& cells, int count) {
    // Comes before the single mark is hidden, because HideGroup switches that mark on again.
    HideGroup();
    if (m_cell)
        m_cell->SetActive(false);
    for (Cell cell : cells) {
        Object* mark = m_group.emplace_back(AddMark(cell, kMerges));
        mark->SetLocalScale(0.6f);
        ScaleTo(mark, 1, 0.18f).SetEase(Ease::OutBack);
    }
    // The count bubble hangs over the first cell, so cells must not be empty when count is five or
    // more.
    if (count >= 5)
        ShowCount(Grid::Centre(cells.front()) + Vec3(0, 0.95f), count);
}

void DragMarks::ShowCount(Vec3 place, int count) {
    // Kept in the group list, so that HideGroup removes it together with the marks.
    Object* bubble = m_group.emplace_back(Layouts::Create("composetips", &Owner()));
    bubble->SetPosition(place);
    bubble->At<Label>("Text").SetText(ToText(count));
    bubble->SetLocalScale(0);
    ScaleTo(bubble, View::unit, 0.3f).SetEase(Ease::OutBack);
}

void DragMarks::HideGroup() {
    for (Object* mark : std::exchange(m_group, {}))
        if (mark)
            mark->Destroy();
    if (m_cell)
        m_cell->SetActive(true);
}
