#include "engine/core/Clock.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"

namespace {
// Drifts down and to the right, never quite the same way, until it is far below everything.
class RandomItem : public Component {
public:
    void OnUpdate() override {
        constexpr float kGone = -17;
        Vec3 step(Random::Range(0.f, 1.f), Random::Range(-1.f, 0.f));
        Owner().SetPosition(Owner().Position() + step * Clock::Delta());
        if (Owner().Position().y < kGone)
            Owner().Destroy();
    }
};
}
COMPONENT(RandomItem, Component);
