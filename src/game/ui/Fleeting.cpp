#include "engine/core/Object.h"
#include "engine/input/SecondTap.h"
#include "engine/input/Touch.h"

namespace {
// What a button of the display shows beside itself: the next touch anywhere else puts it away.
class Fleeting : public Component {
public:
    void OnUpdate() override {
        for (int i = 0; i < Touches::Count(); ++i)
            if (const Touch& touch = Touches::At(i); touch.phase == Phase::Began && !(touch.over && IsOurs(*touch.over))) {
                if (!touch.fromWidget)
                    SecondTap::HasClosed(touch);
                Owner().Destroy();
            }
    }

private:
    bool IsOurs(const Object& widget) const { return &widget == Owner().Parent() || widget.IsUnder(*Owner().Parent()); }
};
}
COMPONENT(Fleeting, Component);
