/*
 * Slides a panel in from the left and back out, and keeps the display's buttons folded while one
 * is shown.
 */
#include "game/maps/zoo/ZooSidePanel.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Scene.h"

COMPONENT(ZooSidePanel, BasePanel, ClickClose);

constexpr float kAside = 900;  // how far away it begins

static void MakeRoom(bool make) {
    if (auto display = Scene::Find("ui"))
        display->Send("Fold", make);
}

void ZooSidePanel::OnShow() {
    s_shown = this;
    MakeRoom(true);
    BasePanel::OnShow();
}

void ZooSidePanel::OnHide() {
    // If another panel has been shown meanwhile, s_shown is already that one, and the buttons must
    // stay folded for it.
    if (s_shown == this) {
        s_shown = nullptr;
        MakeRoom(false);
    }
    BasePanel::OnHide();
}

void ZooSidePanel::DoMoveView() {
    BasePanel::DoMoveView();
    // The resting place has to be read before the panel is moved aside.
    float rest = m_baseView->LocalPosition().x;
    m_baseView->SetLocalPosition({rest - kAside, m_local.y, m_local.z});
    MoveLocalX(m_baseView, rest, 0.5f).SetEase(Ease::OutBack);
}

void ZooSidePanel::ClickClose() {
    CloseAction();
    MoveLocalX(m_baseView, m_baseView->LocalPosition().x - kAside, 0.3f).SetEase(Ease::InBack);
}
