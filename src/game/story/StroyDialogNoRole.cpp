/*
 * Shows story lines as plain text while figures on a separate stage play one clip and then go back
 * to standing. The stage exists only once ShowInSceneAni has made it, so resizing and hiding both
 * check for it first.
 */
#include "game/story/StroyDialogNoRole.h"

#include <algorithm>

#include "engine/anim/Figure.h"
#include "engine/anim/Tween.h"
#include "engine/assets/Layouts.h"
#include "engine/draw/Label.h"

COMPONENT(StroyDialogNoRole, BaseStoryDialog);

void StroyDialogNoRole::OnCreate() {
    BaseStoryDialog::OnCreate();
    descTran->SetActive(false);
}

// As wide as it is drawn, or as the screen.
void StroyDialogNoRole::OnResize() {
    // Only ever shrinks: a stage 1500 wide in an owner 1000 wide gets about 0.67, a narrower one
    // stays at 1.
    if (inSceneAni)
        inSceneAni->SetLocalScale(std::min(1.f, Owner().Size().x / inSceneAni->Size().x));
}

void StroyDialogNoRole::ShowInSceneAni(const std::string& stage, const std::string& act) {
    inSceneAni = Layouts::Create(stage, &Owner());
    inSceneAni->SetSiblingIndex(0);
    OnResize();
    for (Object* actor : inSceneAni->Find("cast")->Children()) {
        auto figure = actor->Get<Figure>();
        figure->Play(0, act, false);
        figure->OnClipEnd(this, [figure](const std::string&) { figure->Play(0, "stand", true); });
    }
}

void StroyDialogNoRole::HideStoryDlg() {
    descTran->SetActive(false);
    if (inSceneAni)
        inSceneAni->SetActive(false);
}

void StroyDialogNoRole::ShowLine(const StoryInfo& line) {
    descTran->SetActive(true);
    descTran->Find("jiantou")->SetActive(HasMore());
    auto text = descTran->Find("text");
    text->Get<Label>()->SetText(TextOf(line));
    // Starts from transparent for each line, or the fade to 1 would have nothing to do after the
    // first.
    text->SetAlpha(0);
    FadeTo(text, 1, 1);
}
