#pragma once

#include "game/board/BaseMoveCtl.h"

// The main map's rules for carrying and merging. Lessons decide what may be touched and where it may go; storybook
// characters come one at a time and raise the role level; merges count for tasks.
class DragCtl : public BaseMoveCtl {
public:
    void OnRelease(const Touch& touch) override;
    void OnHide() override;
    void SetItem(const Rec<MapTileInfo>& tileInfo) override;

    // The arrow of a lesson: it stays until somebody hides it.
    void ShowJianTouGuid();
    void HideJianTou();

    // The lesson of an event keeps the item that it is about in its place.
    static inline Hook<bool(const std::string& itemId)> held;
    // The player has something in hand; none when it has been let go.
    static inline Hook<void(const Rec<ItemInfo>& item)> inHand;

protected:
    bool MayPress() const override;
    bool MayDrag() const override;
    bool MayShowTips() const override;
    void TipsClosed() override;
    bool IsPointedAt() const override;
    bool AsksForWildcard(const Merge& merge) const override;
    void DragEventFun() override;
    bool MayDrop() const override;
    void dragOneType() override;
    void Pushed(const ItemInfo& occupant) override;
    Merge Outcome() const override;
    void Refused() override;
    void ComposeNewInfo(const Merge& merge) override;
    void Composed(const Merge& merge) override;

private:
    void TakeInHand(const Rec<ItemInfo>& item);
    void OutOfHand();
};
