#pragma once

#include <vector>

#include "engine/core/Component.h"
#include "engine/core/Math.h"
#include "game/core/ItemReawrdInfo.h"

// What a game has given already and shows only when its moment comes: after the knock, behind the last lantern. It is added to
// the game's dialog; what hasn't been seen when that closes flies then.
class ShownLater : public Component {
public:
    void OnDestroy() override;
    void Keep(const std::vector<ItemReawrdInfo>& rewards);
    void Fly(const std::vector<ItemReawrdInfo>& rewards, Vec3 from);

private:
    std::vector<ItemReawrdInfo> m_rewards;
};
