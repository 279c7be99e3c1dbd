#pragma once

#include "engine/core/Math.h"
#include "game/calendar/EventFigure.h"

struct ItemInfo;

// What has to be saved, on the map. Its children are the places: each has "trouble" until it is mended, and "saved" from
// then on.
class MissionSite : public EventFigure {
public:
    void OnFirstFrame() override;
    // So many tools will come: they are paid before they fly.
    void Expect(int tools) { m_coming += tools; }
    // One of them flies to the next place, and mends it there.
    void Mend(const ItemInfo& tool, Vec3 from);
    // To the next place where help is needed
    void LeadTo() const;
    // One is on its way, or will be.
    static bool Busy();

    bool knocks = false;  // tools knock; others pour

private:
    void Show(int place, bool saved) const;
    Task MendPlace(int place, Ref<Object> piece);

    int m_shown = 0;  // mended places, as far as one sees them
    int m_coming = 0, m_flying = 0;
};

// Where more of what gives parts can be fetched, once the last of it is used up. It beckons as long as there is none.
class MissionSource : public EventFigure {
public:
    void OnFirstFrame() override;
    void ClickTips() override;
    void LeadTo(bool isAsked) const;

private:
    void Look();
};
