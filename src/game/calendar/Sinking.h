#pragma once

#include "engine/core/Component.h"

class ScrollView;

// A part of a world whose track climbs: it sinks while the view goes up, what is near as fast as the track itself. Its layout
// shows it as it is seen from the foot.
class Sinking : public Component {
public:
    void OnFirstFrame() override;

    float share = 1;  // of the way that the track goes

private:
    void Follow();

    Ref<ScrollView> m_track;
    float m_sunk = 0;
};
