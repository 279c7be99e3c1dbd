#pragma once

#include "game/player/gallery/FindFaultData.h"
#include "game/player/gallery/RootItem.h"

// A picture in which things are hidden. It is seen whole, or half as large again.
class FindGoodItem : public RootItem {
public:
    void OnCreate() override { m_rest = Owner().LocalScale().x; }
    // Puts the things where they hide.
    void InitHotArea(const FindGoodsLevelInfo& info, const FindFaultInfo& found);
    void SetHidden(int index, bool hidden);
    void AdjustZoom(const Pinched& pinch);
    void SeeWhole();

protected:
    void OnDragEvent(Vec2 place) override { Owner().SetLocalPosition(place); }

private:
    bool Grows(const Pinched& pinch);

    float m_rest = 1;
    float m_wanted = 0;
    bool m_grows = false;
    float m_back = 0;  // so far two fingers have come back since they did
};
