/*
 * Moves its object down by `share` of the way that the track in the same world has scrolled;
 * without a world or a track it stays put.
 */
#include "game/calendar/Sinking.h"

#include "engine/core/Object.h"
#include "engine/widgets/ScrollView.h"
#include "game/ui/RewardTrack.h"
#include "game/ui/World.h"

COMPONENT(Sinking, Component);
SETTINGS(Sinking, share);

void Sinking::OnFirstFrame() {
    auto world = Owner().GetUp<World>();
    auto track = world ? world->Owner().GetDown<RewardTrack>(true) : nullptr;
    m_track = track ? track->Owner().GetDown<ScrollView>(true) : nullptr;
    if (!m_track)
        return;
    m_track->moved.Listen(this, [this] { Follow(); });
    Follow();
}

void Sinking::Follow() {
    const float sunk = share * (m_track->Range() - m_track->Offset());
    // Only the difference is added, so other moves of the object last. At share 0.5, with Range
    // 200 above Offset, it is 100 lower in all.
    Owner().SetLocalPosition(Owner().LocalPosition() + Vec3{0, m_sunk - sunk});
    m_sunk = sunk;
}
