#pragma once

#include "game/ui/BaseDialog.h"

// Asks before an item leaves the land for good. Closing it means no.
class RemoveItemDlg : public BaseDialog {
public:
    void UpdateView(const std::string& itemId, std::function<void()> yes, std::function<void()> no);
    void ClickYes();
    void ClickNode();

private:
    std::function<void()> m_yesCallBack, m_CloseCallBack;
};
