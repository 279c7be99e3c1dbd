#include <cmath>

#include "engine/core/Clock.h"
#include "engine/core/Object.h"
#include "engine/draw/Image.h"
#include "engine/draw/View.h"

namespace {
// The shadows of clouds that drift over the land. There are a few, and each comes again so many cells further on: some are
// always in sight, wherever the player looks.
class CloudShadows : public Component {
public:
    void OnFirstFrame() override;
    void OnUpdate() override;
};
}
COMPONENT(CloudShadows, Component);

constexpr Vec2 kApart{34, 19}, kWind{-0.32f, -0.1f};  // a second

void CloudShadows::OnFirstFrame() {
    constexpr int kAboveItems = 70;  // and below their bubbles
    for (float height : {240.f, 200.f, 280.f, 220.f}) {
        auto& cloud = Object::Create("cloud", &Owner())->Add<Sprite>();
        cloud.SetPicture("world/cloud_shadow");
        cloud.SetHeight(height);
        cloud.SetOrder(kAboveItems);
    }
    OnUpdate();
}

void CloudShadows::OnUpdate() {
    Vec2 middle = View::ShownNow().Centre(), gone = kWind * float(std::fmod(Clock::Time(), 1e5));
    float part = 0;
    for (Object* cloud : Owner().Children()) {
        Vec2 place = Vec2(kApart.x * part, kApart.y * std::fmod(part * 2.6f, 1.f)) + gone;
        part += 0.27f;
        cloud->SetPosition({place.x + kApart.x * std::round((middle.x - place.x) / kApart.x),
                            place.y + kApart.y * std::round((middle.y - place.y) / kApart.y)});
    }
}
