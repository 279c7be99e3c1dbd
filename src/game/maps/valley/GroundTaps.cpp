#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/draw/View.h"
#include "engine/input/Collider.h"
#include "engine/input/Touch.h"

namespace {
// A few petals where a finger taps ground on which nothing stands.
class GroundTaps : public Component {
public:
    void OnUpdate() override;
};
}
COMPONENT(GroundTaps, Component);

void GroundTaps::OnUpdate() {
    for (int i = 0; i < Touches::Count(); ++i) {
        const Touch& touch = Touches::At(i);
        if (touch.phase != Phase::Ended || touch.strayed || touch.fromWidget || touch.over || Collider::Topmost(touch.world))
            continue;
        Object* petals = Layouts::Create("groundTap", &Owner());
        petals->SetPosition(touch.world);
        petals->SetLocalScale(View::unit);
    }
}
