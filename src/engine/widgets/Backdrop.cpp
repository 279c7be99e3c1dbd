/*
 * Each show sets its object back to scale 1 and eases it to nearer, while painting repeats until
 * the soft world reports that it is soft.
 */
#include "engine/widgets/Backdrop.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"

COMPONENT(Backdrop, Visual);
SETTINGS(Backdrop, nearer, seconds);

void Backdrop::OnShow() {
    Visual::OnShow();
    Owner().SetLocalScale(1);
    ScaleTo(&Owner(), nearer, seconds).SetEase(Ease::OutQuad);
}

void Backdrop::OnHide() {
    Visual::OnHide();
    m_world.Forget();
}

void Backdrop::Paint(Painter& painter) {
    m_world.Paint(painter, Owner().Box());
    if (!m_world.IsSoft())
        Repaint();
}
