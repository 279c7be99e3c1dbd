#pragma once

#include <string>

#include "game/ui/BaseDialog.h"
#include "game/ui/Pages.h"

// Explains something on a few pages: the template "help", whose layout is all that most of these dialogs need. A tap beside it
// turns the pages first; whoever has seen the last one leaves.
class HelpPages : public BaseDialog {
public:
    void InitUI() override;
    void GoOn();

    int only = -1;       // shows this page alone
    std::string titles;  // a text for each page, where they have titles of their own: "8064 8067 8071 8075"

protected:
    Ref<Pages> m_pages = Child("view/pages");

private:
    void ShowTitle(int page);
};

// Who stands beside a dialog, where there is room.
class Teller : public Component {
public:
    void OnFirstFrame() override;
};
