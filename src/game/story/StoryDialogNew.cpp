/*
 * Shows the speakers in fixed slots with one text box for them all. SetUpRoles keeps the first
 * line of each position in m_slots, dresses the slot from it and slides it in. For each line
 * ShowLine has SetToUp resize and tint the figures, so that the speaker stands out, and then fills
 * the box. The sizes come from that first line, not from the one being shown.
 */
#include "game/story/StoryDialogNew.h"

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"

COMPONENT(StoryDialogNew, BaseStoryDialog);

Sought<Object> StoryDialogNew::Slot(int position) const {
    return position >= 1 && position <= kSlots ? Owner().Find("roles/role" + ToText(position)) : nullptr;
}

void StoryDialogNew::OnCreate() {
    BaseStoryDialog::OnCreate();
    for (int position = 1; position <= kSlots; ++position)
        Slot(position)->SetActive(false);
    descTran->SetActive(false);
}

void StoryDialogNew::SetUpRoles() {
    for (const auto& line : AllLines())
        if (Slot(line->position) && !m_slots[line->position - 1]) {
            m_slots[line->position - 1] = line;
            UpdateRoleSp(*line);
        }
}

void StoryDialogNew::UpdateRoleSp(const StoryInfo& line) {
    auto slot = Slot(line.position);
    DressRole(slot, line.speakId);
    // They come in from their side of the screen.
    float side = line.position % 2 ? -1 : 1;
    // Read before the slot is moved: an odd place at x -300 starts at -720 and slides back, an
    // even one at 300 starts at 720.
    Vec3 place = slot->LocalPosition() + Vec3(0, line.postY);
    slot->SetLocalPosition(place + Vec3(side * 420, 0));
    MoveLocal(slot, place, 0.45f).SetEase(Ease::OutCubic);
}

void StoryDialogNew::SetToUp(int speaking) {
    for (int position = 1; position <= kSlots; ++position) {
        const auto& first = m_slots[position - 1];
        if (!first)
            continue;
        bool speaks = position == speaking;
        float size = speaks ? first->bigSize : first->normalSize;
        auto slot = Slot(position);
        // Odd places look to the right.
        slot->SetLocalScale({position % 2 ? -size : size, size, 1});
        slot->Get<Figure>()->SetTint(speaks ? Color() : Color(0xB8, 0xB8, 0xC8));
        if (speaks)
            slot->SetLast();
    }
}

void StoryDialogNew::ShowLine(const StoryInfo& line) {
    SetToUp(line.position);
    auto slot = Slot(line.position);
    if (slot && line.speakId != lastSpeakId)
        slot->Get<Figure>()->Play(0, "stand1", false);
    lastSpeakId = line.speakId;
    auto name = descTran->Find("name");
    name->SetLocalPosition({line.position % 2 ? -280.f : 280.f, name->LocalPosition().y});
    name->At<Label>("text").SetText(NameOf(line.speakId));
    descTran->At<Label>("text").SetText(TextOf(line));
    // m_step has already moved on, so this is hidden at the last line.
    descTran->Find("jiantou")->SetActive(HasMore());
    descTran->SetActive(true);
    descTran->SetAlpha(0.2f);
    FadeTo(descTran, 1, 0.3f);
}

void StoryDialogNew::HideStoryDlg() {
    descTran->SetActive(false);
    Owner().Find("roles")->SetActive(false);
}
