#include <algorithm>
#include <tuple>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/draw/View.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/LandAreas.h"

namespace {
// An arrow over something on the map or the display. Players see one at a time: the next step of what they do comes before
// what flies by, and of equals the newest, since it answers them. None leads away from a lesson's hand.
class ItemArrow : public Component {
public:
    void OnShow() override {
        m_came = Clock::Time();
        s_arrows.push_back(this);
    }
    void OnHide() override { std::erase(s_arrows, this); }
    void OnUpdate() override {
        Owner().SetAlpha(this == First() && !GameCameraCtl::lessonRuns() && !LandAreas::ArePartingClouds() ? 1 : 0);
    }

    int rank = 1;  // 0 for what flies by

private:
    // Whether it could be seen
    bool Points() const {
        const Object& picture = *Owner().ChildAt(0);
        return picture.Active() && picture.Alpha() > 0 && View::Shows(Owner().Position());
    }
    static ItemArrow* First() {
        const auto order = [](const ItemArrow* arrow) { return std::tuple(arrow->Points(), arrow->rank, arrow->m_came); };
        return *std::ranges::max_element(s_arrows, {}, order);
    }

    static inline std::vector<ItemArrow*> s_arrows;
    double m_came = 0;
};
}
COMPONENT(ItemArrow, Component);
SETTINGS(ItemArrow, rank);
