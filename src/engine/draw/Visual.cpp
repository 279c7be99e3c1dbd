/*
 * Keeps what a visual looks like and where it stands in the drawing order, and passes changes on:
 * those of colour or look ask Drawing for a repaint, those of layer or order go to SceneLists and
 * need none.
 */
#include "engine/draw/Visual.h"

#include "engine/core/Object.h"
#include "engine/core/SceneLists.h"
#include "engine/draw/Drawing.h"

void Visual::OnShow() { Drawing::Add(*this); }

void Visual::OnHide() { Drawing::Remove(*this); }

void Visual::Repaint() {
    // Without a number in the drawing order there is nothing to renew; the setters have stored
    // their values by then.
    if (m_entry >= 0)
        Drawing::Repaint(*this);
}

void Visual::SetTint(Color tint) {
    if (m_tint == tint)
        return;
    m_tint = tint;
    Repaint();
}

void Visual::SetLook(Look look) {
    if (m_look == look)
        return;
    m_look = look;
    Repaint();
}

void Visual::SetFlat(Color color, float part) {
    if (m_flat == color && m_flatPart == part)
        return;
    m_flat = color;
    m_flatPart = part;
    Repaint();
}

void Visual::SetGradient(Color top, Color bottom) {
    m_top = top;
    m_bottom = bottom;
    Repaint();
}

void Visual::SetLayer(Layer layer) {
    if (m_layer == layer)
        return;
    m_layer = layer;
    SceneLists::OrderChanged(Owner());
}

void Visual::SetOrder(int order) {
    if (m_order == order)
        return;
    m_order = order;
    SceneLists::OrderChanged(Owner());
}
