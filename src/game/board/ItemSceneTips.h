#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/draw/Image.h"
#include "game/board/ItemCreateFactory.h"
#include "game/core/Hooks.h"

// The bubble over a board item: what it will give or wants, or an hourglass while it is busy. It turns red when what it
// gives would find no free cell. A finger on it is a finger on its item. Where several meet, the one that has something to
// take or takes something now lies on top.
class ItemSceneTips : public Component {
public:
    // Only a gift needs room on the board: a change takes the place of its thing.
    enum Type { Wish = 0, Gift = 1, Busy = 2, Change = 3 };

    void OnCreate() override;
    void OnShow() override;
    void OnHide() override;

    void UpdateIcon(const std::string& itemId, Type type);
    void SetType(Type type);
    // One that doesn't call is a small mark on its thing, without a bubble.
    void SetCalls(bool calls);
    // An event makes more of what it tells.
    void SetFestive(bool festive);
    // Away as long as the arrow stands or something speaks of what that points at, and out of a finger's way, if it hides what the
    // player is to find.
    void UncoverFor(const Object& thing, Object& arrow);
    static inline Hook<bool(const Object& thing)> isSpokenOf;
    // An arrow points at a thing: bubbles of other kinds make way, too.
    static inline HookOf<MapKind, void(const Object& thing)> pointedAt;
    // A sign at its corner: a tick, or a dot
    void ShowDone() { ShowSign("check"); }
    void ShowGreen() { ShowSign("greenpoint"); }
    void ShowRed() { ShowSign("redPoint"); }
    void HideAll() { ShowSign(""); }

private:
    float SeenThere() const;
    void ComeBackAfter(const Ref<Object>& arrow, const Ref<const Object>& thing);
    void OnFreeCells(const struct EventData&) { UpdateTileState(); }
    void UpdateTileState();
    void ShowSign(const std::string& name);
    void Sort();

    Ref<ItemCreateFactory> m_board;
    Type m_type = Wish;
    bool m_festive = false;
    bool m_hasSign = false;
    bool m_calls = true;
    int m_order = 0;  // of those that wait
    Vec2 m_iconSize;  // into which a picture is fitted
    double m_hiddenAt = -1;
    Vec3 m_scale;  // while it is away
    Ref<Image> m_bubble = Child("bubble");
    Ref<Image> iconSp = Child("bubble/icon");
    Ref<Object> shalou = Child("bubble/shalou");
};
