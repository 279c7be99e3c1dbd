/*
 * Switches a state on and off, showing it first and telling it afterwards, by an operation and a
 * signal. Within a group, turning one toggle on first turns off the one that was on; the group
 * doesn't remember which that is, but searches its toggles each time.
 */
#include "engine/widgets/Toggle.h"

#include "engine/core/Object.h"

COMPONENT(Toggle, Component, SetOn);
SETTINGS(Toggle, change, argument, interactive);
COMPONENT(ToggleGroup, Component);
SETTINGS(ToggleGroup, canBeOff);

void Toggle::OnCreate() { Put(m_on); }

Toggle* Toggle::OtherOn() const {
    auto group = Owner().GetUp<ToggleGroup>();
    Toggle* other = group ? group->On() : nullptr;
    return other == this ? nullptr : other;
}

void Toggle::Put(bool on) {
    m_on = on;
    if (auto face = Owner().Find("on"))
        face->SetActive(on);
    if (auto face = Owner().Find("off"))
        face->SetActive(!on);
}

void Toggle::Tell() {
    // The operation may destroy this toggle, whose signal must then not be touched.
    Ref<Toggle> self = this;
    if (!change.empty() && (m_on || argument.empty()))
        Owner().SendNearest(change, argument.empty() ? Value(m_on) : Value(argument));
    if (self)
        changed(m_on);
}

void Toggle::SetOn(bool on) {
    if (m_on == on)
        return;
    Ref<Toggle> self = this;
    if (Toggle* before = on ? OtherOn() : nullptr) {
        before->Put(false);
        before->Tell();
    }
    if (!self)
        return;
    Put(on);
    Tell();
}

void Toggle::SetQuietly(bool on) {
    if (Toggle* before = on ? OtherOn() : nullptr)
        before->Put(false);
    Put(on);
}

void Toggle::OnClick(const Touch&) {
    auto group = Owner().GetUp<ToggleGroup>();
    // This binds clicks only: SetOn can switch off the last toggle of a group even if canBeOff is
    // false.
    if (interactive && (!m_on || !group || group->canBeOff))
        SetOn(!m_on);
}

Toggle* ToggleGroup::On() const {
    // Toggles of a group nested inside belong to that one and are passed over.
    for (Toggle* toggle : Owner().AllDown<Toggle>(true))
        if (toggle->IsOn() && toggle->Owner().GetUp<ToggleGroup>() == this)
            return toggle;
    return nullptr;
}
