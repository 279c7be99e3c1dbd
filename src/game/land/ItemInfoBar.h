#pragma once

#include "engine/core/Component.h"
#include "game/board/BaseItem.h"

// The line at the bottom of the screen about the item that the player touches, has just made or is led to: what it is called,
// its place in its family and what can be done with it.
class ItemInfoBar : public Component {
public:
    void OnUpdate() override;
    void Show(const BaseItem& item);
    // Of nothing any more, where there is no item: the player is led away from what they have touched.
    static void Tell(const BaseItem* item);
    // What a tap does to an item just now, in words: for those who take only the one that they look for.
    static inline HookOf<MapKind, std::string(const BaseItem& item)> wanted;

private:
    static std::string HintOf(const BaseItem& item);
    void ShowHint();
    void Hide();

    bool m_shown = false;
    Ref<const BaseItem> m_item;
    std::string m_tapHint, m_timeLeft;  // change while somebody works on it, and while it stays
    Ref<Object> m_bar = Child("itemInfo");
};
