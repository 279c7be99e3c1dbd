#include "engine/assets/Layouts.h"
#include "engine/core/Object.h"
#include "engine/draw/View.h"
#include "engine/input/Touch.h"
#include "game/board/GroundTap.h"

namespace {
// A few petals where a finger taps ground on which nothing stands.
class GroundTaps : public Component {
public:
    void OnUpdate() override;
};
}
COMPONENT(GroundTaps, Component);

void GroundTaps::OnUpdate() {
    const Touch* tap = GroundTap();
    if (!tap)
        return;
    Object* petals = Layouts::Create("groundTap", &Owner());
    petals->SetPosition(tap->world);
    petals->SetLocalScale(View::unit);
}
