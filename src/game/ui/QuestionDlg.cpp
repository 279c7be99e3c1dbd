/*
 * Puts a question with two buttons to the player and runs the callback that belongs to the answer.
 * Ask and Warn both go through Open, which writes the texts, and then store their callbacks in the
 * dialog. Warn also changes the buttons' pictures and may swap their places.
 */
#include "game/ui/QuestionDlg.h"

#include "engine/draw/Image.h"
#include "engine/input/Fingers.h"
#include "engine/input/Touch.h"
#include "game/core/Texts.h"

COMPONENT(QuestionDlg, BaseDialog, ClickOk, ClickNo);

QuestionDlg* QuestionDlg::Open(int title, const std::string& question, int no, int yes) {
    // Only one question at a time: a second one is dropped, and neither of its callbacks is kept
    // or run.
    if (DialogManager::IsOpen("QuestionDlg"))
        return nullptr;
    auto dialog = DialogManager::Open<QuestionDlg>("QuestionDlg");
    dialog->At<Label>("view/caitiao/title").SetText(Texts::Of(title));
    dialog->At<Label>("view/desc").SetText(question);
    dialog->At<Label>("view/cancelBtn/row/text").SetText(Texts::Of(no));
    dialog->At<Label>("view/okBtn/row/text").SetText(Texts::Of(yes));
    return dialog;
}

void QuestionDlg::Ask(int title, const std::string& question, int no, int yes, std::function<void()> agreed,
                      std::function<void()> refused) {
    if (auto* dialog = Open(title, question, no, yes)) {
        dialog->m_agreed = std::move(agreed);
        dialog->m_refused = std::move(refused);
    }
}

// The finger that has asked for this lies on the side of the left one.
static bool ComesFromLeft(const Object& left, const Object& right) {
    // Compares with the middle between the buttons: at 100 and 300, a finger at 150 comes from the
    // left. Without a finger the answer is no.
    const Touch* finger = NewestTouch();
    return finger && finger->world.x < (left.Position().x + right.Position().x) / 2;
}

void QuestionDlg::Warn(int title, const std::string& question, int no, int yes, std::function<void()> agreed) {
    auto* dialog = Open(title, question, no, yes);
    if (!dialog)
        return;
    // Nothing is stored for a refusal, so "no" has no callback to run.
    dialog->m_agreed = std::move(agreed);
    Image &back = dialog->At<Image>("view/cancelBtn"), &sure = dialog->At<Image>("view/okBtn");
    back.SetPicture("skin/btn_main");
    sure.SetPicture("skin/btn_red");
    // The finger is on the side of "no", so the buttons keep their places and a repeated tap
    // doesn't hit "yes".
    if (ComesFromLeft(back.Owner(), sure.Owner()))
        return;
    // Kept before the first move, which overwrites it.
    const Vec3 right = sure.Owner().LocalPosition();
    sure.Owner().SetLocalPosition(back.Owner().LocalPosition());
    back.Owner().SetLocalPosition(right);
}
