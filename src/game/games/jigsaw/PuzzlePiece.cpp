/*
 * Turns the finger events of one jigsaw piece into moves of that piece or into scrolling of the
 * list it lies in, and draws it with its shadow. A drag begins in one of three ways: the list gets
 * it, the puzzle gives the piece to the hand, or it waits because Take refused. Later events can
 * turn the first and the last into carrying. Init has to come before drawing and hit testing,
 * which read the sheet, the cut and the outline.
 */
#include "game/games/jigsaw/PuzzlePiece.h"

#include <cmath>

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/draw/Painter.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "engine/input/Fingers.h"
#include "engine/widgets/ScrollView.h"
#include "game/games/jigsaw/Puzzle.h"

COMPONENT(PuzzlePiece, Visual);

void PuzzlePiece::Init(Puzzle* puzzle, int index, std::shared_ptr<Plate> sheet, std::shared_ptr<const JigsawCut> cut) {
    m_puzzle = puzzle;
    m_index = index;
    m_sheet = std::move(sheet);
    m_cut = std::move(cut);
    m_outline = m_cut->Outline(index);
}

bool PuzzlePiece::TakesPoint(Vec3 world) const {
    // The outline is in the units of the cut, so the local point is scaled by the widths: with 200
    // in the cut and an owner 100 wide, 30 is tested as 60. An owner without width takes no point,
    // which also avoids a division by zero.
    Vec2 size = Owner().Size();
    return size.x > 0 && Collider::Inside(m_outline, Owner().ToLocal(world) * (m_cut->Size().x / size.x));
}

void PuzzlePiece::SetHeight(float height) {
    if (std::exchange(m_height, height) != height)
        Repaint();
}

void PuzzlePiece::SetFixed(bool fixed) {
    m_fixed = fixed;
    SetHeight(fixed ? 0 : 1);
}

void PuzzlePiece::Glint() {
    FadeTo(&Owner(), 0.8f, 0.3f).SetEase(Ease::OutSine).OnEnd([this] { FadeTo(&Owner(), 1, 0.3f).SetEase(Ease::OutSine); });
}

void PuzzlePiece::Paint(Painter& painter) {
    const TexturePlace& sheet = m_sheet->Place();
    if (sheet.texture < 0)
        return;
    Rect at = m_cut->PlaceOnSheet(m_index), box = Owner().Box();
    TexturePlace place{sheet.texture, at.x, at.y, at.x + at.w, at.y + at.h};
    // The shadow is drawn first so that the piece covers it. At height 1 it is shifted by 2 and 4,
    // at height 0 there is none.
    if (m_height > 0) {
        Rect below = box;
        below.x -= m_height * 2;
        below.y -= m_height * 4;
        painter.Draw(place, below, Color(0x2A, 0x16, 0x08, 90));
    }
    painter.Draw(place, box, {});
}

// Fingers

void PuzzlePiece::OnDragBegin(const Touch& touch) {
    Vec2 way = touch.screen - touch.start;
    // A list that has nothing to scroll leaves even an upright drag to the piece.
    bool rolls = m_puzzle->List()->Range() > 0 && std::abs(way.y) > std::abs(way.x);
    if (m_puzzle->InList(*this) && rolls) {
        m_pushed = m_puzzle->List();
        m_pushed->OnDragBegin(touch);
    } else if (m_puzzle->Take(*this)) {
        // It makes up for the way that told a drag from a tap.
        m_puzzle->Carry(*this, View::ToWorld(touch.screen - touch.moved) - View::ToWorld(touch.start));
    } else
        m_waits = true;
}

bool PuzzlePiece::ComeTo(Vec3 finger) {
    if (!m_puzzle->Take(*this))
        return false;
    m_puzzle->Carry(*this, finger - Owner().Position());
    return true;
}

void PuzzlePiece::OnHold(const Touch& touch) {
    if (m_waits && Pulls(touch))
        m_waits = !ComeTo(View::ToWorld(touch.screen - touch.moved));
}

void PuzzlePiece::OnDrag(const Touch& touch) {
    // Whoever pulls it out of the list wants it, however steeply they have begun.
    if (const Object* list = m_pushed ? &m_pushed->Owner() : nullptr; list && !list->Box().Holds(list->ToLocal(touch.world))) {
        // The list gets its end of the drag before the piece is taken. If the hand is full, the
        // piece waits and the next OnDrag tries again through OnHold.
        std::exchange(m_pushed, nullptr)->OnDragEnd(touch);
        m_waits = !ComeTo(touch.world);
    } else if (m_pushed)
        m_pushed->OnDrag(touch);
    else {
        OnHold(touch);  // which isn't told of a thumb that has let go
        m_puzzle->Carry(*this, touch.world - View::ToWorld(touch.screen - touch.moved));
    }
}

void PuzzlePiece::OnDragEnd(const Touch& touch) {
    if (m_pushed)
        m_pushed->OnDragEnd(touch);
    else
        m_puzzle->Drop(*this, touch);
    m_pushed = nullptr;
    m_waits = false;
}

void PuzzlePiece::OnWheel(const Touch& touch, float steps) {
    if (m_puzzle->InList(*this))
        m_puzzle->List()->OnWheel(touch, steps);
}
