#pragma once

#include "engine/core/Component.h"
#include "game/core/Hook.h"

class BaseItem;

// When the player has let the map be for a while, things of a kind hop, one after another: five or, where no five are in sight,
// three, those that lie nearest together. Until the first clouds have parted, and on a full map, a hand also shows how they
// merge. Where there are none, something hops that is worth a tap: on a full map what makes room for more. And where there is
// nothing at all, the map's display tells what leads on.
class IdleHint : public Component {
public:
    void OnUpdate() override;

    static inline Hook<void()> nothingInSight;

private:
    double m_quietSince = 0;
};
