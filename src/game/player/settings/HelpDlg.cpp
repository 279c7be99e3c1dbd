/*
 * Switches one dialog between the topics and the questions of one topic. AwakeUI fills in the
 * topics; ClickTitleItem builds the question rows anew each time by copying the list's hidden
 * first child. clickIndex counts questions from 0, while the children of m_list start with that
 * model, hence the shifts by one.
 */
#include "game/player/settings/HelpDlg.h"

#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Strings.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"
#include "engine/widgets/FillRow.h"
#include "game/core/CommondInfo.h"
#include "game/core/Texts.h"
#include "game/core/rows/HelpInfo.h"
#include "game/core/rows/PlayerRows.h"

COMPONENT(HelpDlg, BaseDialog, ClickTitleItem, ToTitle, ClickQuestionItem, ClickAskme);

void HelpDlg::AwakeUI() {
    FillRow(*m_topics, PlayerRows::GetHelpTitleList(), [](Object& topic, int title) {
        topic.SetName(ToText(title));
        topic.Get<Button>()->argument = ToText(title);
        topic.At<Image>("icon").SetPicture("help/" + ToText(title));
        topic.At<Label>("text").SetText(Texts::Of(title));
    });
    m_list->ChildAt(0)->SetActive(false);
    m_questions->SetActive(false);
}

void HelpDlg::OnShow() {
    BaseDialog::OnShow();
    // OnHide has to remove the same pair of object and method, or the event would still reach a
    // hidden dialog.
    EventManager::addEventListener(EventType::DOWNLOADEFEEDBACKLIST, {this, &HelpDlg::OnUpdateFeedBackListEvent});
    ShowRed();
}

void HelpDlg::OnHide() {
    EventManager::removeEventListener(EventType::DOWNLOADEFEEDBACKLIST, {this, &HelpDlg::OnUpdateFeedBackListEvent});
}

void HelpDlg::ShowRed() { Owner().Find("view/askme/red")->SetActive(CommondInfo::hasNoReadInfo()); }

void HelpDlg::ClickTitleItem(int title) {
    // Clears the rows of the topic before and resets clickIndex; the lines below then reverse its
    // switch to the topics.
    ToTitle();
    m_topics->SetActive(false);
    m_questions->SetActive(true);
    At<Label>("view/questions/title").SetText(Texts::Of(title));
    for (const auto& info : PlayerRows::GetHelpInfoByTitle(title)) {
        Object* row = m_list->ChildAt(0)->Copy(m_list);
        row->SetActive(true);
        row->SetName(ToText(info->index));
        // The model and the new row itself don't count: the first copy makes two children and gets
        // 0, the third makes four and gets 2.
        row->Get<Button>()->argument = ToText(m_list->ChildCount() - 2);
        row->At<Label>("Label").SetText(Texts::Of(info->question));
        row->At<Label>("item1").SetText(Texts::Of(info->answer));
    }
}

void HelpDlg::ToTitle() {
    // Counts down so that a removal can't shift the children still to come, and stops before the
    // model at 0.
    for (int i = m_list->ChildCount() - 1; i > 0; --i)
        m_list->ChildAt(i)->Destroy();
    clickIndex = -1;
    m_questions->SetActive(false);
    m_topics->SetActive(true);
}

// The first child is the rows' model.
void HelpDlg::ClickQuestionItem(int index) {
    // The open row folds first. Tapping question 2 twice sets clickIndex to 2, then to -1, so the
    // second tap leaves all folded.
    if (clickIndex >= 0)
        Unfold(m_list->ChildAt(clickIndex + 1), false);
    clickIndex = index == clickIndex ? -1 : index;
    if (clickIndex >= 0)
        Unfold(m_list->ChildAt(clickIndex + 1), true);
}

void HelpDlg::Unfold(Object* row, bool open) {
    constexpr float kFolded = 78, kAround = 22;
    auto answer = row->Find("item1");
    answer->SetActive(open);
    // An answer 100 high makes the row 78 + 100 + 22 = 200.
    float height = kFolded + (open ? answer->Get<Label>()->TextSize().y + kAround : 0);
    SizeTo(row, {row->Size().x, height}, 0.18f);
    RotateTo(row->Find("Arrow"), open ? 180.f : 0.f, 0.18f);
}

void HelpDlg::ClickAskme() { DialogManager::Call("OpenFeedbackDlg"); }
