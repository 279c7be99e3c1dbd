#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "game/land/SunItem.h"

class ItemCreateFactory;

// Sends a flight of little suns over the map, some five minutes after the last one has gone. The longer the player was
// away, the more there are.
class SunManager : public Component {
public:
    void OnFirstFrame() override;
    void OnUpdate() override;
    // A flight with nothing but stamina, while a stamina sun shines
    void SendStamina();

    // The map over which they fly, and whether they may have such a thing for the player there
    virtual ItemCreateFactory* Board() const;
    virtual bool Gives(const SunShineInfo& row) const;

protected:
    virtual void UpdateSunNengliang();
    virtual void UpdateCreateItem();
    virtual void CreateSunItem();
    SunItem* Send(int way, int type, Vec3 aside = {});

    int64_t m_LastTime = 0;

private:
    void CreateActItem();

    std::vector<Ref<SunItem>> m_sunList;
    float m_dtTime = 0;
};
