#include "engine/widgets/Button.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/draw/Visual.h"

COMPONENT(Button, Component, Click, SetInteractive);
SETTINGS(Button, click, argument, greys, gives);

void Button::Give(bool pressed) {
    if (m_pressed == pressed || !gives)
        return;
    m_pressed = pressed;
    if (pressed)
        m_restScale = Owner().LocalScale().x;
    Tweens::KillId("give", &Owner());
    if (pressed)
        ScaleTo(&Owner(), m_restScale * 0.93f, 0.05f).SetId("give", &Owner());
    else
        ScaleTo(&Owner(), m_restScale, 0.18f).SetEase(Ease::OutBack).SetId("give", &Owner());
}

void Button::OnPress(const Touch&) {
    if (m_interactive)
        Give(true);
}

void Button::OnRelease(const Touch&) { Give(false); }

void Button::OnClick(const Touch&) {
    if (m_interactive)
        Click();
}

void Button::OnHide() {
    if (!m_pressed)
        return;
    m_pressed = false;
    Tweens::KillId("give", &Owner());
    Owner().SetLocalScale(m_restScale);
}

void Button::Click() {
    Ref<Button> self = this;
    if (!click.empty())
        Owner().SendNearest(click, argument.empty() ? Value() : Value(argument));
    if (self)
        clicked();
}

void Button::SetInteractive(bool interactive) {
    if (m_interactive == interactive)
        return;
    m_interactive = interactive;
    if (greys)
        for (Visual* visual : Owner().AllDown<Visual>(true))
            visual->SetLook(interactive ? Look::Normal : Look::Grey);
}
