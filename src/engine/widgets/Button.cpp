#include "engine/widgets/Button.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/draw/Visual.h"
#include "engine/input/Fingers.h"
#include "engine/input/SecondTap.h"
#include "engine/sound/Sounds.h"

COMPONENT(Button, Component, SetInteractive);
SETTINGS(Button, click, argument, sound, greys, gives);

// Whoever else moves the button while it is down gives it a new place to come back to.
void Button::Put(float depth) {
    if (Owner().LocalPosition() != m_put)
        m_rest = Owner().LocalPosition();
    m_depth = depth;
    m_put = m_rest - Vec3(0, depth);
    Owner().SetLocalPosition(m_put);
}

void Button::SinkTo(float depth, float seconds, bool springs) {
    Tweens::KillId("sink", &Owner());
    if (m_depth != depth)
        NumberTo(&Owner(), m_depth, depth, seconds, [this](float now) { Put(now); })
            .SetEase(springs ? Ease::OutBack : Ease::OutQuad)
            .SetId("sink", &Owner());
}

void Button::OnPress(const Touch&) {
    if (m_interactive && gives)
        SinkTo(std::min(Owner().Size().y * 0.08f, 7.f), 0.04f, false);
}

void Button::OnRelease(const Touch&) { SinkTo(0, 0.2f, true); }

// So that one knows that the finger has hit it
static void Refuse(Object& grey) {
    Sounds::Play("gold_shortage");
    if (!Tweens::Running(&grey))
        Shake(&grey, {6, 0}, 3, 0.3f);
}

// A palm may rest on a sheet, or on whatever else doesn't give under a finger. It clicks nothing when it is lifted, nor does a
// touch there that was to put the keyboard away.
void Button::OnClick(const Touch& touch) {
    if (m_interactive && (gives || !(HasLain(touch) || SecondTap::OnlyCloses(touch))))
        Click();
    else if (!m_interactive && gives)
        Refuse(Owner());
}

void Button::Rise() {
    Tweens::KillId("sink", &Owner());
    if (m_depth != 0)
        Put(0);
}

void Button::Click() {
    Ref<Button> self = this;
    const std::string own = sound.empty() && gives ? "button" : sound;
    if (!click.empty())
        Owner().SendNearest(click, argument.empty() ? Value() : Value(argument));
    if (self)
        clicked();
    if (!own.empty() && !Sounds::Begun(0))
        Sounds::Play(own);
}

void Button::SetInteractive(bool interactive) {
    if (m_interactive == interactive)
        return;
    m_interactive = interactive;
    if (greys)
        for (Visual* visual : Owner().AllDown<Visual>(true))
            visual->SetLook(interactive ? Look::Normal : Look::Grey);
}
