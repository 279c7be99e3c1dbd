/*
 * Shows a conversation with a bubble on either side. Odd positions stand on the left and even ones
 * on the right; m_leftTrans and m_rightTrans remember who holds each side. SetUpRoles dresses the
 * slots, and ShowLine then moves them by sending SotryRoleItem its steps by name and fills the
 * bubble on the speaker's side. OnCreate must hide the slots first, because an active slot counts
 * as dressed.
 */
#include "game/story/StoryDialog.h"

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Label.h"
#include "game/story/SotryRoleItem.h"
#include "game/ui/Stance.h"

COMPONENT(StoryDialog, BaseStoryDialog);

Object* StoryDialog::Slot(int position) const {
    // They change their parents while they talk.
    for (auto* role : Owner().AllDown<SotryRoleItem>(true))
        if (role->Owner().Name() == "role" + ToText(position))
            return &role->Owner();
    return nullptr;
}

void StoryDialog::OnCreate() {
    BaseStoryDialog::OnCreate();
    for (int position = 1; position <= kSlots; ++position)
        Slot(position)->SetActive(false);
    HideStoryDlg();
    m_leftTrans = Slot(1);
    m_rightTrans = Slot(2);
}

void StoryDialog::SetUpRoles() {
    for (const auto& line : AllLines())
        if (Object* slot = Slot(line->position); slot && !slot->Active())
            UpdateRoleSp(*line);
}

void StoryDialog::UpdateRoleSp(const StoryInfo& line) {
    Object* slot = Slot(line.position);
    DressRole(slot, line.speakId);
    auto role = slot->Get<SotryRoleItem>();
    role->speakId = line.speakId;
    // Both sizes come from the layout's scale, so they are worked out before the next call changes
    // it: at scale 2, sizes 0.5 and 0.6 give 1 and 1.2.
    role->SetRoleItemSize(slot->LocalScale() * line.normalSize, slot->LocalScale() * line.bigSize);
    slot->SetLocalScale(slot->LocalScale() * line.normalSize);
}

void StoryDialog::ShowLine(const StoryInfo& line) {
    Object* slot = Slot(line.position);
    // Without a slot the line is passed over, and what was on screen stays until the next tap.
    if (!slot)
        return;
    bool left = line.position % 2 == 1;
    Ref<Object>& here = left ? m_leftTrans : m_rightTrans;
    Object* there = left ? m_rightTrans : m_leftTrans;
    if (auto figure = slot->Get<Figure>(); line.speakId != lastSpeakId)
        figure->Play(0, Stance::Of(figure->DataName()), false);
    lastSpeakId = line.speakId;
    slot->Send("SetToUp", left ? SotryRoleItem::kLeft : SotryRoleItem::kRight);
    // If position 3 speaks after 1, slot 3 takes over the left side and slot 1 goes back to rest.
    if (here.Get() != slot)
        std::exchange(here, slot)->Send("SetToBack");
    there->Send("SetToDown");

    Object* bubble = left ? leftDlg : rightDlg;
    HideStoryDlg();
    bubble->SetActive(true);
    bubble->SetAlpha(0);
    FadeTo(bubble, 1, 0.3f);
    if (std::string name = NameOf(line.speakId); !name.empty())
        bubble->At<Label>("name/text").SetText(name);
    bubble->At<Label>("text").SetText(TextOf(line));
}

void StoryDialog::HideStoryDlg() {
    leftDlg->SetActive(false);
    rightDlg->SetActive(false);
}
