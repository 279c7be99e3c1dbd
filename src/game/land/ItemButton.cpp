/*
 * Toggles a button over an item through ItemPanel, and keeps the callback for its tap when a panel
 * comes back.
 */
#include "game/land/ItemButton.h"

#include "engine/core/Object.h"
#include "game/board/ItemPanel.h"

COMPONENT(ItemButton, Component, Click);

void ItemButton::Toggle(Object* item, std::function<void()> clicked) {
    if (Object* panel = ItemPanel::Toggle("ItemButton", item))
        panel->Get<ItemButton>()->m_clicked = std::move(clicked);
}

void ItemButton::Click() {
    Owner().Destroy();
    m_clicked();
}
