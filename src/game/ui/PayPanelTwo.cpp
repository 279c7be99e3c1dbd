#include "engine/anim/Tween.h"
#include "engine/core/Object.h"

namespace {
// The rays behind what is sold. They turn slowly, and the button that buys it breathes.
class PayPanelTwo : public Component {
public:
    void OnShow() override {
        Spin(&Owner(), 40);
        if (auto button = Owner().Parent()->Find("buyBtn"))
            ScaleTo(button, 1.04f, 0.8f).Sway();
    }
    void OnHide() override { Tweens::Kill(&Owner()); }
};
}
COMPONENT(PayPanelTwo, Component);
