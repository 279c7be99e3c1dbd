#pragma once

#include "engine/core/Component.h"
#include "game/board/BaseItem.h"

// The line at the bottom of the screen about the item that the player touches or has just made: what it is called, its
// place in its family and what can be done with it.
class ItemInfoBar : public Component {
public:
    void OnUpdate() override;
    void Show(const BaseItem& item);

private:
    void Hide();

    Ref<const BaseItem> m_item;
    Ref<Object> m_bar = Child("itemInfo");
};
