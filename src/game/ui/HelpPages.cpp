#include "game/ui/HelpPages.h"

COMPONENT(HelpPages, BaseDialog, ClickClose);

void HelpPages::InitUI() {
    if (only >= 0)
        m_pages->ShowOnly(only);
}

void HelpPages::ClickClose() {
    if (only < 0 && m_pages->seen + 1 < m_pages->toatalPage)
        m_pages->pageTo(m_pages->currentPageIndex + 1);
    else
        CloseAction();
}
