#include "game/board/DragOut.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"
#include "engine/draw/Image.h"
#include "engine/sound/Sounds.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/GameMapInfoManager.h"
#include "game/board/ItemCreateFactory.h"

COMPONENT(DragOut, Component);

void DragOut::OnDragBegin(const Touch& touch) {
    auto board = ItemCreateFactory::Shown();
    if (!board || m_flying || !GameCameraCtl::canmove())
        return;
    Sounds::Play("object_tap");
    m_flying = Owner().CopyLook(Scene::Find("Canvas"));
    for (Image* picture : m_flying->AllDown<Image>())
        picture->touch = false;
    ScaleTo(m_flying, m_flying->LocalScale() * 1.1f, 0.1f);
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
    return !touch.over && ItemCreateFactory::Shown()->Map().IsInIdleList(cell.Key()) >= 0 && (!mayDrop || mayDrop(cell));
}

void DragOut::OnDrag(const Touch& touch) {
    if (!m_flying)
        return;
    m_flying->SetPosition(touch.world);
    m_marks->ShowCell(Grid::At(touch.world), Fits(touch) ? DragMarks::Drop::Fits : DragMarks::Drop::Refused);
    if (!touch.over)
        GameCameraCtl::ScrollAtEdge(touch.screen);
}

void DragOut::OnDragEnd(const Touch& touch) {
    if (!m_flying)
        return;
    Sounds::Play("object_release");
    bool fits = touch.phase == Phase::Ended && Fits(touch);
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
    m_flying = nullptr;
    MoveTo(flying, Owner().Position(), kSeconds).SetEase(Ease::OutQuad);
    flying->Destroy(kSeconds);
    OnHide();
}

void DragOut::OnHide() {
    Owner().SetAlpha(1);
    if (m_flying)
        m_flying->Destroy();
    if (m_marks) {
        m_marks->Owner().Destroy();
        GameCameraCtl::Release(*this);
    }
    m_marks = nullptr;
}
