#pragma once

#include "game/core/EventManager.h"
#include "game/ui/BaseDialog.h"

// Answers what players often ask: topics first, then the questions of one, whose answers unfold in place. Whoever finds
// none writes to support.
class HelpDlg : public BaseDialog {
public:
    void AwakeUI() override;
    void OnShow() override;
    void OnHide() override;
    void ClickTitleItem(int title);
    void ToTitle();
    void ClickQuestionItem(int index);
    void ClickAskme();

private:
    void OnUpdateFeedBackListEvent(const EventData&) { ShowRed(); }
    void ShowRed();
    static void Unfold(Object* row, bool open);

    int clickIndex = -1;  // the unfolded question
    Ref<Object> m_topics = Child("view/topics");
    Ref<Object> m_questions = Child("view/questions");
    Ref<Object> m_list = Child("view/questions/list/content");
};
