#include "game/story/StroyDialogNoRole.h"

#include "engine/anim/Tween.h"
#include "engine/draw/Label.h"

COMPONENT(StroyDialogNoRole, BaseStoryDialog);

void StroyDialogNoRole::OnCreate() {
    BaseStoryDialog::OnCreate();
    descTran->SetActive(false);
}

void StroyDialogNoRole::ShowLine(const StoryInfo& line) {
    descTran->SetActive(true);
    descTran->Find("jiantou")->SetActive(HasMore());
    Object* text = descTran->Find("text");
    text->Get<Label>()->SetText(TextOf(line));
    text->SetAlpha(0);
    FadeTo(text, 1, 1);
}
