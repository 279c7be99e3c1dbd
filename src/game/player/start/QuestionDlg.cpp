/*
 * Fills a single yes-or-no dialog, whose title and button captions come as text ids while the
 * question comes as finished text.
 */
#include "game/player/start/QuestionDlg.h"

#include "game/core/Texts.h"


COMPONENT(QuestionDlg, BaseDialog, ClickOk, ClickNo);

void QuestionDlg::Ask(int title, const std::string& question, int no, int yes, std::function<void()> agreed,
                      std::function<void()> refused) {
    // A question asked while another is open is dropped, and neither of its callbacks runs.
    if (DialogManager::IsOpen("QuestionDlg"))
        return;
    auto* dialog = DialogManager::Open<QuestionDlg>("QuestionDlg");
    dialog->m_agreed = std::move(agreed);
    dialog->m_refused = std::move(refused);
    dialog->TextAt("view/caitiao/title")->SetText(Texts::Of(title));
    dialog->TextAt("view/desc")->SetText(question);
    dialog->TextAt("view/cancelBtn/row/text")->SetText(Texts::Of(no));
    dialog->TextAt("view/okBtn/row/text")->SetText(Texts::Of(yes));
}
