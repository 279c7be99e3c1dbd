/*
 * Fits boxes to their text, or a plate to its name. FitText and NamePlate listen to their label
 * and settle again when it changes; FitPlate settles when it is created and through OnChildren.
 * FitText and NamePlate first restore the full room and then measure, so that an earlier result
 * doesn't limit the next.
 */
#include "engine/widgets/FitText.h"

#include <algorithm>
#include <cmath>

#include "engine/core/Object.h"
#include "engine/draw/Label.h"

COMPONENT(FitText, Component);
COMPONENT(FitPlate, Component);
SETTINGS(FitPlate, rim);
COMPONENT(NamePlate, Component);
SETTINGS(NamePlate, most);

// A copy may have the text of its model, but is free to grow.
void FitText::OnCreate() {
    if (m_most == Vec2())
        m_most = Owner().Size();
    if (auto label = Owner().Get<Label>())
        label->changed.Listen(this, [this] { Settle(); });
    Settle();
}

void FitText::Settle() {
    auto label = Owner().Get<Label>();
    if (!label)
        return;
    Vec2 most{std::min(m_most.x, m_room), m_most.y};
    // The text is measured in the largest box allowed; in the last, tighter one it could never
    // grow again.
    Owner().SetSize(most);
    Vec2 size = label->TextSize();
    Owner().SetSize({std::min(std::ceil(size.x), most.x), std::min(std::ceil(size.y), most.y)});
}

// One that hasn't been shown yet doesn't know how large it may be.
void FitText::SetRoom(float width) {
    if (m_room == width)
        return;
    m_room = width;
    if (m_most != Vec2())
        Settle();
}

void FitPlate::OnCreate() {
    if (m_least == 0)
        m_least = Owner().Size().x;
    Settle();
}

void FitPlate::Settle() {
    auto text = Owner().GetDown<FitText>();
    // OnChildren can come before OnCreate has taken the least width, and then nothing is resized.
    if (text && m_least > 0)
        Owner().SetSize({std::max(m_least, text->Owner().Size().x + rim), Owner().Size().y});
}

void NamePlate::OnFirstFrame() {
    m_name = nullptr;  // a copy has its own
    for (Object* part : Owner().Children())
        if (!m_name)
            m_name = part->Get<Label>();
    if (!m_name)
        return;
    if (m_room == 0)
        m_room = m_name->Owner().Size().x;
    m_name->changed.Listen(this, [this] { Settle(); });
    Settle();
}

void NamePlate::Settle() {
    Object& name = m_name->Owner();
    name.SetSize({m_room, name.Size().y});
    // A font of 30 shown at 24 in a room of 100 needs 25 more. Only the difference from the last
    // growth is applied below, so settling twice moves nothing.
    const float grown = std::clamp(m_room * (m_name->FontSize() / m_name->ShownSize() - 1), 0.f, most), step = grown - m_grown;
    m_grown = grown;
    name.SetSize({m_room + grown, name.Size().y});
    Owner().SetSize(Owner().Size() + Vec2(step, 0));
    Owner().SetLocalPosition(Owner().LocalPosition() + Vec3(step / 2, 0));
    // The plate's middle went right by half a step, so the parts go back by as much.
    for (Object* part : Owner().Children())
        if (part != &name)
            part->SetLocalPosition(part->LocalPosition() - Vec3(step / 2, 0));
}
