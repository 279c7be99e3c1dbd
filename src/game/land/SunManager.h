#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "game/land/SunItem.h"

// Sends a flight of little suns over the map, some five minutes after the last one has gone. The longer the player was
// away, the more there are.
class SunManager : public Component {
public:
    void OnFirstFrame() override;
    void OnUpdate() override;
    // A flight with nothing but stamina, while a stamina sun shines
    void SendStamina();

private:
    static void UpdateSunNengliang();
    void UpdateCreateItem();
    void CreateSunItem();
    void CreateActItem();
    SunItem* Send(int way, int type, Vec3 aside = {});

    std::vector<Ref<SunItem>> m_sunList;
    int64_t m_LastTime = 0;
    float m_dtTime = 0;
};
