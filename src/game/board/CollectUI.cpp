/*
 * Fills the panel with one entry per UpdateCost call and passes its clicks on to callbacks, which
 * may be unset.
 */
#include "game/board/CollectUI.h"

#include "engine/core/Object.h"
#include "engine/draw/Image.h"
#include "engine/draw/Label.h"
#include "game/core/rows/ItemRows.h"

COMPONENT(CollectUI, Component, ClickCollectEvent, ClickHelp);

void CollectUI::UpdateCost(const std::string& itemId, const std::string& costStr) {
    auto row = Owner().Find("view/content");
    // The first child serves as the pattern, so it must stay in first place; entries from earlier
    // calls remain beside the new one.
    Object* entry = row->ChildAt(0)->Copy(row);
    entry->At<Image>("goldIcon").SetPicture(ItemRows::IconOf(itemId));
    entry->At<Label>("costTf").SetText(costStr);
    entry->SetActive(true);
}

void CollectUI::ClickCollectEvent() {
    if (collectCallBack)
        collectCallBack();
}

void CollectUI::OfferHelp(std::function<void()> help) {
    m_help = std::move(help);
    Owner().Find("view/help")->SetActive(true);
}

void CollectUI::ClickHelp() {
    if (m_help)
        m_help();
}
