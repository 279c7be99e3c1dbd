#include "engine/core/Clock.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "game/board/GameCameraCtl.h"

namespace {
// The arrow over a thing on the map. The newest tells the next step: older ones can't be seen as long as it points. Those
// that came together stay together. None leads away from a lesson's hand.
class ItemArrow : public Component {
public:
    void OnCreate() override {
        s_newest = &Owner();
        s_latest = m_came = Clock::Time();
    }
    void OnUpdate() override {
        bool newest = !s_newest || m_came == s_latest;
        Owner().ChildAt(0)->SetAlpha(newest && !GameCameraCtl::lessonRuns() ? 1 : 0);
    }

private:
    static inline Ref<Object> s_newest;
    static inline double s_latest = 0;
    double m_came = 0;
};
}
COMPONENT(ItemArrow, Component);
