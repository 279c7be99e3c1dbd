#include "engine/widgets/FitText.h"

#include "engine/core/Object.h"
#include "engine/draw/Label.h"

COMPONENT(FitText, Component, Settle);
COMPONENT(FitPlate, Component);
SETTINGS(FitPlate, rim);

void FitText::OnCreate() { m_most = Owner().Size(); }

void FitText::Settle() {
    Label* label = Owner().Get<Label>();
    if (!label || (m_fits && label->GetText() == m_text && label->FontSize() == m_fontSize))
        return;
    m_fits = true;
    m_text = label->GetText();
    m_fontSize = label->FontSize();
    Vec2 most{std::min(m_most.x, m_room), m_most.y};
    Owner().SetSize(most);
    Vec2 size = label->TextSize();
    Owner().SetSize({std::min(std::ceil(size.x), most.x), std::min(std::ceil(size.y), most.y)});
}

void FitText::SetRoom(float width) {
    if (m_room == width)
        return;
    m_room = width;
    m_fits = false;
    Settle();
}

void FitPlate::OnCreate() {
    m_least = Owner().Size().x;
    Settle();
}

void FitPlate::Settle() {
    auto* text = Owner().GetDown<FitText>();
    if (text && m_least > 0)
        Owner().SetSize({std::max(m_least, text->Owner().Size().x + rim), Owner().Size().y});
}
