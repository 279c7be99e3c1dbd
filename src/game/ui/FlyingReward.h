#pragma once

#include <string>

#include "engine/core/Component.h"
#include "engine/core/Object.h"

// The icon of a reward on its way, with its share of the amount. The saved profile has all of it already: what arrives
// only moves the number that the screen shows. It counts once, when it arrives or when its scene ends before.
class FlyingReward : public Component {
public:
    static Object* Create(const std::string& itemId, int share, Object* parent, Vec3 from);
    void OnDestroy() override { Settle(); }
    void Settle();
    // Moves the shown number at once.
    static void Arrive(const std::string& itemId, int amount);

private:
    std::string m_itemId;
    int m_share = 0;
};
