#include <algorithm>
#include <tuple>
#include <vector>

#include "engine/core/Clock.h"
#include "engine/core/Component.h"
#include "engine/core/Object.h"
#include "engine/draw/View.h"
#include "engine/input/Touch.h"
#include "game/board/BaseItem.h"
#include "game/board/GameCameraCtl.h"
#include "game/board/GroundTap.h"
#include "game/board/LandAreas.h"
#include "game/board/SignTap.h"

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

// Over free ground it hears a tap itself. Whoever pulls there moves the map.
class ArrowFace : public Component {
public:
    void OnCreate() override {
        overGround.Add(this, [this](Vec3 world) { return Takes(world); });
    }
    void OnUpdate() override {
        if (const Touch* tap = TappedGround(); tap && Takes(tap->world))
            Owner().Get<SignTap>()->Tap();
    }

private:
    bool Takes(Vec3 world) const {
        return Owner().Shown() && Owner().WorldAlpha() > 0 && Owner().Box().Holds(Owner().ToLocal(world)) && Owner().GetUp<BaseItem>();
    }
};
}
COMPONENT(ArrowFace, Component);
COMPONENT(ItemArrow, Component);
SETTINGS(ItemArrow, rank);
