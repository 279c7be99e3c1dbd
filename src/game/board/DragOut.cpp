/*
 * Lets a picture in a panel be carried over the board as a copy and, at the end, be turned into an
 * item. m_flying stands for a drag under way: OnDrag and OnDragEnd do nothing without it, so a
 * drag refused at its start has no further effect. Both a good drop and PutBack end in OnHide,
 * which removes the marks and gives the camera back.
 */
#include "game/board/DragOut.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/sound/Sounds.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemCreateFactory.h"
#include "game/board/ItemSprite.h"
#include "game/core/rows/ItemRows.h"

COMPONENT(DragOut, Component);

constexpr int kAbovePanels = 1000;
constexpr float kHover = 0.2f;   // above the finger: one sees the mark below it
constexpr float kRaised = 0.3f;  // above its shadow, in parts of its height

void DragOut::OnDragBegin(const Touch& touch) {
    auto board = ItemCreateFactory::Shown();
    if (!board || m_flying || !GameCameraCtl::canmove())
        return;
    Sounds::Play("object_tap");
    m_flying = Object::Create("carried", &board->Owner());
    auto& picture = m_flying->Add<ItemSprite>();
    picture.Show(*ItemRows::GetItemInfoById(itemId), false);
    picture.PlaceAt(Layer::panel, kAbovePanels);
    picture.Hang(kRaised, 0);
    Owner().SetAlpha(0.3f);
    m_marks = DragMarks::Create(&board->Owner());
    GameCameraCtl::Hold(this);
    if (begun)
        begun();
    OnDrag(touch);
}

// Panels cover the board.
bool DragOut::Fits(const Touch& touch) const {
    Cell cell = Grid::At(touch.world);
    // IsInIdleList gives an index, so 0 is a free cell too; without mayDrop, being free is enough.
    return !touch.over && ItemCreateFactory::Shown()->Map().IsInIdleList(cell.Key()) >= 0 && (!mayDrop || mayDrop(cell));
}

void DragOut::OnDrag(const Touch& touch) {
    if (!m_flying)
        return;
    m_flying->SetPosition(touch.world + Vec3(0, kHover));
    m_marks->ShowCell(Grid::At(touch.world), Fits(touch) ? DragMarks::Drop::Fits : DragMarks::Drop::Refused);
    if (!touch.over)
        GameCameraCtl::ScrollAtEdge(touch.screen);
}

void DragOut::OnDragEnd(const Touch& touch) {
    if (!m_flying)
        return;
    Sounds::Play("object_release");
    bool fits = touch.phase == Phase::Ended && Fits(touch);
    // giveAway is asked only when the place fits, because it already takes the thing from its
    // keeper.
    if (!fits || (giveAway && !giveAway())) {
        PutBack();
        if (refused)
            refused();
        return;
    }
    m_flying->Destroy();
    OnHide();
    Object* item = ItemCreateFactory::Shown()->CreateItemByIdLocal(itemId, Grid::At(touch.world).Key());
    if (item && done)
        done(*item);
}

void DragOut::PutBack() {
    constexpr float kSeconds = 0.25f;
    Object* flying = m_flying;
    // Emptied before OnHide, which would otherwise destroy the picture at once and not after its
    // flight of 0.25 seconds.
    m_flying = nullptr;
    MoveTo(flying, Owner().Position(), kSeconds).SetEase(Ease::OutQuad);
    flying->Destroy(kSeconds);
    OnHide();
}

void DragOut::OnHide() {
    Owner().SetAlpha(1);
    if (m_flying)
        m_flying->Destroy();
    // The marks live as long as the hold on the camera, so a second call releases nothing.
    if (m_marks) {
        m_marks->Owner().Destroy();
        GameCameraCtl::Release(*this);
    }
    m_marks = nullptr;
}
