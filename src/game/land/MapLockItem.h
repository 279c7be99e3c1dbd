#pragma once

#include "engine/core/Component.h"
#include "engine/core/Math.h"
#include "game/core/Hook.h"
#include "game/core/rows/MapUnLockInfo.h"

// The marker over a closed area of the main map: which friend and level it still asks for or, when the player has
// those, how much energy, and then the control that lifts its clouds. While its area is seen, it keeps clear of the
// display's counters and cards.
class MapLockItem : public Component {
public:
    enum LevelState { OPEN, CLOSE, LOCKE, LOCKOPEN };

    // How much energy is sold for an area. It is offered to whom it opens the area.
    static inline Hook<int(int mapType)> energySold;
    // The part of the view over which the display has nothing, when that shows "seen"
    static Rect ClearOf(Rect seen);
    // Where a control stands that belongs to a place: there, or beside what the display has in front of it
    static Vec3 BesideDisplay(Vec3 place, Rect seen);

    void OnUpdate() override;
    void UpdateLockState(LevelState state, const Rec<MapUnLockInfo>& area);
    void OnClickEvent();
    void ClickPay();
    // It may stand before something else than its own clouds. That can still be dragged from under it.
    void ClickPrice();
    bool HasPriceAt(Vec3 world) const;
    void ShowJianTou(float seconds = 3);
    // An arrow so far above a sign, or a part of it, which hangs on a canvas already
    static void PointAt(Object& sign, float height, float seconds);

private:
    // What it covers of the map when it stands there
    Rect Covers(Vec3 place) const;
    Vec3 BesideOthers(Vec3 place, Rect seen) const;
    void ShowNeeds();
    void ShowEnergy();
    bool HasPayOffer() const;
    void Show(const char* child, bool shown) const;
    void Write(const char* label, const std::string& text) const;

    Rec<MapUnLockInfo> m_mapUnLockInfo;
    Vec3 m_home;
    Rect m_seen;  // the view for which it has its place
    bool m_isInCd = false;  // the control works once
};
