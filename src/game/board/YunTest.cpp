/*
 * Watches a single finger on a cloud tile map and makes the whole map swell and shrink once when a
 * tap begins and ends on covered cells. The state between frames is one flag, set when the touch
 * begins.
 */
#include "engine/anim/Tween.h"
#include "engine/core/Log.h"
#include "engine/core/Object.h"
#include "engine/input/Touch.h"
#include "engine/world/TileMap.h"

namespace {
// Tells how many cells its clouds cover, and breathes when one of them is tapped.
class YunTest : public Component {
public:
    void OnFirstFrame() override { LogInfo("%zu cells under clouds", Owner().Get<TileMap>()->Tiles().size()); }
    void OnUpdate() override {
        constexpr float kTrembles = 2.2f;  // pixels
        if (Touches::Count() != 1)
            return;
        const Touch& touch = Touches::At(0);
        bool hit = !Touches::OverWidget(touch) && Owner().Get<TileMap>()->Has(Grid::At(touch.world));
        if (touch.phase == Phase::Began)
            m_isMouseDown = hit;
        // The exchange clears the flag at the end of a touch even if the finger has left the
        // clouds. Two loops are one way out and one back, so the scale ends where it began.
        if (touch.phase == Phase::Ended && std::exchange(m_isMouseDown, false) && hit && (touch.screen - touch.start).Length() < kTrembles)
            ScaleTo(&Owner(), Vec3(1.1f, 1.05f, 1), 0.2f).SetLoops(2, Loop::BackAndForth);
    }

private:
    bool m_isMouseDown = false;
};
}
COMPONENT(YunTest, Component);
