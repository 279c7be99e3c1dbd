#pragma once

#include "engine/core/Component.h"
#include "game/board/BaseItem.h"

// The line at the bottom of the screen about the item that the player touches, has just made or is led to: what it is called,
// its place in its family and what can be done with it.
class ItemInfoBar : public Component {
public:
    void OnShow() override;
    void OnHide() override;
    void OnUpdate() override;
    // Who is led to an item for a merge isn't told of taps, which would use it up, until they touch something else.
    enum class Wants { Any, Merge };
    void Show(const BaseItem& item, Wants wants = Wants::Any);
    // Of nothing any more, where there is no item: the player is led away from what they have touched.
    static void Tell(const BaseItem* item, Wants wants = Wants::Any);
    const BaseItem* Item() const { return m_item; }  // of which it tells now
    bool SpeaksOf(const Object& thing) const;        // or of where that goes
    // What a tap does to an item just now, in words: for those who take only the one that they look for.
    static inline HookOf<MapKind, std::string(const BaseItem& item)> wanted;
    // Who waits for an item that a tap doesn't bring them
    static inline HookOf<MapKind, std::string(const BaseItem& item)> awaited;

private:
    void OnBoardChanged(const struct EventData&) { m_boardHasChanged = true; }
    std::string TapHint() const;
    void ShowHint();
    void Uncover(const class ThreeAlike& likes);
    void Hide();

    bool m_shown = false;
    bool m_toMerge = false;
    bool m_boardHasChanged = false;  // and with it, how something merges
    Ref<const BaseItem> m_item;
    std::vector<Ref<const Object>> m_likes;  // with which it merges
    std::string m_tapHint, m_timeLeft;  // change while somebody works on it, and while it stays
    Ref<Object> m_bar = Child("itemInfo");
};
