/*
 * Finds the first touch that is a tap on the ground, past widgets, things and a held camera.
 * GroundTap then asks the overGround hook whether something else answers at that place.
 */
#include "game/board/GroundTap.h"

#include "engine/input/Fingers.h"
#include "engine/input/SecondTap.h"
#include "engine/input/Touch.h"
#include "game/board/GameCameraCtl.h"
#include "game/core/CommondInfo.h"

const Touch* TappedGround() {
    if (CommondInfo::usemagent || CommondInfo::zoousemagent)
        return nullptr;
    for (int i = 0; i < Touches::Count(); ++i) {
        const Touch& touch = Touches::At(i);
        if (IsTap(touch) && !SecondTap::OnlyCloses(touch) && !touch.fromWidget && !touch.over && !HitBy(touch) &&
            GameCameraCtl::canmove())
            return &touch;
    }
    return nullptr;
}

const Touch* GroundTap() {
    const Touch* tap = TappedGround();
    // Only that first tap is asked about; if the hook claims it, no other finger is tried.
    return tap && !overGround(tap->world) ? tap : nullptr;
}
