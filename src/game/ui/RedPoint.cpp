/*
 * Runs the heartbeat of a red point while it is shown, sends "DotChanged" up when it comes or
 * goes, and works out how pressing it is.
 */
#include "game/ui/RedPoint.h"

#include "engine/anim/Tween.h"
#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "game/ui/Countdown.h"

COMPONENT(RedPoint, Component);
SETTINGS(RedPoint, pressing);

void RedPoint::OnShow() {
    Sequence beat = Sequence::On(&Owner());
    // One beat lasts 0.14 + 0.3 + 1.4 = 1.84 seconds.
    beat.Append(ScaleTo(&Owner(), 1.25f, 0.14f)).Append(ScaleTo(&Owner(), 1, 0.3f)).Wait(1.4f);
    beat.SetLoops(-1);
    Owner().SendUp("DotChanged");
}

void RedPoint::OnHide() {
    Tweens::Kill(&Owner());
    // A beat cut short would leave the point enlarged.
    Owner().SetLocalScale(1);
    Owner().SendUp("DotChanged");
}

RedPoint::Pressing RedPoint::Now() const {
    const Object* button = Owner().Parent();
    auto time = button && pressing == Waits ? button->GetDown<Countdown>() : nullptr;
    // Only Waits can rise to EndsToday; a countdown at zero changes nothing.
    return time && time->Left() > 0 && time->Left() < Clock::kDay ? EndsToday : pressing;
}
