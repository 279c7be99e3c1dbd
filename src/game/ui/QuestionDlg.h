#pragma once

#include <functional>

#include "game/ui/BaseDialog.h"

// Asks before something that a player may regret. Whoever closes it says no.
class QuestionDlg : public BaseDialog {
public:
    // The words of its title and its two buttons are language texts.
    static void Ask(int title, const std::string& question, int no, int yes, std::function<void()> agreed,
                    std::function<void()> refused = {});

    // Before something is gone for good: "no" is the button that stands out, and "yes" is red. It lies on the left, since habits tap on
    // the right, unless the finger has just tapped on that side to come here.
    static void Warn(int title, const std::string& question, int no, int yes, std::function<void()> agreed);

    void ClickOk() { CloseAction(m_agreed); }
    void ClickNo() { CloseAction(m_refused); }

private:
    static QuestionDlg* Open(int title, const std::string& question, int no, int yes);

    std::function<void()> m_agreed, m_refused;
};
