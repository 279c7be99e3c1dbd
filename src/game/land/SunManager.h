#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "game/core/Hook.h"
#include "game/land/SunItem.h"

class ItemCreateFactory;

// Sends a flight of little suns over the map, some five minutes after the last one has gone. The longer the player was
// away, the more there are.
class SunManager : public Component {
public:
    void OnCreate() override;
    void OnFirstFrame() override;
    void OnUpdate() override;
    // A flight with nothing but stamina, while a stamina sun shines; answers the last of it.
    SunItem* SendStamina();
    SunItem* Send(int way, int type, Vec3 aside = {});
    // A flight sets out over the main map; others may join it.
    static inline Hook<void(SunManager& sky)> setsOut;

    // The map over which they fly, and whether they may have such a thing for the player there
    virtual ItemCreateFactory* Board() const;
    virtual bool Gives(const SunShineInfo& row) const;
    // At which a video is counted
    virtual const char* VideoPoint() const { return "958"; }

protected:
    virtual void UpdateSunNengliang();
    virtual void UpdateCreateItem();
    virtual void CreateSunItem();
    // Where a way begins and ends, in parts of what the player sees
    struct Way {
        Vec2 from, to;
    };
    virtual Way WayOf(int way) const;

    // How likely fewer suns come, in percent, one more from each number on: from three when they have rested long, and from
    // two when they are tired or something between.
    struct Odds {
        std::vector<int> rested, tired, between;
    };
    // Their energy after so many seconds
    static int Rested(int energy, int64_t seconds);
    // What a flight leaves of it; the suns are sent in the same frame.
    int SendFlight(int energy, const Odds& odds);

    int64_t m_LastTime = 0;

private:
    void CreateActItem();
    void PointAtFirst() const;  // that is seen, once in a player's life

    std::vector<Ref<SunItem>> m_sunList;
    float m_dtTime = 0;
};
