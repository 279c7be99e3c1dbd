#include "engine/widgets/Slider.h"

#include "engine/core/Object.h"
#include "engine/draw/Image.h"

COMPONENT(Slider, Component, SetValue);
SETTINGS(Slider, interactive);

void Slider::SetRange(float least, float most) {
    m_least = least;
    m_most = most;
    SetValue(m_value);
}

void Slider::SetValue(float value) {
    value = std::clamp(value, std::min(m_least, m_most), std::max(m_least, m_most));
    bool same = value == m_value;
    m_value = value;
    Show();
    if (!same)
        changed(value);
}

void Slider::Show() {
    float part = m_most == m_least ? 0 : (m_value - m_least) / (m_most - m_least);
    Object* fill = Owner().Find("fill");
    if (Image* image = PartOf<Image>(fill))
        image->SetFill(Image::Fill::Horizontal, part);
    Object* knob = Owner().Find("knob");
    Rect box = fill ? Rect{fill->Box().x + fill->LocalPosition().x, 0, fill->Size().x, 0} : Owner().Box();
    if (knob)
        knob->SetLocalPosition({box.x + box.w * part, knob->LocalPosition().y});
}

void Slider::Follow(const Touch& touch) {
    if (!interactive)
        return;
    Rect box = Owner().Box();
    float part = std::clamp((Owner().ToLocal(touch.world).x - box.x) / box.w, 0.f, 1.f);
    SetValue(m_least + (m_most - m_least) * part);
}
