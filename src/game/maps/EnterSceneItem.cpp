/*
 * Shows one map of the travel panel as the place where the player is, as open, or as locked, with
 * a button for each. ShowByScene works this out from the current scene and the player's level, and
 * ClickPicture then relies on the buttons that it left active. Derived classes change the outcome
 * through IsOpen and StaminaIsFull.
 */
#include "game/maps/EnterSceneItem.h"

#include "engine/anim/Tween.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "engine/widgets/Button.h"
#include "game/core/CommondInfo.h"
#include "game/core/GameData.h"
#include "game/core/Texts.h"
#include "game/ui/BaseDialog.h"

COMPONENT(EnterSceneItem, Component, ClickGoBtnEvent, OnClickedLearnBtn, StayHere, ClickPicture);
SETTINGS(EnterSceneItem, scene, level, learnName, learnDesc, learnHow, learnSky, notYet);

bool EnterSceneItem::IsHere() const { return CommondInfo::NameScene == scene; }

bool EnterSceneItem::IsOldEnough() const { return GameData::Instance().playInfo->playerLevel >= level; }

// The level alone decides here. A class that asks for more can be closed to somebody who is old
// enough, and then the notYet text applies.
bool EnterSceneItem::IsOpen() const { return IsOldEnough(); }

void EnterSceneItem::ShowByScene() {
    // Stamina is asked about only for a map to which the player could go now.
    bool open = IsOpen(), here = IsHere(), full = open && !here && StaminaIsFull();
    goBtnObj->SetActive(open && !here);
    hereObj->SetActive(here);
    learnObj->SetActive(!open);
    noopentf->SetActive(!open);
    if (IsOldEnough())
        noopentf->Get<Label>()->SetText(Texts::Of(notYet));
    Owner().Find("redPoint")->SetActive(full);
    strength->SetActive(full);
    if (full)
        DoStrengthAction();
    for (Visual* visual : Owner().Find("view")->AllDown<Visual>(true))
        visual->SetLook(open ? Look::Normal : Look::Grey);
}

void EnterSceneItem::DoStrengthAction() {
    // ShowByScene may run again while the last pulse still goes on, and that one never ends by
    // itself.
    Tweens::Kill(strength);
    Sequence pulse = Sequence::On(strength);
    pulse.Append(ScaleTo(strength, 1.1f, 0.8f)).Append(ScaleTo(strength, 1, 0.5f)).SetLoops(-1);
}

void EnterSceneItem::ClickPicture() {
    // The first active button gets the tap. If the player is on a map that isn't open, both learn
    // and here are active, and learn wins.
    for (const Ref<Object>& button : {goBtnObj, learnObj, hereObj})
        if (button->Active())
            return button->Get<Button>()->Click();
}

void EnterSceneItem::ClickGoBtnEvent() {
    // Whoever answers true has taken over, and changes the scene later if the player agrees.
    if (!asksFirst(scene))
        BaseDialog::ChangToScene(scene);
}

void EnterSceneItem::StayHere() { Owner().GetUp<BaseDialog>()->CloseAction(); }

// Whoever is old enough has to sleep on it only.
void EnterSceneItem::OnClickedLearnBtn() {
    constexpr int kTomorrow = 94060;
    Object* dialog = DialogManager::Open("SceneLearnDlg");
    if (!dialog)
        return;
    const int how = IsOldEnough() ? kTomorrow : learnHow;
    dialog->At<Image>("view/vista/scene/sky").SetPicture(learnSky);
    dialog->Find("view/level")->SetActive(!IsOldEnough());
    dialog->At<Label>("view/level/num").SetText(ToText(level));
    // Without the level, 76 units are free: name and description move by -38, the hint by +38,
    // each from where the layout has it.
    if (constexpr float kStar = 76; IsOldEnough())  // the words share the room that it leaves
        for (auto [path, moves] : {std::pair("view/name", -0.5f), {"view/desc", -0.5f}, {"view/how", 0.5f}})
            dialog->Find(path)->SetLocalPosition(dialog->Find(path)->LocalPosition() + Vec3(0, kStar * moves));
    for (auto [path, text] : {std::pair("view/name", learnName), {"view/desc", learnDesc}, {"view/how", how}})
        dialog->At<Label>(path).SetText(Texts::Of(text));
}

namespace {
class MainEnterItem : public EnterSceneItem {
protected:
    // Lets the red point and the pulsing icon appear when there is enough stamina; the base class
    // never shows them.
    bool StaminaIsFull() const override { return GameData::Instance().playInfo->CountTiLiEnough(); }
};
}
COMPONENT(MainEnterItem, EnterSceneItem);
