#pragma once

#include "engine/core/Component.h"

// When the player has let the map be for a while, three things of a kind hop, one after another: those in sight that lie
// nearest together. Where there are none, something hops that is worth a tap.
class IdleHint : public Component {
public:
    void OnUpdate() override;

private:
    double m_quietSince = 0;
};
