#pragma once

#include "game/board/BaseItem.h"

// An island's statue. It lay about in eight pieces; each that the player finds flies back into it.
class LandStatueItem : public BaseItem {
public:
    void updateItemSprite(const Rec<MapTileInfo>& tileInfo) override;
    bool CanMerge() const override { return false; }
    int TapHint() const override;
    bool TakesIn(const BaseMoveCtl& item) const override;  // its pieces
    void TakeIn(BaseMoveCtl& piece) override;

    // One more piece is the player's; the last one brings the statue's reward.
    static bool AddPiece();
    // It is seen to come from there.
    static void Fly(const std::string& picture, Vec3 from);
    static LandStatueItem* Find();
    // Where the next piece is to be had. None where there is no statue, or a whole one.
    static Object* NextPiece();

protected:
    bool Rests() const override;

private:
    void UpdateProgressBar();
    void AddItem();

    Ref<Object> m_tips;
    int m_pieces = 0;  // as it is shown
};
