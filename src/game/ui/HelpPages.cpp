/*
 * Leads through help pages with a title for each, closing after the last, and hides a teller where
 * the canvas is too narrow.
 */
#include "game/ui/HelpPages.h"
#include "game/core/Texts.h"

#include <algorithm>

#include "engine/core/Strings.h"
#include "engine/draw/View.h"

COMPONENT(HelpPages, BaseDialog, GoOn);
COMPONENT(Teller, Component);
SETTINGS(HelpPages, titles);

void HelpPages::InitUI() {
    m_pages->OnPageChanged = [this](int page) { ShowTitle(page); };
    if (only >= 0)
        m_pages->ShowOnly(only);
    ShowTitle(std::max(only, 0));
}

void Teller::OnFirstFrame() {
    constexpr float kNeeds = 1220;
    Owner().SetActive(Owner().GetUp<Canvas>()->Owner().Size().x >= kNeeds);
}

void HelpPages::ShowTitle(int page) {
    // With titles "8064 8067", page 1 shows text 8067; page 2 has no entry and leaves the title as
    // it was.
    if (auto texts = Split(titles, ' '); size_t(page) < texts.size() && !texts[size_t(page)].empty())
        At<Label>("view/caitiao/title").SetText(Texts::Of(ToInt(texts[size_t(page)])));
}

void HelpPages::GoOn() {
    if (only < 0 && m_pages->seen + 1 < m_pages->toatalPage)
        m_pages->pageTo(m_pages->Next() + 1);
    else
        CloseAction();
}
