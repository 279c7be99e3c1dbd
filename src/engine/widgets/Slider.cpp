/*
 * Keeps a value from 0 to 1 and shows it by a filled image and a knob; presses and drags set it
 * from the finger's place along the bar.
 */
#include "engine/widgets/Slider.h"

#include "engine/core/Object.h"
#include "engine/draw/Image.h"

COMPONENT(Slider, Component, SetValue);
SETTINGS(Slider, interactive);

void Slider::SetValue(float value) {
    value = std::clamp(value, 0.f, 1.f);
    bool same = value == m_value;
    m_value = value;
    Show();
    if (!same)
        changed(value);
}

void Slider::Show() {
    auto fill = Owner().Find("fill");
    if (auto image = PartOf<Image>(fill))
        image->SetFill(Image::Fill::Horizontal, m_value);
    auto knob = Owner().Find("knob");
    // The knob runs along the fill, or along the whole bar without one: on a fill from -100, 200
    // wide, 0.25 puts it at -50.
    Rect box = fill ? Rect{fill->Box().x + fill->LocalPosition().x, 0, fill->Size().x, 0} : Owner().Box();
    if (knob)
        knob->SetLocalPosition({box.x + box.w * m_value, knob->LocalPosition().y});
}

void Slider::Follow(const Touch& touch) {
    if (!interactive)
        return;
    Rect box = Owner().Box();
    SetValue((Owner().ToLocal(touch.world).x - box.x) / box.w);
}
