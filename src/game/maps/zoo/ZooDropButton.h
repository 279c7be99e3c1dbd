#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Math.h"
#include "game/board/DropTarget.h"
#include "game/core/Hook.h"

// A button of the display into which things of the board can be dropped. A small tab slides out of it and says what fits, and
// what has come of it.
class ZooDropButton : public Component, public DropTarget {
public:
    void TakeIn(BaseMoveCtl& item) override;
    void Refused(const BaseMoveCtl& item) override;
    void HeldOver(const BaseMoveCtl* item) override;

    // What is kept there by now flies into it.
    void Receives(const std::string& itemId, Vec3 from);
    // It goes by itself after so many seconds, or stays until it is hidden.
    void ShowTab(const std::string& picture, const std::string& text, float seconds = 0);
    void HideTab();

    float aside = 0;  // where the tab comes out

protected:
    virtual void Keep(int itemId) = 0;
    virtual int DropHint() const = 0;
    virtual int WhyNot(const BaseMoveCtl& item) const = 0;

private:
    Ref<Object> m_tab;
};

// The bag: animals rest there until they are needed.
class ZooBagButton : public ZooDropButton {
public:
    // It is there; somebody was put into it.
    static inline Hook<void()> comes, filled;

    void OnFirstFrame() override { comes(); }
    void HeldOver(const BaseMoveCtl* item) override;
    bool TakesIn(const BaseMoveCtl& item) const override;
    // The zoo's new level has made it larger.
    void TellRoom();

protected:
    void Keep(int itemId) override;
    int DropHint() const override { return 1262; }
    int WhyNot(const BaseMoveCtl& item) const override;
};

// The decorations' store
class ZooDecorateButton : public ZooDropButton {
public:
    bool TakesIn(const BaseMoveCtl& item) const override;

protected:
    void Keep(int itemId) override;
    int DropHint() const override { return 1712; }
    int WhyNot(const BaseMoveCtl&) const override { return 1713; }
};
