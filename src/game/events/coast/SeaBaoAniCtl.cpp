/*
 * Keeps one object hopping for as long as it is shown: a burst of hops, a random pause, and round
 * again without end. Hiding it kills the object's tweens.
 */
#include "engine/anim/Tween.h"
#include "engine/core/Object.h"
#include "engine/core/Random.h"

namespace {
// An animal on the shore: it hops on its belly, and has a rest.
class SeaBaoAniCtl : public Component {
public:
    void OnShow() override { Start(Live()); }
    void OnHide() override { Tweens::Kill(&Owner(), true); }

private:
    Task Live();
    float Hop();
};
}
COMPONENT(SeaBaoAniCtl, Component);

Task SeaBaoAniCtl::Live() {
    constexpr int kLeast = 5, kMost = 9;
    for (;;) {
        co_await Seconds(Hop());
        co_await Seconds(float(Random::Range(kLeast, kMost + 1)));
    }
}

// Gives the seconds that it takes.
float SeaBaoAniCtl::Hop() {
    constexpr float kHeight = 12, kStep = 0.16f;
    constexpr int kHops = 2, kStepsEach = 3;
    Object* animal = &Owner();
    // Scale and height are read afresh for each burst, so a burst has to end where it began; the
    // last step goes back to both.
    const Vec3 size = animal->LocalScale();
    const float ground = animal->LocalPosition().y;
    auto shaped = [&](float wide, float high) { return ScaleTo(animal, {size.x * wide, size.y * high, size.z}, kStep); };
    Sequence hops = Sequence::On(animal);
    for (int hop = 0; hop < kHops; ++hop) {
        hops.Append(shaped(1.1f, 0.82f));
        hops.Append(shaped(0.94f, 1.1f)).Join(MoveLocalY(animal, ground + kHeight, kStep).SetEase(Ease::OutQuad));
        hops.Append(shaped(1, 1)).Join(MoveLocalY(animal, ground, kStep).SetEase(Ease::InQuad));
    }
    // Joined moves run beside their scaling and add no time: 0.16 * 2 * 3 = 0.96 seconds.
    return kStep * kHops * kStepsEach;
}
