#pragma once

#include "game/ui/BaseDialog.h"

// Letters to support and the replies, a tab each. An unread reply comes first.
class FeedBackDlg : public BaseDialog {
public:
    void InitUI() override;
    void OnDestroy() override;
    void OnValueChanged(int tab);
    // One of the pictures, as large as the screen.
    void ShowFeedPanel(const std::string& picture);
    void CloseShowPanel();

private:
    Ref<Object> feedPanel = Child("view/feedPanel"), backPanel = Child("view/backPanel");
    Ref<Object> m_showpanel = Child("view/showpanel");
};
